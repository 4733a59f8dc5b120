#include "app/Menu/MenuProduceSetLayer.h"

#include <cmath>
#include <numeric>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Menu/MenuProduceSaveLayer.h"
#include "app/Menu/MenuStateView.h"
#include "app/Menu/ResultPopups.h"
#include "app/QVutil.h"
#include "app/public/CTGuideManage.h"
#include "app/public/PlayAway.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/RecipeTexts.h"
#include "engine/Random.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Bars.h"

using namespace engine;

namespace {

constexpr const char* rows[] = {"Image_jichufen", "Image_pinzhifen", "Image_zuoliaofen"};
constexpr double moveTime = 0.2, stampTime = 0.1;
constexpr double rollWay = 20, stampScale = 2;
constexpr int countSteps = 10;
constexpr Color lostPoints{255, 84, 110};
constexpr int japaneseCooks[] = {6001, 6012};

// The digit pictures of these labels show "." as a minus sign and "/" as a plus sign.
std::string digitsOf(int score, bool withPlus) {
    return (score < 0 ? "." : score > 0 && withPlus ? "/" : "") + std::to_string(std::abs(score));
}

DigitLabel& counterOn(Node& plate) { return dynamic_cast<DigitLabel&>(*plate.child("AtlasLabel_score")); }

void countUp(DigitLabel& counter, int from, int to, bool withPlus) {
    counter.setText(digitsOf(from, withPlus));
    const auto next = [&counter, from, to, withPlus, step = 0]() mutable {
        counter.setText(digitsOf(from + (to - from) * ++step / countSteps, withPlus));
    };
    counter.run(times(countSteps, sequence(delay(2 * moveTime / countSteps), call(next))));
}

bool isInTutorial() { return RoleData->player_info.guide < CTGuideManageModule::UpLevel_Guide; }

}  // namespace

MenuProduceSetLayer::MenuProduceSetLayer(DevelopmentSelection chosen)
    : selection(std::move(chosen)), preview(selection) {
    loadCentered("MenuUI/Node_menu_set");
    showDetails();
    onWayOut(uimap["Button_giveup"], [this] { giveupButtonEvent(); });
    onTap(uimap["Button_save"], [this] { sureButtonEvent(); });
    onTap(uimap["Button_help"], [this] { addChild(make<MenuLvHelpLayer>()); });

    for (const char* row : rows) uimap[row].setVisible(false);
    for (const char* later : {"Image_classbg", "ArmatureNode_1", "FileNode_light"}) uimap[later].setVisible(false);
    dishHome = uimap["Node_right"].position();
    panelHome = uimap["Node_left"].position();
    uimap["Node_right"].setPosition(0, dishHome.y);
    uimap["Node_left"].setPosition(panelHome.x + size().width / 2, panelHome.y);

    CTGuideManage->initGuideOnMenuProduceSetLayer(uimap, *this);
    whenShown([] {
        if (isInTutorial()) CTGuideManage->checkGuide();
    });
    showDish();
    showEffect();
}

// ---- the panel ----

void MenuProduceSetLayer::showDetails() {
    const MenuRow& recipe = *ConfigData->st_menu.find(selection.menu_id);
    const recipes::Dish& dish = preview.dish;
    uimap.image("Image_bg").load(IconPath->getMenuSetUIQuality(recipe.menu_quality));
    uimap.text("Text_foodname").setText(recipe.menu_name);
    MenuStateView(uimap["FileNode_leida"]).show(dish.attributes, dish.tastes, preview.bonus());
    updateLoadingBar(preview.after.level > preview.before.level ? preview.before : preview.after);
    uimap.text("Text_costing_M").setText(QVutil->getNumString(selection.cost()));
    uimap.text("Text_recommend_M").setText(dish.grade > 0 ? QVutil->getNumString(preview.offer.price) : "");
}

void MenuProduceSetLayer::updateLoadingBar(recipes::Progress progress) {
    const auto [exp, needed] = recipes::levelBar(progress, ConfigData->st_menu_lv);
    uimap.text("Text_foodlvl_M").setText(formatText("Lv.%d", progress.level));
    uimap.text("Text_num1_M").setText(std::to_string(exp));
    uimap.text("Text_num2_M").setText(std::to_string(std::max(needed, 0)));
    uimap.get<LoadingBar>("LoadingBar_lvl").setPercent(barPercent(exp, needed));
}

void MenuProduceSetLayer::giveupButtonEvent() {
    ask(*this, Language->menuui.give_up_menu, [this] { removeFromParent(); });
}

void MenuProduceSetLayer::sureButtonEvent() {
    addChild(make<MenuProduceSaveLayer>(selection, [this] { removeFromParent(); }));
}

// ---- the reveal ----

