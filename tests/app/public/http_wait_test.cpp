#include <future>

#include "ClientTest.h"
#include "Serving.h"
#include "app/KearaUI/WaitingHttpLayer.h"
#include "engine/net/Http.h"

using namespace engine;

namespace {

TEST_F(ClientTest, TouchesWaitUntilEveryHttpRequestIsAnswered) {
    httplib::Server web;
    web.Get("/good", [](const auto&, httplib::Response& reply) { reply.set_content("{\"push\": true}", "text/json"); });
    web.Get("/broken", [](const auto&, httplib::Response& reply) { reply.set_content("<html>", "text/html"); });
    std::promise<void> late;
    web.Get("/late", [&](const auto&, httplib::Response& reply) {
        late.get_future().wait();
        reply.status = 500;
    });
    web.set_keep_alive_max_count(1);
    const Serving serving(web);
    loop.enterScene(make<Node>());

    std::vector<std::string> answers;
    const auto ask = [&](const std::string& page) {
        WaitingHttpLayer->SendHttpRequest(
            serving.address() + page,
            [&](const Value& answer) { answers.push_back(answer.isAbsent() ? "absent" : toJson(answer)); },
            [&, page] { answers.push_back("no " + page); });
    };
    const auto blocked = [&] { return loop.scene()->children().at(0)->isVisible(); };
    const auto awaitAnswers = [&](std::size_t count) {
        while (answers.size() < count) http.poll(std::chrono::seconds(1));
    };
    ask("/good");
    ask("/broken");
    ask("/late");
    awaitAnswers(2);
    EXPECT_TRUE(blocked());
    loop.dispatcher.fingerDown(0, {100, 100});
    loop.dispatcher.fingerUp(0);
    EXPECT_EQ(dialogs.size(), 1u);  // tells why nothing happens
    late.set_value();
    awaitAnswers(3);
    EXPECT_FALSE(blocked());
    EXPECT_THAT(answers, testing::UnorderedElementsAre("{\"push\":true}", "absent", "no /late"));

    ask("/good");
    EXPECT_TRUE(blocked());
    awaitAnswers(4);
    EXPECT_EQ(loop.scene()->children().size(), 1u);
}

}  // namespace
