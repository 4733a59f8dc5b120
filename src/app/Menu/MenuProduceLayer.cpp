// In the kitchen the player puts a DevelopmentSelection together. The result screen shows its DishPreview, which comes
// from the same recipes::develop as the server's dish. Cooking never uses materials up, as the Market sells them for a
// period of time.
#include "app/Menu/MenuProduceLayer.h"

#include <algorithm>
#include <cmath>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/Menu/MaterialExistsShowLayer.h"
#include "app/Menu/MenuProduceSetLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/RecipeTexts.h"
#include "engine/Log.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const Offer offer(Ways::recipeDevelopment, [](int menu_id, int) {
    if (MenuData->isUnlockMenuPass(menu_id)) ScreenLayer::open<MenuProduceLayer>(menu_id);
});

constexpr int kitchenPage = 29;
constexpr int lastKitchenLesson = 55;  // until the tutorial is past it, only the tutorial closes the kitchen

const ListShape listCells{.cell = {0, 99}, .gap = 10, .margin = 10};
constexpr double aboveList = 12, belowList = 104;
constexpr double narrowestScreen = 1200, widestSpread = 70, listToAlcove = 22;
constexpr Vec2 boardCorner{582, 272}, helpPlace{4, -42}, stockPlace{456, 102};
constexpr double trayShift = 17;  // how far the trays move down where no hints stand below them
constexpr std::int64_t inFront = 99;

constexpr double flightTime = 0.2, flightScale = 0.2;
constexpr double tapRange = 10, clearRange = 50;  // a tap moves no further; a longer drag removes the seasoning
constexpr const char* amountWords[] = {"UI/menuUI/word/CPYFword_shaoliang.png",
                                       "UI/menuUI/word/CPYFword_zhongliang.png", "UI/menuUI/word/CPYFword_daliang.png"};
constexpr Color tooFewChips{255, 96, 80};

bool isInStock(int material_id) { return MenuData->getMaterialUseLimitTime(material_id) != 0; }

}  // namespace

MenuProduceLayer::MenuProduceLayer(int menu_id) : recipe(*ConfigData->st_menu.find(menu_id)) {
    load(edition().hintsInKitchen ? "JapanUI/ProducefoodUI_JP" : "MenuUI/ProducefoodUI");
    place();
    uimap.text("Text_menu").setText(recipe.menu_name);
    uimap.image("Image_feiyong").load(IconPath->getPropIcon(recipe.menu_chip_id));
    uimap["ArmatureNode_produce"].setVisible(false);
    auto& pot = uimap.get<Skeleton>("Image_guo");
    pot.set("start");
    pot.queue("cook", true);

    initMaterials();
    initSeasonings();
    updateChengBenNode();
    updateMenuChipNumber();
    addEditionParts();

    closesOn(backKey);
    onWayOut(uimap["Button_guanbi"], [this] {
        if (RoleData->player_info.guide > lastKitchenLesson) dismiss();
    });
    onTap(uimap["Button_sure"], [this] { cook(); });
    on(QvEvent::GCEchange, [this] { updateMenuChipNumber(); });
    QvSound->ChangeMusic(QvSound->music.bgm_cook);
    whenLeft([] { QvSound->PlayBgmForMain(); });
    CTGuideManage->initGuideOnMenuProduceLayer(uimap, *this);
}

// Moves the list and the board apart on a long screen, to leave more room around the stove.
void MenuProduceLayer::place() {
    const Vec2 apart{std::clamp((size().width - narrowestScreen) / 2, 0.0, widestSpread), 0};
    Node &left = uimap["Node_left"], &right = uimap["Node_top"], &close = uimap["Button_guanbi"];
    left.setPosition(left.position() - Vec2{std::min(apart.x, listToAlcove), 0});
    right.setPosition(right.position() + apart);
    close.setPosition(left.fromWorld(right.toWorld(boardCorner)));

    Node& list = uimap["ScrollView_cailiao"];
    list.setSize({list.size().width, size().height - aboveList - belowList});
    list.setPosition(list.position().x, belowList - size().height);
}

