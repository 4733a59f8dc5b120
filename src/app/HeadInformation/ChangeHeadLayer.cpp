#include "app/HeadInformation/ChangeHeadLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QvWidget/CellList.h"
#include "app/net/NetEngine.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "player.pb.h"

using namespace engine;

namespace {

const ListShape icons{.cell = {112, 110}};
constexpr double nameWidth = 320;

int current() { return RoleData->player_info.icon_id; }

}  // namespace

ChangeHeadLayer::ChangeHeadLayer() {
    loadCentered("ResInformationUI/Node_change_head");
    closesOn(tapOutside);
    onTap(uimap["Button_exchange"], [this] { exchange(); });
    on(QvEvent::ChangeHeadIcon, [this] { showIcons(); });

    chooseHeadIcon(ConfigData->st_head.find(current()) ? current() : Default_headId);
    every(1, [this] {
        if (DyHeadIcon->restoreDefaultHeadId()) showIcons();
        showUseTime();
    });
    showEffect();
}

// ---- the icons ----

void ChangeHeadLayer::showIcons() {
    const auto fill = [this](const LayoutMap& cell, const HeadRow* row) {
        const int icon_id = row->config_id;
        cell.image("Image_icon").load(IconPath->headIcon(row->type, icon_id));
        for (const char* lock : {"Image_zhezhao", "Image_lock"}) cell[lock].setVisible(!DyHeadIcon->isOwnHead(icon_id));
        for (const char* mark : {"Image_choosebg", "Image_choose"}) cell[mark].setVisible(icon_id == chooseHeadId);
        cell["Image_using"].setVisible(icon_id == current());
        onTap(cell["Image_icon"], [this, icon_id] { chooseHeadIcon(icon_id); });
    };
    fillGrid(uimap["ScrollView_head"], "ResInformationUI/Node_head", DyHeadIcon->getHeadIconData(), fill, icons);
}

// ---- the chosen icon ----

void ChangeHeadLayer::chooseHeadIcon(int icon_id) {
    chooseHeadId = icon_id;
    showIcons();
    initHeadUI();
}

void ChangeHeadLayer::initHeadUI() {
    const HeadRow* row = ConfigData->st_head.find(chooseHeadId);
    if (!row) return;
    uimap.image("Image_icon").load(IconPath->headIcon(row->type, row->config_id));
    Label& name = uimap.text("Text_headname_M");
    name.setText("[" + row->name + "]");
    fitWidth(name, nameWidth);
    uimap.text("Texttime_M").setText(row->desc);
    fitText(uimap.text("Texttime_M"));
    const bool hasBonus = row->skill_desc != Language->roleui.judge_not;
    for (const char* part : {"Text_buff_M", "Image_di3"}) uimap[part].setVisible(hasBonus);
    uimap.text("Text_buff_M").setText(row->skill_desc);
    fitWidth(uimap.text("Text_buff_M"), nameWidth);
    showUseTime();
}

void ChangeHeadLayer::showUseTime() {
    const bool owned = DyHeadIcon->isOwnHead(chooseHeadId);
    const auto left = DyHeadIcon->getUseTime(chooseHeadId);
    const bool counting = owned && left >= 0;
    uimap["Texttimeout1_M"].setVisible(counting);
    uimap["Texttimeou_M"].setVisible(!counting);
    uimap.text("Texttimeou_M").setText(owned ? Language->roleui.head_always_have : Language->roleui.head_not_unlock);
    if (counting) uimap.text("Texttimeout1_M").setText(ServerTime->secondToHHMMSS(left));
}

// ---- changing ----

void ChangeHeadLayer::exchange() {
    const auto& texts = Language->informationui;
    if (chooseHeadId == current()) return MoveMessage->show(texts.head_useing);
    if (!DyHeadIcon->isOwnHead(chooseHeadId)) return MoveMessage->show(texts.not_have_head);
    ask(*this, texts.head_change, [icon_id = chooseHeadId] {
        if (DyHeadIcon->getUseTime(icon_id) == 0) return MoveMessage->show(Language->informationui.use_head_overdue);
        wire::CSetIcon request;
        request.set_icon(icon_id);
        NetEngine->sendMessage(request);
    });
}
