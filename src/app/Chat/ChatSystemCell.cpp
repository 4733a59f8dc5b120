// The ticker of the main screen. All waiting announcements pass as one line, and then the ticker hides. While the
// player visits a friend, announcements wait.
#include "app/DataCenter/DyChat.h"
#include "app/DataCenter/FriendData.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/ChatEvents.h"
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
        if (!strip.isVisible()) return;
        std::string all;
        for (const ChatMessage& line : DyChat->SystemChatData) all += gap + line.talk;
        text.setText(all);
        const double width = text.size().width;
        holder.run(
            sequence(moveTo((width + holder.position().x) / speed, {-width, start.y}), call([*this] { rest(); })));
    }
};

void initSystemCell(Node&, const LayoutMap& hud) {
    const LayoutMap map = QVutil->createMap(hud["FileNode_announcement"]);
    const ChatSystemCell ticker{*map.root, map["Node_Txt"], map.text("Text_announcement_M")};
    ticker.rest();
    listenTo(ticker.strip, QvEvent::UpdataSystemCell, [ticker] { ticker.updateTop(); });
    ticker.strip.whenEntered([ticker] { ticker.updateTop(); });
}

const Offer offer(Ways::ontoMainScreen, initSystemCell);

}  // namespace
