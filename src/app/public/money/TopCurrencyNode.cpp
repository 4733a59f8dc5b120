#include "app/public/money/TopCurrencyNode.h"

#include <string>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyPersent.h"
#include "app/DataCenter/PropData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/Ways.h"
#include "app/public/PlayAway.h"
#include "app/public/items/HoldTip.h"
#include "app/public/text/TextFit.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/animation/Armature.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

using Type = TopCurrencyNodeModule::Type;

constexpr double widestGold = 160, widestCount = 104;  // room for a number, up to the plus button or the end
constexpr Vec2 gainPlace{100, 14};                     // of the number that shows a gain, in its slot
constexpr double gainRise = 60, gainTime = 3, gainMargin = 28;
constexpr std::int64_t gainZ = 10;
constexpr const char* rollName = "TX_goldrolling";

struct Slot {
    propType currency;
    int shopTab;  // the gift shop's tab where the player gets the currency
};
Slot slotOf(const Node& bar) {
    switch (bar.fields.get("top_type", Type::NONE)) {
        case Type::ADROND:
            return {PROP_ADORN_COIN_ID, LB_CORGI};
        case Type::ADCOIN:
            return {PROP_AD_COIN, LB_PINK};
        case Type::FRIEND:
            return {PROP_FRIEND_POINT, LB_FRIEND};
        case Type::NONE:
            break;
    }
    return {PROP_BLUE_DIAMOND_ID, LB_CORGI};
}

void showCount(const LayoutMap& bar, std::string_view text, std::int64_t count) {
    Label& label = bar.text(text);
    label.setText(QVutil->getNumString(count));
    fitWidth(label, text == "Text_goldnum_M" ? widestGold : widestCount);
}

std::int64_t goldLimit() {
    const auto* level = ConfigData->st_player_lv.find(RoleData->player_info.level);
    return level ? level->gold_limit : 0;
}

void showMoney(const LayoutMap& bar) {
    const auto& player = RoleData->player_info;
    const std::int64_t limit = goldLimit();
    bar.get<LoadingBar>("LoadingBar_1").setPercent(barPercent(player.gold, static_cast<double>(limit)));
    bar.text("Text_goldmax_M").setText(QVutil->getNumString(limit));
    showCount(bar, "Text_goldnum_M", player.gold);
    showCount(bar, "Text_pinknum", player.pink_diamond);
    showCount(bar, "Text_bluednum", PropData->getPropNums(slotOf(*bar.root).currency));
}

// Adds the effect of coins that roll over the gold box. Null if its files are missing.
Ref<Armature> addRoll(const LayoutMap& bar) {
    auto roll = IconPath->otherArmatureModle(rollName);
    if (!roll) return nullptr;
    roll->setPosition(bar["Image_gold"].position());
    roll->setVisible(false);
    bar.root->addChild(roll, -1);  // behind the box, so that its coin and number can be read
    return roll;
}

// Makes the box react to taps like the small button on it, as long as that button shows.
void onAdd(const LayoutMap& bar, std::string_view box, std::string_view button, std::function<void()> callback) {
    onTap(bar[button], callback);
    bar.widget(box).setTouchEnabled(true);
    onTap(bar[box], [&button = bar[button], callback] {
        if (button.isVisible()) callback();
    });
}

}  // namespace

LayoutMap TopCurrencyNodeModule::initCurrencyNode(Node* node, Type top_type) const {
    LayoutMap bar = node ? QVutil->createMap(*node) : QVutil->createCellNode("MainUI/Node_currency");
    Node& root = *bar.root;
    changeTopType(bar, top_type);
    showWhileHeld(bar.widget("Image_gold"), bar["Image_goldmax"]);
    onAdd(bar, "Image_pink", "Button_pinkadd", Ways::diamondShop);
    onAdd(bar, "Image_blue", "Button_blueadd", [&root] { Ways::giftShop(slotOf(root).shopTab); });

    // Money that came while the bar was off the screen isn't shown as a gain.
    const auto lastGold = std::make_shared<std::int64_t>(0);
    const auto begin = [&root, lastGold] {
        showMoney(QVutil->createMap(root));
        *lastGold = RoleData->player_info.gold;
    };
    if (root.isRunning()) begin();
    root.whenEntered(begin);
    listenTo(root, QvEvent::GCEchange, [this, &root, lastGold, &slot = bar["Panel_gain"], roll = addRoll(bar)] {
        showMoney(QVutil->createMap(root));
        const std::int64_t gold = RoleData->player_info.gold, gain = gold - std::exchange(*lastGold, gold);
        if (roll) playAndHide(*roll, rollName);
        if (gain <= 0) return;
        slot.removeAllChildren();  // otherwise the last gain would stick out behind the new one
        createFreeText(GOLD, gain, slot, gainPlace);
    });
    return bar;
}

void TopCurrencyNodeModule::changeTopType(const LayoutMap& bar, Type top_type) const {
    if (!bar) return;
    bar.root->fields.set("top_type", top_type);
    const propType currency = slotOf(*bar.root).currency;
    LayoutMap(Ref<Node>(&bar["Image_blue"])).image("Image_icon").load(IconPath->getPropIcon(currency));
    showCount(bar, "Text_bluednum", PropData->getPropNums(currency));
}

void TopCurrencyNodeModule::createFreeText(FreeText text_type, std::int64_t num, Node& parent,
                                           std::optional<Vec2> pos) const {
    const LayoutMap word = QVutil->createCellNode("MainUI/Node_rolllingWord");
    for (const auto& [name, type] : {std::pair("Text_money_M", GOLD), std::pair("Text_exp_M", EXPERIENCE)}) {
        word.text(name).setVisible(type == text_type);
        word.text(name).setText((num < 0 ? "" : "+") + std::to_string(num));
    }
    Node& plate = word["Image_plate"];
    plate.setSize({word["Text_money_M"].size().width + gainMargin, plate.size().height});
    if (pos) word.root->setPosition(*pos);
    parent.addChild(word.root, gainZ);
    word.root->run(sequence(eased(easeIn, moveBy(gainTime, {0, gainRise})), remove()));
}

void TopCurrencyNodeModule::initMoneyTip(Node& marker) const {
    constexpr double dim = 40, bright = 255, half = 0.5;
    marker.run(forever(sequence(fadeTo(half, dim), fadeTo(half, bright))));
    marker.setVisible(false);
}

void TopCurrencyNodeModule::updateMoneyTip(Node& marker, std::int64_t gold, std::int64_t adorn_coin) const {
    const auto& player = RoleData->player_info;
    const int missing = (player.gold < gold ? 1 : 0) + (player.adorn_coin < adorn_coin ? 2 : 0);
    marker.setVisible(missing > 0);
    if (missing == 0) return;
    const std::string word = formatted("UI/{}word/furniture_wordnomoney{}.png", edition().pictures, missing);
    if (IconPath->checkFile(word)) QVutil->createMap(marker).image("Image_1_0").load(word);
}