void MenuProduceLayer::addEditionParts() {
    helpBtn = addHelpButton(uimap["Node_left"], MENU_HELP, helpPlace);
    if (edition().showsStock) {
        const auto stock = make<StockKoreaNode>(*this);
        stock->setPosition(stockPlace);
        uimap["Node_top"].addChild(stock);
    }
    if (!edition().hintsInKitchen) {  // the two trays have the board to themselves
        uimap["Image_di1"].setPosition(uimap["Image_di1"].position() - Vec2{0, trayShift});
        uimap["Image_di3"].setPosition(uimap["Image_di3"].position() - Vec2{0, 3 * trayShift});
    }
    if (edition().hintsInKitchen) showHints();
    whenEntered([] { SDKCenter->reportPage(kitchenPage); });
}

// Shows the two seasonings that improve the recipe most, each with the largest amount that still suits it.
void MenuProduceLayer::showHints() {
    std::vector<recipes::Seasoning> suiting;
    for (const auto& [choice, quality] : seasonings) {
        const auto* suits = ConfigData->st_menu_material_group.find(choice.row->group_id, recipe.menu_id);
        if (suits && suits->match > 0)
            suiting.push_back({choice.row, std::min(suits->threshold, SeasoningPicker::maxNums), suits});
    }
    std::ranges::stable_sort(suiting, std::greater{}, [](const auto& one) { return one.suits->match * one.number; });
    uimap["Image_hint"].setVisible(suiting.size() >= 2);
    if (suiting.size() < 2) return;
    for (const int hint : {1, 2}) {
        const recipes::Seasoning& best = suiting[hint - 1];
        uimap.image("HintImage" + std::to_string(hint)).load(IconPath->getPropIcon(best.row->icon_id));
        uimap.text("HintText" + std::to_string(hint)).setText(Language->menuui.hint_amounts[best.number]);
    }
}

LayoutMap MenuProduceLayer::slotOf(std::string_view board, int slot) const {
    return QVutil->createMap(*uimap[board].child("Image_pinzhi" + std::to_string(slot + 1)));
}

// ---- the recipe's materials ----

void MenuProduceLayer::initMaterials() {
    for (const auto [id, number] : recipes::mainMaterials(recipe)) {
        const MaterialRow* plain = ConfigData->st_menu_material.find(id);
        const MaterialRow* best = std::ssize(materials) < slotCount ? bestInStock(*plain) : nullptr;
        materials.push_back({best ? best : plain, number});
    }
    for (int slot = 0; slot < slotCount; ++slot) {
        const LayoutMap cell = slotOf("Image_di1", slot);
        cell.root->setVisible(slot < std::ssize(materials));
        if (!cell.root->isVisible()) continue;
        showMaterial(slot);
        onTap(*cell.root, [this, slot] { pickMaterial(slot); });
    }
}

void MenuProduceLayer::showMaterial(int slot) {
    const LayoutMap cell = slotOf("Image_di1", slot);
    const auto& [row, number] = materials[slot];
    dynamic_cast<Image&>(*cell.root).load(IconPath->getPropQuality(row->quality));
    cell.image("Image_1").load(IconPath->getPropIcon(row->icon_id));
    cell.text("Text_time_M").setText(std::to_string(number));
}

void MenuProduceLayer::pickMaterial(int slot) {
    addChild(make<QualityPicker>(materials[slot], [this, slot](const recipes::Material& choice) {
        materials[slot] = choice;
        showMaterial(slot);
        updateChengBenNode();
    }));
}

// ---- the list of seasonings ----

void MenuProduceLayer::initSeasonings() {
    for (const MaterialRow* plain : MenuData->getMenuMaterialDataForType(MenuDataModule::RELISH)) {
        const MaterialRow* best = bestInStock(*plain);
        seasonings.push_back({{plain, 0}, best ? best->quality : 1});
    }
    const auto fill = [this](const LayoutMap& cell, const Seasoning&, int index) { setListCell(cell, index); };
    fillList(uimap["ScrollView_cailiao"], "MenuUI/Node_peifangcailiao", seasonings, fill, listCells);

    for (int slot = 0; slot < slotCount; ++slot) {
        showTraySlot(slot);
        Image& icon = slotOf("Image_di3", slot).image("Image_1");
        icon.setTouchEnabled(true);
        icon.onTouch([this, slot, home = icon.position()](const TouchEvent& event) { dragOnTray(slot, home, event); });
    }
}

