#include "app/HeadInformation/ChangeHeadLayer.h"

#include <algorithm>
#include <vector>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/Alert.h"
#include "app/public/ErrMessage.h"
#include "app/public/MoveMessage.h"
#include "app/public/Replies.h"
#include "app/public/ServerTime.h"
#include "app/public/TextFit.h"
#include "app/texts/ProfileTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "error_message.pb.h"
#include "player.pb.h"

using namespace engine;

namespace {

constexpr double cellSz = 92, firstX = -4;
constexpr int maxRow = 4;  // cells side by side
constexpr double nameWidth = 320;

int& current() { return RoleData->player_info.icon_id; }

}  // namespace

ChangeHeadLayer::ChangeHeadLayer() {
    loadCentered("ResInformationUI/Node_change_head");
    uimap.widget("Image_bg").setTouchEnabled(true);
    onTap([this] { close(); });
    QVutil->onButtonTwoImagTouchNormal(uimap.button("Button_exchange"), [this](const TouchEvent&) { exchange(); });
    onReply<wire::SSetIcon>(*this, [this](const wire::SSetIcon& msg) {
        if (msg.ret() != wire::SUCCESS) return ErrMessage->show(msg.ret());
        wear(sentHeadId);
    });
    on(QvEvent::ChangeHeadIcon, [this] {
        for (const auto& [icon_id, cell] : headIconCells) setHeadIconCellData(icon_id);
    });

    setHeadIconType();
    chooseHeadIcon(headIconCells.contains(current()) ? current() : Default_headId);
    every(1, [this] { checkUseTimes(); });
    showEffect();
}

// ---- the icons ----

void ChangeHeadLayer::setHeadIconType() {
    auto& view = uimap.scroll("ScrollView_head");
    const auto rows = DyHeadIcon->getHeadIconData();
    const auto lines = (rows.size() + maxRow - 1) / maxRow;
    const double height = std::max(view.size().height, cellSz * static_cast<double>(lines));
    view.setInnerSize({view.size().width, height});
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const LayoutMap cell = QVutil->createCellNode("ResInformationUI/Node_head");
        cell.root->setPosition(firstX + cellSz * (static_cast<double>(i % maxRow) + 0.5),
                               height - cellSz * (static_cast<double>(i / maxRow) + 0.5));
        cell.image("Image_icon").load(IconPath->headIcon(rows[i]->type, rows[i]->config_id));
        cell.widget("Image_icon").setTouchEnabled(true);
        onTap(cell["Image_icon"], [this, icon_id = rows[i]->config_id] { chooseHeadIcon(icon_id); });
        view.addChild(cell.root);
        headIconCells.emplace(rows[i]->config_id, cell);
        setHeadIconCellData(rows[i]->config_id);
    }
    view.jumpTo(ScrollView::End::top);
}

void ChangeHeadLayer::setHeadIconCellData(int icon_id) {
    const auto cell = headIconCells.find(icon_id);
    if (cell == headIconCells.end()) return;
    const bool owned = DyHeadIcon->isOwnHead(icon_id);
    cell->second["Image_zhezhao"].setVisible(!owned);
    cell->second["Image_lock"].setVisible(!owned);
    cell->second["Image_using"].setVisible(icon_id == current());
}

// ---- the chosen one ----

void ChangeHeadLayer::chooseHeadIcon(int icon_id) {
    chooseHeadId = icon_id;
    for (const auto& [id, cell] : headIconCells) {
        for (const char* mark : {"Image_choosebg", "Image_choose"}) cell[mark].setVisible(id == icon_id);
    }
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

// ---- icons that are lent ----

void ChangeHeadLayer::checkUseTimes() {
    std::vector<int> expired;
    for (const auto& [icon_id, cell] : headIconCells) {
        if (DyHeadIcon->isOwnHead(icon_id) && DyHeadIcon->getUseTime(icon_id) == 0) expired.push_back(icon_id);
    }
    for (const int icon_id : expired) restoreDefaultHeadId(icon_id);
    showUseTime();
}

// The server may have given the player the default icon already.
void ChangeHeadLayer::restoreDefaultHeadId(int icon_id) {
    DyHeadIcon->removeHead(icon_id);
    setHeadIconCellData(icon_id);
    if (icon_id == current() || current() == Default_headId) wear(Default_headId);
}

// ---- changing ----

void ChangeHeadLayer::exchange() {
    const auto& texts = Language->informationui;
    if (chooseHeadId == current()) return MoveMessage->show(texts.head_useing);
    if (!DyHeadIcon->isOwnHead(chooseHeadId)) return MoveMessage->show(texts.not_have_head);
    Alert->show(texts.head_change, AlertModule::TYPE_YES_NO,
                [screen = Weak<ChangeHeadLayer>(this), icon_id = chooseHeadId](bool yes) {
                    if (!yes || !screen) return;
                    if (DyHeadIcon->getUseTime(icon_id) == 0)
                        return MoveMessage->show(Language->informationui.use_head_overdue);
                    screen->sentHeadId = icon_id;
                    wire::CSetIcon request;
                    request.set_icon(icon_id);
                    NetEngine->sendMessage(request);
                });
}

void ChangeHeadLayer::wear(int icon_id) {
    current() = icon_id;
    QvEventCenter->DispichEvent(QvEvent::ChangeHeadIcon);
    QvEventCenter->DispichEvent(QvEvent::updatePlayer);
}
