#include "app/public/CTButtonTalk.h"

#include <memory>

#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/NotThereYet.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/MainScreenEvents.h"
#include "app/public/HostScene.h"
#include "app/public/TextFit.h"
#include "engine/ui/Text.h"
#include "engine/ui/Widget.h"

using namespace engine;

namespace {

constexpr double shortest = 1, longest = 5;  // that a prompt stands, in seconds
constexpr double popTime = 0.25;

enum Goal { nowhere = 0, staffTab = 1, guestsTab = 3, decoration = 5 };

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
    Bubble(Node& node, const LayoutMap& map, HostScene& scene)
        : node(node), shape(map["Image_1"]), text(map.text("Text_1_M")), fontSize(text.style().size), scene(scene) {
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
    // The next prompt, for as long as nothing else is to be said.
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
        text.change([this](TextStyle& style) { style.size = fontSize; });
        fitText(text);
        shape.stopAllActions();
        shape.setScale(0.8);
        shape.run(eased(backOut, scaleTo(popTime, 1)));
    }

    void follow() const {
        if (goal == staffTab || goal == guestsTab) scene.OpenPetManage(goal);
        if (goal == decoration) notThereYet("the ring round a decoration");
    }

    Node &node, &shape;
    Label& text;
    const double fontSize;
    HostScene& scene;
    Goal goal = nowhere;
    Node::ActionHandle turn = ActionRunner::none;
    bool open = false, canChange = false;
    int pending = 0;  // announced while the prompt could not change yet
};

}  // namespace

void CTButtonTalkModule::initTalkCell(Node& node, HostScene& scene) const {
    Define->ButtonTalkData.clear();
    const auto bubble = std::make_shared<Bubble>(node, QVutil->createMap(node), scene);
    listenTo(node, QvEvent::updateButtonTalk, [bubble] { bubble->announce(); });
}

// Each shows its own mark, or hides it.
void CTButtonTalkModule::CheckUpdataAdornForMap() const {
    bool any = false;
    for (const auto& ornament : CTWallData->Wall_Prop_info) {
        if (CTWallData->Down_Wall_See || !CTWallData->isFront(ornament->Origin_Point))
            any |= ornament->CheckAdornUpLevel();
    }
    for (const auto& item : CTTileData->Prop_info) any |= item->node->CheckAdornUpLevel();
    if (any && Define->ButtonTalkData.add(TalkQueues::upgradePossible))
        QvEventCenter->DispichEvent(QvEvent::updateButtonTalk);
}
