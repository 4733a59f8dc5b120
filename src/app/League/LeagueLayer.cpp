#include "app/League/LeagueLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyLeague.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/League/AddFoodNode.h"
#include "app/League/LeaguePoster.h"
#include "app/League/LeagueRewardLayer.h"
#include "app/League/SettleresaultLayer.h"
#include "app/Menu/DishCard.h"
#include "app/Menu/MenuLayer.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/LeagueEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/PlayAway.h"
#include "app/public/QvSound.h"
#include "app/public/ServerTime.h"
#include "app/public/boards/BoardParts.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/public/text/TextFit.h"
#include "app/texts/LeagueTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "league.pb.h"
#include "rules/formulas/Boards.h"
#include "rules/formulas/League.h"

using namespace engine;

namespace {

constexpr int slotCount = 5, leaguePage = 25;
constexpr double judgingTime = 0.5, widestName = 184;
constexpr Color ownedText{254, 247, 239}, ownedOutline{122, 43, 0};
constexpr Color unknownText{255, 192, 172}, unknownOutline{214, 40, 0};

void openLeague() {
    const auto& texts = Language->leagueui;
    if (RoleData->player_info.ct_level < league::ctOpenLevel)
        return MoveMessage->show(texts.not_open_ct_level(league::ctOpenLevel));
    if (!league::isOpenAt(ServerTime->hourOfNow())) return MoveMessage->show(texts.not_open_league);
    const ThemeLeagueRow* theme = DyLeague->readTableData();
    if (!theme) return MoveMessage->show(texts.not_open_service);
    ScreenLayer::open<LeagueLayer>(*theme);
}
const Offer offer(Ways::league, openLeague);

const char* starMovement(int stars) {
    return stars >= 5 ? "TX_menustar2" : stars >= 2 ? "TX_menustar1" : "TX_menustar";
}

const FoodData* dishIn(int pos) {
    const auto placed = DyLeague->markAddFood.find(pos);
    if (placed == DyLeague->markAddFood.end()) return nullptr;
    return MenuData->findFood(placed->second.menu_id, placed->second.gird_id);
}

// Shows which recipe a slot asks for. A slot that asks for none is closed.
void showWanted(const LayoutMap& slot, const MenuRow* recipe, bool taken) {
    slot["Image_wanted"].setVisible(recipe && !taken);
    slot.image("Image_1").setGrey(!recipe);
    slot.image("Image_add").setGrey(!recipe);
    for (const char* part : {"Image_1", "Image_add"}) slot.image(part).setTouchEnabled(recipe);
    Label& name = slot.text("Text_menu");
    name.setVisible(recipe);
    if (!recipe) return;
    const bool owned = MenuData->isUnlockMenuPass(recipe->menu_id);
    slot.image("Image_wanted").load(IconPath->getSmallMenuIcon(recipe->menu_id));
    slot.image("Image_wanted").setGrey(!owned);
    slot.image("Image_add").setGrey(!owned);
    name.setText(recipe->menu_name);
    name.setColor(owned ? ownedText : unknownText);
    name.setOutline(owned ? ownedOutline : unknownOutline, 2);
    fitWidth(name, widestName);
}

void useJapaneseSlot(Node& usual) {
    const Ref<Node> own = QVutil->createCellNode("JapanUI/Node_leagueUI_add_JP").root;
    own->setName(usual.name());
    own->setPosition(usual.position());
    usual.parent()->addChild(own);
    usual.removeFromParent();
}

}  // namespace

LeagueLayer::LeagueLayer(const ThemeLeagueRow& theme) {
    showTheme(theme);
    closesOn(backKey, atOnce);
    on(QvEvent::updateThemeLeagueSubmit, [this] { updateThemeLeagueSubmit(); });
    on(QvEvent::updateThemeLeague, [this] { followDay(); });
    on(QvEvent::GetSelfRank, [this](const wire::SGetSelfRank& own) {
        if (own.rank_type() == boards::league) scoreRanking();
    });
    whenEntered([] {
        SDKCenter->reportPage(leaguePage);
        QvSound->ChangeMusic(QvSound->music.bgm_theme_league);
        QvSound->clearMapScaleSound(QvSoundModule::crowdHeldOff);
    });
    whenLeft([] {
        QvSound->PlayBgmForMain();
        QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
    });
}