void MenuProduceLayer::setListCell(const LayoutMap& cell, int seasoning) {
    const auto& [choice, quality] = seasonings[seasoning];
    auto& box = cell.get<CheckBox>("CheckBox_cailiao1");
    box.loadBackground(formatText("UI/menuUI/produceUI/CPYF_diban%d.png", quality));
    box.loadMark(formatText("UI/menuUI/produceUI/CPYF_diban%d.png", 10 * quality));
    box.setSelected(relishNode && lastPicked == seasoning);
    box.onSelect([this, seasoning](bool) { setGuideSelect(seasoning + 1); });
    cell.image("Image_icon").load(IconPath->getPropIcon(choice.row->icon_id));

    const auto* group = ConfigData->st_menu_material_group.find(choice.row->group_id, recipe.menu_id);
    for (const auto& [name, picked] : {std::pair("Text_no_choose", false), std::pair("Text_choose", true)}) {
        cell.text(name).setText(group ? group->name : choice.row->name);
        cell[name].setVisible(picked == (lastPicked == seasoning));
    }
}

int MenuProduceLayer::setGuideCell(int material_id) {
    const auto& listed = MenuData->getMenuMaterialDataForType(MenuDataModule::RELISH);
    const auto found = std::ranges::find(listed, material_id, &MaterialRow::config_id);
    if (found == listed.end()) {
        engine::log("the kitchen has no seasoning {}", material_id);
        return 0;
    }
    const int seasoning = static_cast<int>(found - listed.begin());
    CellList::of(uimap["ScrollView_cailiao"]).bringIntoSight(seasoning);
    return seasoning + 1;
}

LayoutMap MenuProduceLayer::getGuidezuoliaoCell(int index) const {
    return CellList::of(uimap["ScrollView_cailiao"]).cellAt(index - 1);
}

void MenuProduceLayer::setGuideSelect(int index) {
    CellList& list = CellList::of(uimap["ScrollView_cailiao"]);
    if (index >= 1 && index <= std::ssize(seasonings) && !relishNode) {
        const int seasoning = index - 1;
        const LayoutMap cell = list.cellAt(seasoning);
        const bool hasRoom = std::ranges::any_of(tray, [=](auto held) { return !held || held == seasoning; });
        if (hasRoom)
            pickSeasoning(seasoning, cell ? std::optional(cell["Image_icon"].worldPosition()) : std::nullopt);
        else
            MoveMessage->show(Language->menuui.to_spices);
    }
    list.refresh();
}

void MenuProduceLayer::pickSeasoning(int seasoning, std::optional<Vec2> from) {
    const auto tried = [this, seasoning](const recipes::Material& choice) {
        seasonings[seasoning].choice = choice;
        updateChengBenNode();
    };
    const auto picker = make<SeasoningPicker>(seasonings[seasoning].choice, tried, [=, this](const auto& choice) {
        tried(choice);
        putOnTray(seasoning, from);
    });
    picker->whenLeft([this] {
        relishNode = {};
        if (const LayoutMap cell = getGuidezuoliaoCell(*lastPicked + 1))
            cell.get<CheckBox>("CheckBox_cailiao1").setSelected(false);
    });
    addChild(picker);
    relishNode = picker.get();
    lastPicked = seasoning;
}

// ---- the tray ----

void MenuProduceLayer::putOnTray(int seasoning, std::optional<Vec2> from) {
    auto place = std::ranges::find(tray, std::optional(seasoning));
    const bool isNew = place == tray.end();
    if (isNew) place = std::ranges::find(tray, std::optional<int>());
    if (place == tray.end()) return;
    *place = seasonings[seasoning].choice.number > 0 ? std::optional(seasoning) : std::nullopt;
    const int slot = static_cast<int>(place - tray.begin());
    showTraySlot(slot);
    if (*place && isNew && from) flyToTray(slot, *from);
}

void MenuProduceLayer::showTraySlot(int slot) {
    const LayoutMap cell = slotOf("Image_di3", slot);
    const recipes::Material* held = tray[slot] ? &seasonings[*tray[slot]].choice : nullptr;
    dynamic_cast<Image&>(*cell.root).load(IconPath->getPropQuality(held ? held->row->quality : 1));
    cell["Image_2"].setVisible(!held);
    cell["Image_1"].setVisible(held);
    cell["Image_3"].setVisible(held);
    if (!held) return;
    cell.image("Image_1").load(IconPath->getPropIcon(held->row->icon_id));
    // While the player is choosing, the amount can be 0 although the seasoning is still on the tray.
    cell.image("Image_3").load(amountWords[std::max(held->number, 1) - 1]);
}

