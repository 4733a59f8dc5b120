#include "app/HeadInformation/ChangeNameLayer.h"

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/public/Replies.h"
#include "app/public/dialogs/ErrMessage.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/MsgParser.h"
#include "app/public/text/NameField.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "error_message.pb.h"
#include "player.pb.h"
#include "rules/formulas/Player.h"

using namespace engine;

namespace {

constexpr double lonelyCost = -178, lonelyNum = -146;  // x of the price's icon and number if they have no caption

}  // namespace

ChangeNameLayer::ChangeNameLayer() {
    loadCentered("ResInformationUI/Node_change_name");
    uimap.widget("Image_bg").setTouchEnabled(true);
    auto& field = uimap.get<TextField>("TextField_name");
    initNameField(uimap, [this] { confirm(); });
    uimap.text("Text_costNum_M").setText(std::to_string(player::newNamePrice));
    closesOn("Button_guanbi");
    onTap(uimap["Button_exchange"], [this] { confirm(); });

    Widget& dice = uimap.widget("Image_name_bg_0");
    dice.setVisible(!edition().restrictsNames);
    onEachTap(dice, [&field] { rollName(field); });
    if (!edition().captionsPrices) {
        uimap["Text_cost_M"].setVisible(false);
        uimap["Image_cost"].setPosition(lonelyCost, uimap["Image_cost"].position().y);
        uimap["Text_costNum_M"].setPosition(lonelyNum, uimap["Text_costNum_M"].position().y);
    }

    onSuccess<wire::SSetName>(*this, [&field] {
        field.setText("");
        MoveMessage->show(Language->roleui.change_name_success);
    });
    showEffect();
}

void ChangeNameLayer::dismiss() {
    uimap.get<TextField>("TextField_name").closeKeyboard();
    close();
}

void ChangeNameLayer::confirm() {
    auto& field = uimap.get<TextField>("TextField_name");
    field.closeKeyboard();
    if (RoleData->player_info.pink_diamond < player::newNamePrice)
        return MoveMessage->show(Language->not_enough_pink_diamond);
    const std::string name = field.text();
    if (!isAcceptable(name)) return;
    ask(*this, Language->informationui.consume_diamond_change_name(player::newNamePrice), [name] {
        wire::CSetName request;
        request.set_name(name);
        NetEngine->sendMessage(request);
    });
}

bool ChangeNameLayer::isAcceptable(const std::string& name) const {
    if (name.empty() || name == RoleData->player_info.name) {
        MoveMessage->show(name.empty() ? Language->roleui.please_input_name : Language->roleui.same_name);
        return false;
    }
    if (edition().restrictsNames && !MsgParser->checkFoutlib(name)) {
        ErrMessage->show(wire::NAME_REFUSED);
        return false;
    }
    return true;
}