void LeagueLayer::showTheme(const ThemeLeagueRow& today) {
    theme = &today;
    load("LeagueUI/Scene_leagueUI");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    edition().leagueTakesAnyDish ? showJapanPoster(uimap, today) : showPoster(uimap, today);
    for (int pos = 1; pos <= slotCount; ++pos) {
        if (edition().leagueTakesAnyDish) useJapaneseSlot(*slot(pos).root);
        for (const char* name : {"Image_1", "Image_add", "Image_munu"})
            onTap(slot(pos)[name], [this, pos] { pickDish(pos); });
    }
    closesOn("Button_guanbi");
    onTap(uimap["Button_reward"], uimap["Image_reward1"], uimap["Image_reward2"],
          [this] { addChild(make<LeagueRewardLayer>()); });
    onTap(uimap["Button_sure"], [this] { submit(); });
    initUI();
}

// A page that is still open on the next day switches to that day's theme. The dishes chosen for the old theme are
// dropped.
void LeagueLayer::followDay() {
    const ThemeLeagueRow* today = DyLeague->readTableData();
    if (today == theme) return scoreRanking();
    removeAllChildren();
    if (today) return showTheme(*today);
    MoveMessage->show(Language->leagueui.not_open_service);
    removeFromParent();
}

// ---- how the player stands ----

// The star counter shows the most stars of the day until a slot changes, and from then on those of the dishes in the
// slots.
void LeagueLayer::initUI() {
    DyLeague->clearAddFood();
    for (int pos = 1; pos <= slotCount; ++pos) showSlot(pos);
    uimap.text("Text_starnum_M").setText(std::to_string(DyLeague->infoData.star));
    scoreRanking();
}

void LeagueLayer::scoreRanking() {
    const auto& info = DyLeague->infoData;
    uimap.text("Text_score_M").setText(QVutil->getNumString(info.score));
    Label& rank = uimap.text("Text_rank_M");
    rank.setVisible(info.score != 0 && info.rank);
    uimap["Image_rank"].setVisible(rank.isVisible());
    if (const auto share = DyLeague->topShare())
        rank.setText(Language->leagueui.rank_front(formatText("%d%%", *share)));
    else
        rank.setText(std::to_string(info.rank.value_or(0)));
    if (info.score != 0 && !info.rank) askForOwnRank(boards::league);
}

// ---- the slots ----

LayoutMap LeagueLayer::slot(int pos) const { return QVutil->createMap(uimap[formatText("FileNode_add%d", pos)]); }

void LeagueLayer::showSlot(int pos) {
    const LayoutMap view = slot(pos);
    const FoodData* dish = dishIn(pos);
    if (!edition().leagueTakesAnyDish)
        showWanted(view, ConfigData->st_menu.find(league::slotRecipes(*theme)[pos - 1]), dish);
    for (const char* name : {"Image_1", "Image_add"}) view[name].setVisible(!dish);
    for (const char* name : {"Image_munu", "Image_quality"}) view[name].setVisible(dish);
    for (const char* name : {"ArmatureNode_1", "Text_add_M"}) view[name].setVisible(false);
    if (!dish) return;

    const auto verdict = DyLeague->getJudgeScore(*dish);
    view.image("Image_munu").load(IconPath->getMenuIcon(dish->menu_id));
    view.image("Image_quality").load(IconPath->getMenuScoreImage(verdict.grade));
    if (verdict.stars == 0) return;
    playAndHide(view.get<Armature>("ArmatureNode_1"), starMovement(verdict.stars));
    view.text("Text_add_M").setText(formatText("+%d%%", verdict.bonus));
    view["Text_add_M"].setVisible(verdict.bonus > 0 || !edition().leagueTakesAnyDish);
}

