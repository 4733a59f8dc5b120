#include "engine/Shell.h"

#include <SDL.h>

#include "DrawTest.h"
#include "engine/scene/Loop.h"
#include "engine/ui/TextField.h"

#include <SDL_syswm.h>  // last, for the macros that come with it

namespace engine {
namespace {

struct ShellTest : DrawTest {};

// Whether SDL takes text events from a test. An SDL 2 that is built on SDL 3 takes them only from itself.
bool takesText() {
    SDL_version version;
    SDL_GetVersion(&version);
    return version.patch < 50;
}

TEST_F(ShellTest, ALongCompositionComesWholeAndItsCandidatesStandBesideTheCaret) {
    if (!takesText()) GTEST_SKIP();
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

#ifdef SDL_VIDEO_DRIVER_X11
TEST_F(ShellTest, AnInputMethodOfXHasTheFirstWordOnEachKey) {
    // The events that SDL reports: k is a key press. The others are X's own: x is a key press that X hands on, t is
    // text that comes in place of a key, r is a key that is released. The number is how many presses reach the game.
    const std::pair<const char*, std::size_t> cases[] = {
        {"kk", 2},       // nothing from X, as on a phone
        {"rxkxk", 2},    // no input method
        {"rk", 0},       // an input method has taken the key
        {"rkt", 0},      // and has made text of it
        {"rkxkxkx", 3},  // it has given back a key that is still held
        {"rkrrx", 1},    // it has given one back later
        {"rkkxkx", 2},   // it has given one back after getting the next: then SDL reports the first again
    };
    for (const auto& [events, ours] : cases) {
        Loop loop({width, height});
        Shell shell(*graphics, loop);
        std::size_t heard = 0;
        loop.keyboard.back = [&] { ++heard; };
        for (const char* what = events; *what; ++what) {
            SDL_SysWMmsg message{};
            message.subsystem = SDL_SYSWM_X11;
            message.msg.x11.event.xkey.type = *what == 'r' ? KeyRelease : KeyPress;
            message.msg.x11.event.xkey.keycode = *what == 't' ? 0 : 9;
            SDL_Event event{};
            if (*what == 'k')
                event.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_ESCAPE}};
            else
                event.syswm = {.type = SDL_SYSWMEVENT, .msg = &message};
            SDL_PushEvent(&event);
        }
        loop.scheduler.after(0, [&] { loop.end(); });
        shell.run();
        EXPECT_EQ(heard, ours) << events;
    }
}

// Sends the events that SDL reports for a key; if `throughX`, X's own event comes first. x is a key that an input
// method takes, < is Backspace, \r is Enter, and # stands before a key of the keypad. Text after ~ is being composed,
// text after + is plain text that was composed. @ is a click beside the field.
void tell(const std::string& what, bool throughX) {
    const auto push = [](SDL_Event event) { SDL_PushEvent(&event); };
    if (what == "@") return push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 150}});
    const char first = what[0];
    const bool composing = first == '~', keypad = first == '#', marked = composing || keypad || first == '+';
    if (keypad || (!marked && isascii(first))) {
        SDL_SysWMmsg press{.subsystem = SDL_SYSWM_X11};
        press.msg.x11.event.xkey = {.type = KeyPress, .keycode = 9};
        if (throughX) push({.syswm = {.type = SDL_SYSWMEVENT, .msg = &press}});
        if (what == "x") return;
        const SDL_Keycode key = keypad ? SDLK_KP_7 : first == '<' ? SDLK_BACKSPACE : first;
        push({.key = {.type = SDL_KEYDOWN, .keysym = {.sym = key}}});
        if (what == "<" || what == "\r") return;
    }
    SDL_Event text{.type = composing ? SDL_TEXTEDITING : SDL_TEXTINPUT};
    SDL_strlcpy(text.text.text, what.c_str() + marked, sizeof text.text.text);
    push(text);
}

TEST_F(ShellTest, InASlowFrameTextStandsInTheOrderOfItsKeys) {
    if (!takesText()) GTEST_SKIP();
    struct Case {
        std::vector<std::string> events;
        const char* text;
        bool throughX = true;
    };
    const Case cases[] = {
        {{"~셍", "x", "!", " ", "~", "세", "~요", "~", "요", "~", "~"}, "세요! "},
        {{"~네", "!", "x", "x", " ", "~", "네", "~", "~ㄱ", "~가", "~", "가", "~"}, "네!가 "},
        {{"~가", "!", "x", "x", "x", "~", "가", "~", "~ㅋ", "~", "ㅋ", "~ㅋ", "~", "ㅋ", "~ㅋ"}, "가!ㅋㅋㅋ"},
        {{"~가", "\r", "x", "x", "x", "~", "가", "~", "~ㅋ", "~", "ㅋ", "~ㅋ", "~", "ㅋ", "~ㅋ"}, "가\nㅋㅋㅋ"},
        {{"~낙", "x", "!", "x", "x", "x", "~", "나", "~가", "~", "가", "~", "~ㄴ", "~나", "~", "나", "~"}, "나가!나"},
        {{"~가", "!", "x", "x", "x", "x", "~", "가", "~", "~ㅋ", "~", "ㅋ", "~ㅋ", "~", "~ㅋ"}, "가!ㅋㅋ"},
        {{"1", "x", "x", "2", "x", "~", "~ㄱ", "~가", "가", "~", "~ㄴ"}, "1가2ㄴ"},
        {{"~가", "1", "x", "x", "~", "가", "~", "~", "~ㄴ", "~"}, "가1"},
        {{"나", "~가", "x", "x", "<", "~ㄱ", "~", "~"}, ""},
        {{"가", "~ㄴ", "x", "<", "x", "~", "~", "~ㄷ"}, "ㄷ"},
        {{"~나", "x", "@", "~남"}, "남"},
        {{"x", "x", "x", "\r", "~哦", "~喔凯", "+ok", "~"}, "ok\n"},
        {{"x", "\r", "+A"}, "A\n"},
        {{"~我", "x", "x", "\r", "我", "~", "！"}, "我！\n"},
        {{"~我", "x", "x", "\r", "x", "x", "我", "~", "！", "~年", "~你"}, "我！\n你"},
        {{"x", "！", "\r", "x", "~你"}, "！\n你"},
        {{"~我", "x", "#7", "x", "我", "~", "~你"}, "我7你"},
        {{"~我", "x", "5", "x", "x", "我", "~", "~年", "~你", "+ni", "~"}, "我5ni"},
        {{"~가", "1", "x", "~", "가", "~", "~", "~ㄴ"}, "가1ㄴ", false},
    };
    for (const auto& [events, text, throughX] : cases) {
        Loop loop({width, height});
        Shell shell(*graphics, loop);
        const auto field = make<TextField>();
        const auto scene = make<Node>();
        scene->addChild(field);
        loop.enterScene(scene);
        field->openKeyboard();
        std::string sent;
        field->onEnterKey([&] {
            sent += field->text() + "\n";
            field->setText("");
            field->openKeyboard();
        });
        for (const std::string& what : events) tell(what, throughX);
        loop.scheduler.after(0, [&] { loop.end(); });
        shell.run();
        EXPECT_EQ(sent + field->text(), text);
    }
}
#endif

}  // namespace
}  // namespace engine
