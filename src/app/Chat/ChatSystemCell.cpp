// The ticker of the main screen. All waiting announcements pass as one line, and then the ticker hides. While the
// player can't see it, announcements wait.
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/FriendData.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr double speed = 70;  // units a second
constexpr const char* gap = "    ";

struct ChatSystemCell {
    Node& strip;
    Node& holder;
    Label& text;
    Vec2 start = holder.position();

    void rest() const {
        DyChat->SystemChatData.clear();
        text.setText("");
        holder.setPosition(start);
        strip.setVisible(false);
    }

    // Lets all waiting announcements pass. One that arrives meanwhile is added to the end of the line.
    void updateTop() const {
        if (DyChat->SystemChatData.empty()) return;
        holder.stopAllActions();
        strip.setVisible(!FriendData->isVisiting());
        std::string all;
        for (const ChatMessage& line : DyChat->SystemChatData) all += gap + line.talk;
        text.setText(all);
        const double width = text.size().width;
        holder.run(
            sequence(moveTo((width + holder.position().x) / speed, {-width, start.y}), call([*this] { rest(); })));
    }

    // Whether the player can see the strip: no window lies in front of it, and no ring has moved it off the screen.
    bool isInSight() const {
        return strip.isShown() && !strip.isBehindShade() &&
               strip.worldPosition().y < Loop::current()->screenSize().height;
    }

    void moveOnlyInSight() const {
        if (isInSight())
            holder.resume();
        else
            holder.pause();
    }
};

void initSystemCell(Node&, const LayoutMap& hud) {
    const LayoutMap map = QVutil->createMap(hud["FileNode_announcement"]);
    const ChatSystemCell ticker{*map.root, map["Node_Txt"], map.text("Text_announcement_M")};
    ticker.rest();
    listenTo(ticker.strip, QvEvent::UpdataSystemCell, [ticker] { ticker.updateTop(); });
    ticker.strip.whenEntered([ticker] { ticker.updateTop(); });
    ticker.strip.eachFrame([ticker](double) { ticker.moveOnlyInSight(); });
}

const Offer offer(Ways::ontoMainScreen, initSystemCell);

}  // namespace