void LeagueLayer::slotChanged(int pos) {
    showSlot(pos);
    uimap.text("Text_starnum_M").setText(std::to_string(DyLeague->placedStars()));
    playAndHide(uimap.get<Armature>("ArmatureNode_1"), "TX_starNumflash");
}

void LeagueLayer::place(const FoodData& dish, int pos) {
    DyLeague->addFood(dish, pos);
    slotChanged(pos);
}

void LeagueLayer::pickDish(int pos) {
    if (edition().leagueTakesAnyDish) return japanPickDish(pos);
    const int menu_id = league::slotRecipes(*theme)[pos - 1];
    if (!MenuData->isUnlockMenuPass(menu_id)) return MoveMessage->show(Language->leagueui.not_make_menu);
    addChild(make<AddFoodNode>(menu_id, [this, pos](const FoodData& dish) { place(dish, pos); }));
}

// Any slot takes any recipe, but each recipe has only one slot: another dish of the same recipe replaces the first.
void LeagueLayer::japanPickDish(int pos) {
    MenuLayer::League slots;
    slots.holds = [](int menu_id, int gird_id) { return DyLeague->isAddFood(menu_id, gird_id); };
    slots.addCallback = [screen = Weak<LeagueLayer>(this), pos](const FoodData& dish, std::function<void()> done) {
        const int held = DyLeague->getAddFoodPos(dish.menu_id);
        const auto put = [=](bool yes) {
            if (!yes || !screen) return;
            screen->place(dish, held ? held : pos);
            done();
        };
        held ? Alert->show(Language->leagueui.add_own_alert, AlertModule::TYPE_YES_NO, put) : put(true);
    };
    slots.removeCallback = [this](const FoodData& dish) {
        const int held = DyLeague->getAddFoodPos(dish.menu_id);
        if (!held) return;
        DyLeague->removeFood(held);
        slotChanged(held);
    };
    const FoodData* dish = dishIn(pos);
    addChild(make<MenuLayer>(MenuLayer::Purpose{.menu_id = dish ? dish->menu_id : 0, .parma = std::move(slots)}));
}

// ---- submitting the dishes ----

// Takes out dishes whose ingredients have run out since they were chosen, so that the player can submit the others.
// Returns whether there were any.
bool LeagueLayer::takeOffOverdue() {
    std::string dishes;
    for (int pos = 1; pos <= slotCount; ++pos) {
        const FoodData* dish = dishIn(pos);
        const std::string spent = dish ? spentIngredients(*dish) : "";
        if (spent.empty()) continue;
        dishes += "\n" + MenuData->getFoodName(*dish) + ": " + spent;
        DyLeague->removeFood(pos);
        slotChanged(pos);
    }
    if (!dishes.empty()) Alert->show(Language->leagueui.taken_off(dishes));
    return !dishes.empty();
}

void LeagueLayer::submit() {
    if (DyLeague->markAddFood.empty()) return MoveMessage->show(Language->leagueui.not_select_menu);
    if (takeOffOverdue()) return;
    wire::CThemeLeagueSubmit request;
    for (const auto& [pos, placed] : DyLeague->markAddFood) {
        auto& food = *request.add_food_datas();
        food.set_menu_id(placed.menu_id);
        food.set_gird_id(placed.gird_id);
        food.set_pos(pos);
    }
    NetEngine->sendMessage(request);
}

void LeagueLayer::updateThemeLeagueSubmit() {
    const auto blocker = QVutil->createUILayerClearColorBackGround();
    addChild(blocker);
    playAndHide(uimap.get<Armature>("ArmatureNode_2"), "TX_commit");
    run(sequence(delay(judgingTime), call([this, blocker] {
                     blocker->removeFromParent();
                     std::vector<FoodData> dishes;
                     for (int pos = 1; pos <= slotCount; ++pos) {
                         if (const FoodData* dish = dishIn(pos)) dishes.push_back(*dish);
                     }
                     addChild(make<SettleresaultLayer>(dishes));
                     initUI();
                 })));
}
