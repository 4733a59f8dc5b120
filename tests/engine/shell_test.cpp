#include "engine/Shell.h"

#include <SDL.h>

#include "DrawTest.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"

namespace engine {
namespace {

struct ShellTest : DrawTest {};

TEST_F(ShellTest, ALongCompositionComesWholeAndItsCandidatesStandBesideTheCaret) {
    Loop loop({width, height});
    Shell shell(*graphics, loop);
    const auto field = make<TextField>();
    field->setSize({120, 20});
    field->setPosition(100, 50);
    const auto scene = make<Node>();
    scene->addChild(field);
    loop.enterScene(scene);
    field->openKeyboard();

    const std::string composed = "にほんごをべんきょうするのがすき";
    SDL_Event event{};
    event.editExt = {.type = SDL_TEXTEDITING_EXT, .text = SDL_strdup(composed.c_str())};
    SDL_PushEvent(&event);
    loop.scheduler.after(0, [&] { loop.end(); });
    shell.run();
    EXPECT_EQ(field->text(), composed);
    EXPECT_STREQ(SDL_GetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT), "1");
    const Rect caret = field->caretArea();
    EXPECT_TRUE((Rect{40, 40, 120, 20}.contains({caret.x, caret.y + caret.height / 2}))) << caret.x << ", " << caret.y;
}

TEST_F(ShellTest, AButtonIsLetGoOfWhenAnotherWindowTakesTheFocus) {
    Loop loop({width, height});
    Shell shell(*graphics, loop);
    SDL_Event press{}, leave{};
    press.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 20, .y = 20};
    leave.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST};
    SDL_PushEvent(&press);
    loop.scheduler.after(0, [&] {
        EXPECT_TRUE(loop.dispatcher.isTouched());
        SDL_PushEvent(&leave);
        loop.scheduler.after(0, [&] { loop.end(); });
    });
    shell.run();
    EXPECT_FALSE(loop.dispatcher.isTouched());
}

}  // namespace
}  // namespace engine
