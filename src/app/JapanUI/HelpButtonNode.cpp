#include "app/JapanUI/HelpButtonNode.h"

#include "app/DataCenter/DyHelper.h"
#include "app/Edition.h"
#include "app/JapanUI/HelpLayer.h"
#include "app/QVutil.h"
#include "app/events/MainScreenEvents.h"
#include "app/net/NetEngine.h"
#include "player.pb.h"

using namespace engine;

namespace {
constexpr double scaleAmongTexts = 0.8;  // for a button that replaces a screen's own small one
}

HelpButtonNode::HelpButtonNode(int helpType, Node* layerHelpBtn) {
    if (!edition().hasHelpButtons) {
        whenShown([this] { removeFromParent(); });
        return;
    }
    uimap = QVutil->createCellNode("JapanUI/Node_help_JP");
    addChild(uimap.root);
    onTap(uimap["Button_help"], [helpType] { ScreenLayer::open<HelpLayer>(helpType); });
    const int bit = DyHelper->getHelpIdOfType(helpType);
    onTap(uimap["Button_kejibi"], [helpType, bit] {
        wire::CGetHelpReward request;
        request.set_help_id(bit);
        NetEngine->sendMessage(request);
        ScreenLayer::open<HelpLayer>(helpType);
    });
    changeShow(DyHelper->isClickOnIt(helpType));
    listenTo(*this, QvEvent::UpdateHelperShow, [this, bit](int help_id) {
        if (help_id == bit) changeShow(true);
    });
    if (!layerHelpBtn) return;
    layerHelpBtn->setVisible(false);
    setPosition(layerHelpBtn->position());
    setScale(scaleAmongTexts);
    if (layerHelpBtn->parent()) layerHelpBtn->parent()->addChild(Ref<Node>(this));
}

void HelpButtonNode::changeShow(bool isClick) {
    uimap["Button_help"].setVisible(isClick);
    uimap["Button_kejibi"].setVisible(!isClick);
    uimap["ArmatureNode_3"].setVisible(!isClick);
}

Weak<Node> addHelpButton(Node& parent, int helpType, Vec2 place) {
    constexpr std::int64_t inFront = 99;
    const auto help = make<HelpButtonNode>(helpType);
    help->setName("helpBtn");
    help->setPosition(place);
    parent.addChild(help, inFront);
    return help.get();
}