void MenuProduceSetLayer::showDish() {
    Image& dish = uimap.image("Image_menu");
    dish.load(IconPath->getMenuIcon(selection.menu_id));
    playAway("TX_summon01", *this, {size().width / 2, size().height / 2});
    playAway("TX_summon02", *dish.parent(), dish.position(), [this] { revealRow(0); });
}

void MenuProduceSetLayer::revealRow(std::size_t row) {
    if (row == std::size(rows)) return stampGrade();
    Node& plate = uimap[rows[row]];
    audio.playEffect(QvSound->sounds.sound_menu_cook_tf);
    playAway("TX_produce_scoreappear", *plate.parent(), plate.position(), [this, &plate, row] {
        plate.setVisible(true);
        plate.setScale(0.5);
        plate.run(eased(backOut, scaleTo(moveTime, 1)));
        const bool lost = preview.scores[row] < 0;
        if (lost) counterOn(plate).setTint(lostPoints);
        const std::string judge = std::to_string(row + 1);
        uimap.image("Image_judge" + judge).load("UI/menuUI/judge_" + judge + (lost ? "_sad.png" : "_glad.png"));
        countUp(counterOn(plate), 0, preview.scores[row], true);
        rollTotal(row);
    });
}

void MenuProduceSetLayer::rollTotal(std::size_t row) {
    DigitLabel& total = counterOn(uimap["Image_scorebg"]);
    const int score = preview.scores[row];
    const int before = std::accumulate(preview.scores.begin(), preview.scores.begin() + row, 0);
    countUp(total, before, before + score, false);
    const Vec2 home = total.position(), way{0, score > 0 ? rollWay : score < 0 ? -rollWay : 0};
    total.run(sequence(moveTo(moveTime, home + way), engine::place(home - way), moveTo(moveTime, home),
                       call([this, row] { revealRow(row + 1); })));
}

void MenuProduceSetLayer::stampGrade() {
    const int grade = preview.dish.grade;
    Node& stamp = uimap["Image_classbg"];
    if (grade > 0) {
        uimap.image("Image_class").load(IconPath->menuSetScore(grade));
        stamp.setVisible(true);
        playVerdict();
    }
    stamp.setScale(stampScale);
    stamp.run(sequence(eased(easeIn, scaleTo(stampTime, 1)),
                       call([this, grade] { uimap["FileNode_light"].setVisible(grade > 1); }), delay(stampTime),
                       call([this] { clearRow(0); })));
}

void MenuProduceSetLayer::playVerdict() const {
    const int grade = preview.dish.grade;
    if (!edition().petsTalk) {
        audio.playEffect(grade > 1 ? QvSound->sounds.menu_cook_b : QvSound->sounds.menu_cook_c);
    } else if (grade > 1 && !PetManagerData->getCookTeam().empty()) {
        const char* line = grade >= 6 ? "sound_cook_s" : grade >= 3 ? "sound_cook_a" : "sound_cook_b";
        QvSound->PlayJapanPetSound(japaneseCooks[randomBetween(0, 1)], PetVoice::cook, line);
    }
}

void MenuProduceSetLayer::clearRow(std::size_t row) {
    if (row == std::size(rows)) return slidePanels();
    Node& plate = uimap[rows[row]];
    plate.setVisible(false);
    playAway("TX_produce_scoredisappear", *plate.parent(), plate.position(), [this, row] { clearRow(row + 1); });
}

void MenuProduceSetLayer::slidePanels() {
    uimap["Node_bottom"].setVisible(false);
    uimap["Node_right"].run(eased(easeOut, moveTo(moveTime, dishHome)));
    uimap["Node_left"].run(
        sequence(delay(moveTime), eased(easeOut, moveTo(moveTime, panelHome)), call([this] { celebrate(); })));
}

void MenuProduceSetLayer::celebrate() {
    revealed = true;
    const bool levelRises = preview.after.level > preview.before.level;
    if (levelRises) playLevelUp();
    if (isInTutorial()) return;
    if (levelRises) addChild(make<MenuLevelLayer>(preview));
    const auto best = MenuData->getOffer(selection.menu_id, preview.bestBefore, {});
    if (preview.offer.grade > best.grade) addChild(make<NewRecordLayer>(selection.menu_id, best, preview.offer));
}

void MenuProduceSetLayer::playLevelUp() {
    playAway(Ref<Armature>(&uimap.get<Armature>("ArmatureNode_1")), "TX_menulvup", [this] {
        Node& level = uimap["Text_foodlvl_M"];
        level.run(sequence(together(scaleTo(moveTime, 1.5), fadeTo(moveTime, 0)), call([this, &level] {
                               level.setScale(1);
                               level.setOpacity(255);
                               updateLoadingBar(preview.after);
                           })));
    });
}
