#include "app/Pet/PetDetailLayer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyHelper.h"
#include "app/DataCenter/DyPetStory.h"
#include "app/DataCenter/PetData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/JapanUI/HelpButtonNode.h"
#include "app/Pet/PetAloneSkillLayer.h"
#include "app/Pet/PetSkillResetLayer.h"
#include "app/Pet/PetSubSkinLayer.h"
#include "app/Pet/PetfavourLayer.h"
#include "app/Pet/SkillGetLayer.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/PetEvents.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/SkillFace.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/story/StoryNode.h"
#include "app/public/text/TextFit.h"
#include "app/public/text/UTF8String.h"
#include "app/texts/PetTexts.h"
#include "engine/Strings.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Tutorial.h"

using namespace engine;

namespace {

const Offer offer(Ways::petDetail, [](int pet_id) {
    if (!PetData->isOwnPet(pet_id)) return MoveMessage->show(Language->petui.not_pet);
    ScreenLayer::open<PetDetailLayer>(pet_id);
});

constexpr int detailPage = 31, skinsPage = 32, exclusiveSkillsPage = 33;

constexpr double rightNodeWidth = 640, moveTime = 0.5;  // the panel's width, and the time that it slides
constexpr double swipeWay = 100, turnTime = 0.1;
constexpr double restTime = 2, storyGap = 2;
constexpr double wordsSize = 26, portraitScale = 1.18;
constexpr double tallestPortrait = 650;  // with a hat
constexpr double topBelowEdge = 80, tallScreen = 840;
constexpr Vec2 closeFromCorner{88, 48};
constexpr double aboveName = 26, belowName = 46;  // on its pennant

constexpr int skillSlots = 10, maxCol = 5;
constexpr Vec2 firstSkill{-192, 46}, skillStep{96, -88};

constexpr double widestSpecies = 134, widestLine = 460, widestName = 230, widestCareer = 72;

std::vector<int> allOwnPets() {
    std::vector<int> ids;
    for (const ListedPet& pet : PetData->getOwnData(PetDataModule::OWN_HAVE))
        if (pet.own->level > 0) ids.push_back(pet.row->pet_id);
    return ids;
}

// The name written from top to bottom, one character per line.
std::string upright(std::string_view name) {
    std::string lines;
    for (int i = 1; i <= UTF8String::len(name); ++i) {
        const std::string character = UTF8String::sub(name, i, 1);
        lines += (i > 1 ? "\n" : "") + (character == "ー" ? "|" : character);
    }
    return lines;
}

void hideDuring(Node& window, Node& part) {
    part.setVisible(false);
    window.whenLeft([part = Weak<Node>(&part)] {
        if (part) part->setVisible(true);
    });
}

// Shows the name across a ribbon, or down a pennant that is as long as the name needs.
void showName(const LayoutMap& page, const std::string& name) {
    page.text("Text_pet_nameJP_M").setText(name);
    fitWidth(page.text("Text_pet_nameJP_M"), widestName);
    Label& letters = page.text("Text_pet_name_M_0");
    letters.setText(upright(name));
    Node& pennant = page["Image_pet_bg_0"];
    pennant.setSize({pennant.size().width, aboveName + letters.size().height + belowName});
    letters.setPosition(pennant.size().width / 2, pennant.size().height - aboveName);
}

}  // namespace

PetDetailLayer::PetDetailLayer(int pet_id, std::vector<int> petIds, bool isGuide)
    : petIds(petIds.empty() ? allOwnPets() : std::move(petIds)) {
    load("PetUI/petUI_detail");
    uimap["FileNode_skill1"].removeFromParent();
    place();
    addSkinPanel();
    bindControls();
    listen();
    DyPetStory->readData();
    showPet(pet_id);
    switchLayer(DETAIL);
    slide(uimap, false);
    showEffect();
    if (!isGuide) return;
    CTGuideManage->initGuideOnPetDetailLayer(uimap, *this);
    CTGuideManage->petCheckGuide(2);
}

std::optional<Rect> PetDetailLayer::getGuideNeed(int type) {
    if (type == 1 || type == 2) return model->areaOf(type == 1 ? PetPortrait::ears : PetPortrait::face);
    stroke(model->areaOf(PetPortrait::ears) ? PetPortrait::ears : PetPortrait::elsewhere);
    return {};
}

bool PetDetailLayer::openFavourForGuide() {
    if (pet().level >= tutorial::lessonLevel) return false;
    openFavour();
    return true;
}

// ---- the frame ----

