// Measures the chat with a friend, with a short history and with a long one.
#include <benchmark/benchmark.h>

#include "../shot/Sample.h"
#include "app/Chat/ChatContentNode.h"
#include "app/Friend/CTFriendChatLayer.h"
#include "app/Game.h"
#include "app/GameFolders.h"
#include "app/events/ChatEvents.h"
#include "engine/draw/Graphics.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr int friend_id = 101;

struct Talk {
    explicit Talk(std::int64_t lines) {
        game.loadModules();
        Sample::load(Sample::usual);
        loop.enterScene(make<Node>());
        while (lines-- > 0) hear();
        list =
            dynamic_cast<ChatContentNode*>(ScreenLayer::open<CTFriendChatLayer>(friend_id)->descendant("ScrollView_6"));
        frame();
    }
    static void hear() {
        DyChat->addChatFriend(
            {.player_id = friend_id, .icon = 6002, .talk = "오늘 대회 주제가 뭐예요? 저는 국수인 줄 알았어요."});
    }
    void frame() {
        loop.step(1.0 / 60);
        graphics().renderer.begin(graphics().window.screen());
        loop.draw(graphics().renderer);
        graphics().renderer.end();
    }

    Loop loop{{1560, 720}};
    Game game{loop, gameFolders()};
    ChatContentNode* list = nullptr;
};

// A frame of scrolling to and fro over the last lines.
void chatScrolls(benchmark::State& state) {
    Talk talk(state.range());
    int step = 0;
    for (auto _ : state) {
        talk.list->setInnerPosition({0, -10.0 * std::abs(++step % 60 - 30)});
        talk.frame();
    }
}
BENCHMARK(chatScrolls)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

// The frame in which a line arrives.
void chatTakesALine(benchmark::State& state) {
    Talk talk(state.range());
    for (auto _ : state) {
        Talk::hear();
        QvEventCenter->DispichEvent(QvEvent::addFriendTalk);
        talk.frame();
    }
}
BENCHMARK(chatTakesALine)->Arg(10)->Arg(1000)->Iterations(20)->Unit(benchmark::kMicrosecond);

}  // namespace
