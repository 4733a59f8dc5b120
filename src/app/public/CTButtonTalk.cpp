#include "app/public/CTButtonTalk.h"

#include <memory>

#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/MainScreenEvents.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widget.h"

using namespace engine;

namespace {

constexpr double shortest = 1, longest = 5;  // seconds for which a prompt shows
constexpr double popTime = 0.25;
constexpr double rim = 52;  // room above and below the text, including the bubble's tail

enum Goal { nowhere = 0, staffTab = ManageTab::staff, guestsTab = ManageTab::customers, decoration = 5 };

// Returns the last decoration in sight that can be upgraded. Asks all that are in sight, since CheckAdornUpLevel() also
// makes each show or hide its own mark.
AdornNode* lastRaisable() {
    AdornNode* last = nullptr;
    for (const auto& ornament : CTWallData->Wall_Prop_info) {
        const bool inSight = CTWallData->Down_Wall_See || !CTWallData->isFront(ornament->Origin_Point);
        if (inSight && ornament->CheckAdornUpLevel()) last = ornament.get();
    }
    for (const auto& item : CTTileData->Prop_info) {
        if (item->node->CheckAdornUpLevel()) last = item->node.get();
    }
    return last;
}

Goal goalOf(TalkQueues::Kind kind) {
    switch (kind) {
        case TalkQueues::staffChatter:
        case TalkQueues::loyaltyLow:
            return staffTab;
        case TalkQueues::customerDelighted:
        case TalkQueues::customerUnhappy:
            return guestsTab;
        case TalkQueues::upgradePossible:
            return decoration;
    }
    return nowhere;
}

class Bubble {
public:
    Bubble(Node& node, const LayoutMap& map)
        : node(node), shape(map["Image_1"]), lamp(map["Image_lamp"]), text(map.text("Text_1_M")) {
        node.setVisible(false);
        text.setText("");
        onTap(shape, [this] { follow(); });
    }

    void announce() {
        if (!open) {
            open = true;
            node.setVisible(true);
            return speak();
        }
        if (canChange) return speak();
        ++pending;
    }

private:
    // Shows the next prompt: for `longest` seconds, or for at least `shortest` if there is more to say.
    void speak() {
        if (!Define->ButtonTalkData.empty()) say(Define->ButtonTalkData.take());
        canChange = false;
        node.stop(turn);
        turn = node.run(sequence(delay(shortest), call([this] {
                                     canChange = true;
                                     if (pending == 0) return;
                                     --pending;
                                     speak();
                                 }),
                                 delay(longest - shortest), call([this] {
                                     if (!Define->ButtonTalkData.empty()) return speak();
                                     node.setVisible(false);
                                     open = canChange = false;
                                     pending = 0;
                                     goal = nowhere;
                                 })));
    }

    void say(TalkQueues::Kind kind) {
        goal = goalOf(kind);
        text.setText(Language->ButtonTalk[kind + 1]);
        shape.setSize({shape.size().width, text.size().height + rim});
        lamp.setPosition(lamp.position().x, shape.size().height);
        shape.stopAllActions();
        shape.setScale(0.8);
        shape.run(eased(backOut, scaleTo(popTime, 1)));
    }

    void follow() const {
        if (goal == staffTab || goal == guestsTab) Ways::management(goal);
        AdornNode* raisable = goal == decoration ? lastRaisable() : nullptr;
        if (!raisable) return;
        CTTileData->closeRing();  // the ring may be open on another piece
        QvEventCenter->DispichEvent(QvEvent::centreMapOn, raisable->Origin_Point);
        raisable->addCircleNode();
    }

    Node &node, &shape, &lamp;
    Label& text;
    Goal goal = nowhere;
    Node::ActionHandle turn = ActionRunner::none;
    bool open = false, canChange = false;
    int pending = 0;  // how many prompts were announced while the current one couldn't change yet
};

}  // namespace

void CTButtonTalkModule::initTalkCell(Node& node) const {
    Define->ButtonTalkData.clear();
    const auto bubble = std::make_shared<Bubble>(node, QVutil->createMap(node));
    listenTo(node, QvEvent::updateButtonTalk, [bubble] { bubble->announce(); });
}

void CTButtonTalkModule::CheckUpdataAdornForMap() const {
    if (lastRaisable() && Define->ButtonTalkData.add(TalkQueues::upgradePossible))
        QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
}