void PetDetailLayer::place() {
    const double right = size().width / 2, top = size().height / 2;
    uimap["Widget_touch"].setSize(size());
    uimap["Node_top"].setPosition(-right, top - topBelowEdge);
    uimap["Node_left"].setPosition(-right, -top);
    uimap["Node_bottom"].setPosition(uimap["Node_bottom"].position().x, -top);
    bottomHome = uimap["Node_bottom"].position();
    rightHome = {right, 0};
    fetchHome = uimap["Button_zuoyi"].position();
    uimap["Node_right"].setPosition(rightHome + Vec2{rightNodeWidth, 0});

    Node& leave = uimap["Button_guanbi"];
    const Vec2 corner = Vec2{right, top} - closeFromCorner;
    leave.setPosition(corner + Vec2{rightNodeWidth, 0});
    leave.run(eased(easeOut, moveTo(moveTime, corner)));

    uimap["Image_pet_bg_0"].setVisible(!edition().petNamesOnRibbon);
    uimap["Image_pet_bgJP"].setVisible(edition().petNamesOnRibbon);
    uimap["Node_petd_cn"].setVisible(!edition().petProfileInOneLine);
    uimap["Node_petd_jp"].setVisible(edition().petProfileInOneLine);
    uimap["Image_pet"].setVisible(false);
    uimap["Image_petAttributebg"].setVisible(false);
}

void PetDetailLayer::bindControls() {
    closesOn("Button_guanbi", backKey);
    bindArrows(uimap);
    uimap.widget("Widget_touch").setTouchEnabled(true);
    uimap.widget("Widget_touch").onTouch([this](const TouchEvent& event) { touched(event); });

    Widget& help = uimap.widget("Image_petAttributebg");
    onTap(help, [&help] { help.setVisible(false); });
    onTap(uimap["Button_petAttributeTip"], [&help] { help.setVisible(!help.isVisible()); });
    make<HelpButtonNode>(PET_FAVOUR_HELP, &uimap["Button_petAttributeTip"]);

    onTap(uimap["Button_uniqueskill"], [this] {
        SDKCenter->reportPage(exclusiveSkillsPage);
        showWindow(make<PetAloneSkillLayer>(petId));
    });
    onTap(uimap["Image_word_cskin"], [this] {
        SDKCenter->reportPage(skinsPage);
        switchLayer(SKIN);
    });
    onTap(uimap["Button_add"], [this] { openFavour(); });
}

void PetDetailLayer::openFavour() {
    if (!ConfigData->st_pet_exp.find(pet().level + 1)) return;
    const auto window = make<PetfavourLayer>(petId);
    if (!edition().petsEatOnTheirPage) return showWindow(window);
    hideDuring(*window, uimap["Node_right"]);  // the pet stays in sight
    addChild(window);
}

void PetDetailLayer::showWindow(const Ref<Node>& window) {
    hideDuring(*window, uimap["Node_bottom"]);
    addChild(window);
}

void PetDetailLayer::listen() {
    on(QvEvent::updatePetLevel, [this] { showGrowth(); });
    on(QvEvent::petUpdateExp, [this] {
        showGrowth();
        if (edition().petsEatOnTheirPage) model->cheer();
        joinStory();
    });
    on(QvEvent::updatePetLevelUpSkill, [this](const NewSkills& opened) {
        initSkillUI();
        if (!opened.skills.empty()) announce(opened);
    });
    on(QvEvent::petUpdateSkillReset, [this] {
        showGrowth();
        initSkillUI();
    });
    on(QvEvent::updateAloneSkill, [this] { showGrowth(); });
    on(QvEvent::updatePetSkin, [this] { updateModel(); });

    whenEntered([] {
        QvSound->ChangeMusic(QvSound->music.bgm_pet);
        SDKCenter->reportPage(detailPage);
    });
    whenLeft([] {
        StoryNode->clearStory();
        QvSound->PlayBgmForMain();
    });
}

// ---- the two panels ----

void PetDetailLayer::addSkinPanel() {
    const auto panel = make<PetSubSkinLayer>([this](int skin_id) { updateModel(0, skin_id); });
    skinLayer = panel.get();
    uimap["Node_center"].addChild(panel, uimap["Node_right"].z());
    panel->skinUI["Node_right"].setPosition(rightHome);
    panel->skinUI["Node_tall"].setVisible(size().height >= tallScreen);
    panel->skinUI["Node_heading"].setPosition(uimap["Image_word_introduce"].position());
    panel->skinUI["Image_word_back"].setPosition(uimap["Image_word_cskin"].position());
    onWayOut(panel->skinUI["Image_word_back"], [this] {
        switchLayer(DETAIL);
        skinLayer->updateUI(petId);
        updateModel();
    });
    markWayOut(panel->skinUI["Button_zuoyi"]);  // while the wardrobe is slid aside, Escape fetches it back
    bindArrows(panel->skinUI);
}

void PetDetailLayer::switchLayer(PanelType type) {
    uimap["Node_right"].setVisible(type == DETAIL);
    skinLayer->setVisible(type == SKIN);
    markWayOut(uimap["Button_guanbi"], type == DETAIL);  // from the wardrobe Escape leads back to the pet
}