void MenuProduceLayer::flyToTray(int slot, Vec2 from) {
    const LayoutMap cell = slotOf("Image_di3", slot);
    Image& icon = cell.image("Image_1");
    icon.setVisible(false);
    cell["Image_3"].setVisible(false);

    const auto copy = make<Image>(icon.path());
    copy->setOwnSize(false);
    copy->setSize(icon.size());
    copy->setPosition(fromWorld(from));
    copy->setScale(flightScale);
    addChild(copy);
    copy->run(sequence(together(moveTo(flightTime, fromWorld(icon.worldPosition())), scaleTo(flightTime, 1)),
                       call([this, slot] { showTraySlot(slot); }), engine::remove()));
}

// Follows a finger on the tray. A tap lets the player change the seasoning; dragging the seasoning away removes it.
void MenuProduceLayer::dragOnTray(int slot, Vec2 home, const TouchEvent& event) {
    const Vec2 way = event.touch.position - event.touch.start;
    const bool isHeld = event.name == TouchEvent::began || event.name == TouchEvent::moved;
    event.target.setPosition(isHeld ? home + way : home);
    event.target.parent()->setZ(isHeld ? inFront : 0);
    if (!event.isLifted() || !tray[slot]) return;

    const int seasoning = *tray[slot];
    const double distance = std::max(std::abs(way.x), std::abs(way.y));
    if (distance <= tapRange && !relishNode) return pickSeasoning(seasoning);
    if (distance <= clearRange) return;
    seasonings[seasoning].choice.number = 0;
    putOnTray(seasoning, {});
    updateChengBenNode();
}

// ---- costs, and cooking ----

// Returns what the player has chosen. Leaves out seasonings that have run out, as they are neither cooked nor paid for.
DevelopmentSelection MenuProduceLayer::selection() const {
    DevelopmentSelection chosen;
    chosen.menu_id = recipe.menu_id;
    for (const auto& [row, number] : materials) chosen.materials.push_back({row->config_id, number});
    for (const auto& [choice, quality] : seasonings) {
        if (choice.number > 0 && isInStock(choice.row->config_id))
            chosen.seasonings.push_back({choice.row->config_id, choice.number});
    }
    return chosen;
}

void MenuProduceLayer::updateChengBenNode() {
    uimap.text("Text_chengbennum").setText(std::to_string(selection().cost()));
}

void MenuProduceLayer::updateMenuChipNumber() {
    const std::int64_t held = MenuData->getMenuChipNumber(recipe.menu_chip_id);
    Label& number = uimap.text("Text_feiyongnum");
    number.setText(formatText("%d/%d", recipe.cost, held));
    number.setColor(held < recipe.cost ? tooFewChips : Color{});
    for (const char* name : {"Text_feiyong", "Image_feiyong", "Text_feiyongnum"}) {
        uimap[name].stopAllActions();
        uimap[name].setVisible(true);
        if (held < recipe.cost) uimap[name].run(forever(blink(1, 3)));
    }
}

std::string_view MenuProduceLayer::refusal(const DevelopmentSelection& chosen) const {
    const auto& texts = Language->menuui;
    if (RoleData->player_info.gold < chosen.cost()) return texts.not_enought_gold;
    if (MenuData->getMenuChipNumber(recipe.menu_chip_id) < recipe.cost) return texts.not_enought_chip;
    if (!std::ranges::all_of(chosen.materials, isInStock, &recipes::Amount::id)) return texts.not_enought_material;
    return {};
}

void MenuProduceLayer::cook() {
    if (cooking) return;
    updateChengBenNode();
    const DevelopmentSelection chosen = selection();
    if (const auto why = refusal(chosen); !why.empty()) return MoveMessage->show(std::string(why));

    cooking = true;
    audio.playEffect(QvSound->sounds.sure_menu_cook);
    auto& steam = uimap.get<Armature>("ArmatureNode_produce");
    const auto serve = [this, &steam, chosen](const std::string& = {}) {
        cooking = false;
        steam.setVisible(false);
        addChild(make<MenuProduceSetLayer>(chosen));
    };
    steam.setVisible(true);
    steam.whenPassed(serve);
    if (!steam.play("TX_menu_produce", Armature::Run::Once)) serve();
}
