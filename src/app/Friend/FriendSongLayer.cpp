#include "app/Friend/FriendSongLayer.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FriendData.h"
#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/FriendEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/TextFit.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "friend.pb.h"

using namespace engine;

namespace {

constexpr Size cellSize{149, 164};
constexpr double cellScale = 1.18;
constexpr double widestName = 184, widestMaterial = 126;
constexpr int materialGiven = 116;

// Shows a material in its frame. The frame stays empty if `material_id` is no material.
void showMaterial(Image& frame, Image& icon, int material_id) {
    const MaterialRow* row = ConfigData->st_menu_material.find(material_id);
    frame.load(IconPath->getPropQuality(row ? row->quality : 1));
    icon.setVisible(row);
    if (row) icon.load(IconPath->getPropIcon(row->icon_id));
}

const Offer offer(Ways::hostGift, opens<FriendSongLayer>);

}  // namespace

FriendSongLayer::FriendSongLayer() : HostPopup("FriendUI/Node_friendgive1") {
    onTap(uimap["Image_giveitembg"], [this] { CreateChooseLayer(); });
    on(QvEvent::UpdataSongUI, [this] { UpdataSongUI(); });
    if (FriendData->On_FriendData) uimap.text("Text_host").setText(FriendData->On_FriendData->name);
    fitWidth(uimap.text("Text_host"), widestName);
    UpdataSongUI();
}

void FriendSongLayer::UpdataSongUI() {
    const auto& restaurant = FriendData->Home_MsgData;
    const bool wishes = restaurant && !restaurant->need_materials.empty();
    const int wish = wishes ? restaurant->need_materials.back() : 0;
    showMaterial(uimap.image("Image_wantitembg"), uimap.image("Image_wantitemicon"), wish);
    const MaterialRow* row = ConfigData->st_menu_material.find(wish);
    uimap["Text_anything"].setVisible(!row);
    uimap.text("Text_wish").setText(row ? row->name : "");
}

void FriendSongLayer::CreateChooseLayer() {
    const LayoutMap list = QVutil->createSceneNode("FriendUI/Node_friendgive2");
    Panel& panel = *cover(list);
    Node& view = list["ScrollView_7"];
    Node& done = list["Button_sure"];
    chosen = 0;
    showWhatItDoes(done);
    list["Text_none"].setVisible(MenuData->foreverMaterialData.empty());
    if (MenuData->foreverMaterialData.empty()) MoveMessage->show(Language->menuui.not_forever_material);

    const auto fill = [this, &view, &done](const LayoutMap& cell, int material_id) {
        showMaterial(cell.image("Image_pinzhi1"), cell.image("Image_icon"), material_id);
        Label& name = cell.text("Text_name");
        name.setText(ConfigData->st_menu_material.at(material_id).name);
        fitWidth(name, widestMaterial);
        cell["Image_chosen"].setVisible(material_id == chosen);
        markWayOut(cell["Image_pinzhi1"], material_id == chosen);  // Escape takes the choice back first
        onTap(cell["Image_pinzhi1"], [this, &view, &done, material_id] {
            chosen = chosen == material_id ? 0 : material_id;
            showWhatItDoes(done);
            CellList::of(view).refresh();
        });
    };
    std::vector<int> materials;
    for (const auto& [material_id, stock] : MenuData->foreverMaterialData) materials.push_back(material_id);
    constexpr int rows = 2;
    const double width = std::ceil(std::ssize(materials) / double(rows)) * cellSize.width;
    const double margin = std::max(0.0, (view.size().width - width) / 2);  // centres a few materials
    fillGrid(view, "FriendUI/Node_sentItem", materials, fill,
             {.cell = cellSize, .margin = margin, .across = rows, .scale = cellScale});
    onTap(done, [this, &panel] {
        if (chosen) give();
        panel.removeFromParent();
    });
}

// Sets the look of the list's only button. The button gives the chosen material, or closes the list while nothing is
// chosen.
void FriendSongLayer::showWhatItDoes(Node& done) const {
    markWayOut(done, chosen == 0);
    const LayoutMap button = QVutil->createMap(done);
    const std::string face = chosen ? "UI/petUI/petUI_anniu" : "UI/friendUI/HY_anniu_linen";
    const std::string caption = chosen ? "UI/managementUI/word/menuSetUI_queding" : "UI/friendUI/word/FWHY_guanbi";
    dynamic_cast<Button&>(done).load(face + ".png", face + "_liang.png");
    button.image("Image_word1").load(caption + ".png");
    button.image("Image_word2").load(caption + (chosen ? "_liang.png" : "liang.png"));
}

void FriendSongLayer::give() const {
    wire::CGiveMaterial request;
    request.set_material_id(chosen);
    request.set_friend_id(hostId());
    NetEngine->sendMessage(request);
    SDKCenter->setEventInfo({{"itemid", std::to_string(chosen)}}, materialGiven);
}