void PetDetailLayer::bindArrows(const LayoutMap& panel) {
    onTap(panel["Button_youyi"], [this, &panel] { slide(panel, true); });
    onTap(panel["Button_zuoyi"], [this, &panel] { slide(panel, false); });
}

// Slides the panel out, so that the pet has the screen to itself, or back in. While the panel is out, its second arrow
// stays at the edge to fetch it back.
void PetDetailLayer::slide(const LayoutMap& panel, bool out) {
    Node &board = panel["Node_right"], &stand = uimap["Node_bottom"];
    Node &leave = panel["Button_youyi"], &fetch = panel["Button_zuoyi"];
    leave.setVisible(false);
    fetch.setVisible(false);
    const Vec2 way{out ? rightNodeWidth : 0, 0};
    board.run(sequence(eased(easeOut, moveTo(moveTime, rightHome + way)), call([=, this, &leave, &fetch] {
                           fetch.setPosition(fetchHome - way);
                           (out ? fetch : leave).setVisible(true);
                       })));
    stand.run(eased(easeOut, moveTo(moveTime, {out ? 0 : bottomHome.x, bottomHome.y})));
}

// ---- the pet ----

const OwnPet& PetDetailLayer::pet() const { return *PetData->getOwnPetData(petId); }
const PetRow& PetDetailLayer::row() const { return *ConfigData->st_pet.find(petId); }

void PetDetailLayer::showPet(int pet_id, double from) {
    petId = pet_id;
    PetData->newPetData.erase(petId);  // a reward that brings this pet again must not show it as new
    updatePetDesc("");
    initPetUI();
    initSkillUI();
    skinLayer->updateUI(petId);
    updateModel(from);
    joinStory();
}

// Announces new skills. The pet's stories wait until the announcement is closed.
void PetDetailLayer::announce(const NewSkills& opened) {
    const auto announcement = ScreenLayer::open<SkillGetLayer>(opened);
    news = announcement.get();
    announcement->whenLeft([page = Weak<PetDetailLayer>(this)] {
        if (!page) return;
        page->news = {};
        page->joinStory();
    });
}

// Lets the pet tell the stories that its favour has brought, one after another.
void PetDetailLayer::joinStory(double wait) {
    stop(nextStory);
    nextStory = run(sequence(delay(wait), call([this] { tellStory(); })));
}

void PetDetailLayer::tellStory() {
    const auto& untold = DyPetStory->petStorys[petId];
    if (untold.empty() || news) return;
    const auto told = [this, pet_id = petId] {
        DyPetStory->removeFirst(pet_id);
        DyPetStory->saveDataCache(pet_id);
        joinStory(storyGap);
    };
    StoryNode->clearStory();
    if (!StoryNode->showStory(untold.front()->story_id, told, StoryNodeModule::onScene)) told();
}

void PetDetailLayer::initPetUI() {
    const PetRow& pet = row();
    const int level = this->pet().level;
    uimap.image("Image_qualitybg1")
        .load(pet.sex == 1 ? "UI/gonggong/background_boy.png" : "UI/gonggong/background_girl.png");
    uimap.image("Image_pet_quality").load(IconPath->getPetTypeImage(pet.quality));
    showName(uimap, pet.pet_name);

    uimap.text("Text_pet_varietyjp_M").setText(formatText("%s / %s / %s", pet.pet_species, pet.height, pet.weight));
    fitWidth(uimap.text("Text_pet_varietyjp_M"), widestLine);
    uimap.text("Text_pet_variety_M").setText(pet.pet_species);
    fitWidth(uimap.text("Text_pet_variety_M"), widestSpecies);
    uimap.text("Text_pet_height_M").setText(pet.height);
    uimap.text("Text_pet_weight_M").setText(pet.weight);
    uimap.text("Text_desc").setText(pet.hobby);
    fitWidth(uimap.text("Text_desc"), widestLine);

    const int guide = PetData->getGuide(petId, level);
    uimap.text("Text_pet_guidenum_M").setText(std::to_string(guide));
    uimap.text("Text_pet_attrinum_M").setText(std::to_string(PetData->getAbility(petId, level)));
    uimap.text("Text_pet_professionnum_M").setText(Language->petui.career[pet.career]);
    fitWidth(uimap.text("Text_pet_professionnum_M"), widestCareer);
    uimap.text("Text_pet_charmnum_M").setText(std::to_string(PetData->getCharm(guide)));
    showFavourBar(uimap, "AtlasLabel_level", {level, this->pet().exp});
    showBreak();
}

// Shows how the pet has grown. If it was angry because the player had poked it, it calms down.
void PetDetailLayer::showGrowth() {
    initPetUI();
    model->calm();
}

