#include "app/Menu/QualityPicker.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/MenuData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/Countdown.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/RecipeTexts.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "friend.pb.h"
#include "menu.pb.h"

using namespace engine;

namespace {

constexpr double percentPerUnit = 100.0 / SeasoningPicker::maxNums;
constexpr double outOfStock = 130;  // opacity
constexpr Color chosenAmount{194, 86, 31}, otherAmount{90, 55, 34};

void askFriendsFor(int material_id) {
    ask(Language->menuui.get_friend_material, [material_id] {
        wire::CAddNeedMaterial request;
        request.set_material_id(material_id);
        NetEngine->sendMessage(request);
    });
}

}  // namespace

const MaterialRow* bestInStock(const MaterialRow& material) {
    const MaterialRow* best = nullptr;
    for (const MaterialRow* quality : MenuData->getMenuDataForGrouId(material.group_id)) {
        if (MenuData->getMaterialUseLimitTime(quality->config_id) != 0) best = quality;
    }
    return best;
}

QualityPicker::QualityPicker(recipes::Material current, Callback confirmed, std::string_view layout)
    : choice(current), confirmed(std::move(confirmed)) {
    loadCentered(layout);
    closesOn("Button_NO", atOnce);
    onTap(uimap["Button_YES"], [this] { confirm(); });
    for (const MaterialRow* quality : MenuData->getMenuDataForGrouId(current.row->group_id)) setCell(*quality);
    const MaterialRow* best = bestInStock(*current.row);
    QualityPicker::highlight(best ? *best : *current.row);
}

Node& QualityPicker::cellOf(const MaterialRow& quality) const {
    return uimap["Image_pinzhi" + std::to_string(quality.quality)];
}

void QualityPicker::setCell(const MaterialRow& quality) {
    const LayoutMap cell = QVutil->createMap(cellOf(quality));
    const std::int64_t left = MenuData->getMaterialUseLimitTime(quality.config_id);
    Image& icon = cell.image("Image_1");
    icon.load(IconPath->getPropIcon(quality.icon_id));
    icon.setGrey(left == 0);
    icon.setOpacity(left == 0 ? outOfStock : 255);
    cell["Image_lock"].setVisible(left == 0);
    onTap(icon, [this, &quality, left] { left ? highlight(quality) : askFriendsFor(quality.config_id); });

    cell["Image_chosen"].setVisible(false);
    cell["Image_zhezhao"].setVisible(left != 0);
    cell["Image_longtime"].setVisible(left == MenuDataModule::forEver);
    Label& time = cell.text("Text_time_M");
    time.setVisible(left > 0);
    if (left > 0) showCountdown(time, ServerTime->getTime() + left, [&time] { time.setVisible(false); });
}

void QualityPicker::highlight(const MaterialRow& quality) {
    cellOf(*choice.row).child("Image_chosen")->setVisible(false);
    cellOf(quality).child("Image_chosen")->setVisible(true);
    choice.row = &quality;
}

void QualityPicker::confirm() {
    confirmed(choice);
    removeFromParent();
}

// ---- seasonings ----

SeasoningPicker::SeasoningPicker(recipes::Material current, Callback tried, Callback confirmed)
    : QualityPicker(current, std::move(confirmed), "MenuUI/Node_produce_prop1"),
      before(current),
      tried(std::move(tried)) {
    for (const auto& pinch : uimap["Node_pinches"].children())
        dynamic_cast<Image&>(*pinch).load(IconPath->getPropIcon(current.row->icon_id));
    if (current.number <= 1) choice.number = bestInStock(*current.row) ? 1 : 0;
    SeasoningPicker::highlight(*choice.row);
    showAmount();

    for (int amount = 0; amount <= maxNums; ++amount)
        onTap(uimap["Text_" + std::to_string(amount)], [this, amount] { setAmount(amount); });
    auto& slider = uimap.get<Slider>("Slider_1");
    slider.onSlide([this, &slider](Slider::Event event) {
        if (event != Slider::Event::changed) setPercent(slider.percent());
    });
    uimap.widget("Panel_bar").onTouch([this](const TouchEvent& event) {
        if (event.isLifted())
            setPercent(100 * event.target.fromWorld(event.touch.position).x / event.target.size().width);
    });
}

void SeasoningPicker::highlight(const MaterialRow& quality) {
    QualityPicker::highlight(quality);
    Node& pointer = uimap["Image_zhixiang"];
    pointer.setPosition(pointer.parent()->fromWorld(cellOf(quality).worldPosition()).x, pointer.position().y);
}

void SeasoningPicker::setPercent(double percent) { setAmount(static_cast<int>(std::lround(percent / percentPerUnit))); }

void SeasoningPicker::setAmount(int amount) {
    choice.number = std::clamp(amount, 0, maxNums);
    showAmount();
    tried(choice);
}

void SeasoningPicker::showAmount() {
    uimap.get<Slider>("Slider_1").setPercent(choice.number * percentPerUnit);
    for (int amount = 0; amount <= maxNums; ++amount)
        uimap.text("Text_" + std::to_string(amount)).setColor(amount == choice.number ? chosenAmount : otherAmount);
}

void SeasoningPicker::dismiss() {
    tried(before);
    QualityPicker::dismiss();
}
