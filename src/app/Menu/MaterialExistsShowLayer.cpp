#include "app/Menu/MaterialExistsShowLayer.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/public/ServerTime.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/public/text/TextFit.h"
#include "app/texts/KoreaTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/Days.h"

using namespace engine;

namespace {

const ListShape stockCells{.cell = {172, 198}, .gap = 10, .margin = 10, .across = 6};
constexpr double nameWidth = 158;
constexpr double aboveAndBelow = 230;  // the window without its rows, and the gaps above and below it
constexpr Color runningOut{194, 62, 31}, lasting{90, 55, 34};
constexpr auto forEver = MenuDataModule::forEver;

}  // namespace

MaterialExistsShowLayer::MaterialExistsShowLayer(int material_type) {
    const int type = material_type ? material_type : MenuDataModule::MATERIAL;
    uimap = QVutil->createSceneNode("KearaUI/Node_stockbg_KE");
    showWholeRows();
    addCentered();
    closesOn("Button_sure", atOnce);
    uimap["Image_title1"].setVisible(type == MenuDataModule::MATERIAL);
    uimap["Image_title2"].setVisible(type == MenuDataModule::RELISH);
    for (const auto& [id, stock] : MenuData->materialData) {
        const MaterialRow* row = ConfigData->st_menu_material.find(id);
        if (row && row->type == type)
            existMaterialData.push_back({row, stock.num, MenuData->getMaterialUseLimitTime(id)});
    }
    onTap(uimap["Button_all"], [this] { sortOnEvent(byQuality); });
    onTap(uimap["Button_have"], [this] { sortOnEvent(byTimeLeft); });
    onTap(uimap["Button_paixu1"], [this] { showSortPanel(!uimap["Image_paixu1bg"].isVisible()); });
    sortOnEvent(byQuality);
}

void MaterialExistsShowLayer::showWholeRows() {
    const double row = stockCells.cell.height + stockCells.gap;
    const double rows = std::floor((size().height - aboveAndBelow) / row);
    Node &window = uimap["Node_window"], &list = uimap["ScrollView_7"];
    const double more = rows * row + stockCells.margin - list.size().height;
    window.setSize({window.size().width, window.size().height + more});
    Layouts::arrange(window);
}

void MaterialExistsShowLayer::showSortPanel(bool open) {
    uimap["Image_paixu1bg"].setVisible(open);
    uimap["Image_up"].setVisible(open);
    uimap["Image_down"].setVisible(!open);
}

void MaterialExistsShowLayer::sortOnEvent(Order order) {
    showSortPanel(false);
    if (std::exchange(sortType, order) == order) return;
    uimap.text("Text_word").setText(Language->KOREAUI.material_exites_ui.effect_btn_font[order]);
    std::ranges::sort(existMaterialData, {}, [order](const Stock& stock) -> std::tuple<bool, std::int64_t, int> {
        if (order == byQuality) return {false, -stock.row->quality, -stock.row->config_id};
        return {stock.num == forEver, stock.remain_time, -stock.row->config_id};
    });
    fillGrid(uimap["ScrollView_7"], "KearaUI/Node_stockItem_KE", existMaterialData, &setCellData, stockCells)
        .jumpToStart();
}

void MaterialExistsShowLayer::setCellData(const LayoutMap& cell, const Stock& stock) {
    const MaterialRow& row = *stock.row;
    cell.image("Image_pinzhi1").load(IconPath->getPropQuality(row.quality));
    cell.image("Image_icon").load(IconPath->getPropIcon(row.icon_id));
    cell.image("Image_icon").setGrey(stock.remain_time == 0);
    cell.image("Image_menu_qualityKE").load(IconPath->getMenuTypeImageKE(row.quality));
    cell.text("Text_name_M").setText(row.name);
    fitWidth(cell.text("Text_name_M"), nameWidth);
    cell["Image_longtime"].setVisible(stock.num == forEver);
    for (const char* part : {"Text_time_M", "Image_clock"}) cell[part].setVisible(stock.num != forEver);
    if (stock.num != forEver) cell.text("Text_time_M").setText(ServerTime->secondToHHMMSS(stock.remain_time));
    cell.text("Text_time_M").setColor(stock.remain_time < secondsADay ? runningOut : lasting);
    TipNodeHelper->registItemTip(cell.widget("Image_pinzhi1"), {RW_MATERIALS, row.config_id, stock.num});
}

StockKoreaNode::StockKoreaNode(Node& screen) {
    const LayoutMap uimap = QVutil->createCellNode("KearaUI/Node_stock_KE");
    addChild(uimap.root);
    for (const auto& [button, type] : {std::pair("Button_cailstock", MenuDataModule::MATERIAL),
                                       std::pair("Button_zuolstock", MenuDataModule::RELISH)})
        onTap(uimap[button], [&screen, type = type] { screen.addChild(make<MaterialExistsShowLayer>(type)); });
}