void PetDetailLayer::showBreak() {
    const int advance = PetData->getPetBreak(petId);
    const bool full = advance >= Max_Break_level;
    for (const auto& [name, shown] : {std::pair{"Text_pet_break_M", !full}, {"Text_pet_breakfull_M", full}}) {
        uimap[name].setVisible(shown);
        uimap.text(name).setText(formatText("+%d/%d", advance, Max_Break_level));
    }
}

// ---- skills ----

void PetDetailLayer::initSkillUI() {
    const std::vector<PetSkill> skills = PetData->getSkillData(petId);
    for (int i = 0; i < skillSlots; ++i) {
        if (i == static_cast<int>(skillCells.size())) {
            skillCells.push_back(QVutil->createCellNode("PetUI/Node_pet_skill"));
            skillCells[i].root->setPosition(firstSkill.x + i % maxCol * skillStep.x,
                                            firstSkill.y + i / maxCol * skillStep.y);
            uimap["Node_skills"].addChild(skillCells[i].root);
        }
        updateSkillData(skillCells[i], i + 1, i < static_cast<int>(skills.size()) ? &skills[i] : nullptr);
        skillCells[i]["Image_nextbg"].setVisible(i == std::ssize(skills));
    }
}

void PetDetailLayer::updateSkillData(const LayoutMap& cell, int slot, const PetSkill* skill) {
    const SkillRow* known = skill ? ConfigData->st_skill.find(skill->skill_id) : nullptr;
    showSkillSlot(cell, slot, known);
    const std::string description =
        known ? PetData->skillDesc(*known, petId, skill->gird_id) : Language->petui.not_find_skill;
    const auto describe = [this, description](int) {
        if (!std::exchange(described, true)) MoveMessage->show(description);
    };
    const auto choose = [this, learned = known != nullptr, gird_id = skill ? skill->gird_id : 0] {
        if (!learned) return MoveMessage->show(Language->petui.not_open_skill);
        showWindow(make<PetSkillResetLayer>(petId, gird_id));
    };
    QVutil->onTouchLongPressAdd(cell.widget(known ? "Image_skill" : "Image_skill_lock"),
                                {.longPressCallback = describe,
                                 .callback = choose,
                                 .eventback = [this](const TouchEvent&, bool) { described = false; },
                                 .moveEnds = true});
}

// ---- the portrait ----

void PetDetailLayer::updateModel(double from, int skin_id) {
    const Node& stand = uimap["Image_pet"];
    if (model) model->removeFromParent();
    turning = false;
    model = make<PetPortrait>(petId, skin_id ? skin_id : PetData->getPetSkin(petId));
    model->setScale(std::min(portraitScale, size().height / tallestPortrait));
    model->setPosition(stand.position() + Vec2{from, 0});
    if (from != 0) model->run(moveTo(turnTime, stand.position()));
    uimap["Node_bottom"].addChild(model, stand.z());
    uimap["Image_pet_desckuang"].setZ(stand.z() + 1);
}

void PetDetailLayer::touched(const TouchEvent& event) {
    const Vec2 point = event.touch.position;
    if (event.name == TouchEvent::began) stroking = !resting && !turning && model->hits(point);
    if (event.name != TouchEvent::ended) return;
    if (std::exchange(stroking, false)) stroke(model->positionAt(point));
    swiped(point.x - event.touch.start.x);
}

void PetDetailLayer::stroke(PetPortrait::Position position) {
    const PetFaceRow* face = PetData->getPetFaceData(petId, position, pet().level);
    if (!face) return;
    updatePetDesc(face->word);
    model->express(face->express);
    if (edition().petsTalk)
        QvSound->PlayJapanPetSound(petId, PetVoice::touch, face->music);
    else if (const std::string voice = QvSound->getPetMusic(face->music); !voice.empty())
        audio.playEffect(voice);

    resting = true;
    stop(rest);
    rest = run(sequence(delay(restTime), call([this] { resting = false; })));
}

void PetDetailLayer::updatePetDesc(std::string_view words) {
    uimap["Image_pet_desckuang"].setVisible(!words.empty());
    Label& text = uimap.text("Text_pet_desc_M");
    text.setFontSize(wordsSize);
    text.setText(std::string(words));
    fitText(text);
}

void PetDetailLayer::swiped(double way) {
    const auto here = std::ranges::find(petIds, petId);
    if (turning || std::abs(way) <= swipeWay || here == petIds.end()) return;
    if (way > 0 ? here == petIds.begin() : here + 1 == petIds.end()) return MoveMessage->show(Language->petui.not_last);

    turning = true;
    const double aside = way > 0 ? size().width / 4 - 10 : -size().width / 2;
    model->run(sequence(moveBy(turnTime, {aside, 0}), call([this, aside, pet_id = *(way > 0 ? here - 1 : here + 1)] {
                            resting = false;
                            showPet(pet_id, aside);
                        })));
}
