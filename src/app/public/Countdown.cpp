#include "app/public/Countdown.h"

#include <algorithm>

#include "app/public/ServerTime.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr std::string_view clockName = "countdown";
constexpr double tick = 0.1;  // often enough that no second is seen to last longer than another

class Countdown : public Node {
public:
    Countdown(std::int64_t end, std::function<void(std::int64_t)> show, std::function<void()> ended)
        : end(end), show(std::move(show)), ended(std::move(ended)) {
        setName(std::string(clockName));
        every(tick, [this] {
            update();
            if (shown == 0 && parent()) finish();
        });
    }

    void update() {
        const std::int64_t now = ServerTime->getTime(), left = std::max(end, now) - now;
        if (std::exchange(shown, left) != left) show(left);
    }

private:
    void finish() {
        removeFromParent();
        if (ended) ended();
    }

    std::int64_t end, shown = -1;
    std::function<void(std::int64_t)> show;
    std::function<void()> ended;
};

}  // namespace

void countDown(Node& owner, std::int64_t end, std::function<void(std::int64_t)> show, std::function<void()> ended) {
    stopCountdown(owner);
    const auto countdown = make<Countdown>(end, std::move(show), std::move(ended));
    owner.addChild(countdown);
    countdown->update();
}

void showCountdown(Label& text, std::int64_t end, std::function<void()> ended) {
    const auto show = [&text](std::int64_t left) { text.setText(ServerTimeModule::secondToHHMMSS(left)); };
    countDown(text, end, show, std::move(ended));
}

void stopCountdown(Node& owner) {
    if (Node* running = owner.child(clockName)) running->removeFromParent();
}
