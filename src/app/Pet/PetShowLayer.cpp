#include "app/Pet/PetShowLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Pet/PetTenSummonLayer.h"
#include "app/public/PlayAway.h"
#include "app/public/QvSound.h"
#include "app/public/WayOut.h"
#include "app/public/items/RewardTip.h"
#include "app/public/text/TextFit.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

const Offer reveal(Ways::reveals, [](RewardTipModule& tips) {
    tips.reveals[RW_HERO] = [](const Reward& reward) -> Ref<Node> {
        if (!PetData->newPetData.erase(reward.item_id)) return nullptr;
        return make<PetShowLayer>(reward.item_id);
    };
    tips.reveals[RW_ICON_RIM] = [](const Reward& reward) -> Ref<Node> {
        const int pet_id = pets::petOfSkin(reward.item_id);
        if (!PetData->newPetSkinData.erase(reward.item_id) || !ConfigData->st_pet.find(pet_id)) return nullptr;
        return make<PetShowLayer>(pet_id, false, reward.item_id);
    };
});

constexpr int SR = 3, UR = 4, MR = 5;
constexpr double firstStage = 0.5, stageOver = 2.5, twoStagesOver = 4.8;
constexpr double flashPeak = 0.3, lockTime = 1;  // seconds from the start of a flash: to its peak; until taps count
constexpr double stepOutTime = 0.35;
constexpr int introduction = 5;                               // a condition of st_pet_dialogue
constexpr Vec2 skipAtRight{-150, -50}, skipAtLeft{150, -70};  // from an upper corner

bool drawTwoStages(int quality) {
    if (quality < SR) return false;
    return quality == SR ? randomBetween(1, 10) >= 9 : randomBetween(1, 2) == 2;
}

void play(const IconPathModule::Effect& effect, Node& place, Armature::Run run) {
    if (!effect) return;
    place.addChild(effect.armature);
    effect.armature->play(effect.movement, run);
}

void playOnce(const IconPathModule::Effect& effect, Node& place) {
    if (effect) place.addChild(effect.armature);
    playAway(effect.armature, effect.movement);
}

void popUp(Node& node) {
    const double scale = node.scale().x;
    node.setVisible(true);
    node.setScale(scale * 0.6);
    node.run(eased(backOut, scaleTo(stepOutTime, scale)));
}

}  // namespace

PetShowLayer::PetShowLayer(int pet_id, bool owned, int skin_id)
    : shown{pet_id, owned, skin_id},
      quality(ConfigData->st_pet.at(pet_id).quality),
      skin(ConfigData->st_pet_skin.find(pet_id, skin_id)) {
    load("RecruitmentUI/Pet_get");
    const bool atRight = edition().skipsAtRight;
    uimap["Button_skip"].setPosition(Vec2{atRight ? size().width : 0, size().height} +
                                     (atRight ? skipAtRight : skipAtLeft));
    showPet();
    playTimeline();
    whenLeft([] {
        QvSound->clearLastPet();
        QvSound->stopJapanSound();
    });
}

// ---- one after another ----

void PetShowLayer::showDraw(std::vector<Result> results) {
    const bool skippable = results.size() > 1 || edition().skipsEveryReveal;
    showNext(std::move(results), skippable);
}

void PetShowLayer::showNext(std::vector<Result> results, bool skippable) {
    if (results.empty()) return;
    const Result first = results.front();
    results.erase(results.begin());
    const auto screen = make<PetShowLayer>(first.pet_id, first.have_key, first.skin_id);
    screen->followedBy(std::move(results), skippable);
    Loop::current()->scene()->addChild(screen, PetTenSummonLayer::z);
}

// Shows the other results after this one. Each comes only when the player leaves the one before it. If the scene ends
// first, the rest isn't shown.
void PetShowLayer::followedBy(std::vector<Result> rest, bool skippable) {
    uimap["Button_skip"].setVisible(skippable);
    onWayOut(uimap["Button_skip"], [this] {
        removeFromParent();
        open<PetTenSummonLayer>();
    });
    goOn = [rest = std::move(rest), skippable] {
        if (rest.empty()) open<PetTenSummonLayer>();
        showNext(rest, skippable);
    };
}

void PetShowLayer::leave() {
    removeFromParent();
    if (goOn) goOn();
}

// ---- the show ----

void PetShowLayer::showPet() {
    const int look = shown.skin_id ? shown.skin_id : shown.pet_id;
    uimap.image("Image_quality").load(IconPath->getPetTypeImage(quality, true));
    uimap.image("Image_namebg").load(formatText("UI/recruitmentUI/name_%d.png", std::clamp(quality, 1, MR)));
    uimap.text("Text_name_M").setText(ConfigData->st_pet.at(shown.pet_id).pet_name);
    if (const auto lines = ConfigData->st_pet_dialogue.find(look, introduction, 0); !lines.empty())
        uimap.text("Text_shuoming").setText(lines.front().comment);
    fitText(uimap.text("Text_shuoming"));

    const Ref<Skeleton> portrait = IconPath->PetIconBig(look);
    IconPath->changeAction(*portrait);
    uimap["Node_portrait"].addChild(portrait);
}

void PetShowLayer::playTimeline() {
    const bool twoStages = drawTwoStages(quality);
    const int pretended = std::min(quality, UR) - 1;
    // Until the light has gathered, the background doesn't give a rare pet away.
    const int atFirst = quality < SR ? quality : twoStages ? pretended : 1;
    uimap.image("Image_1").load(skin ? IconPath->skinBigQuality(skin->quality) : IconPath->getPetQualityImage(atFirst));
    flash();

    after(firstStage, [=, this] {
        if (skin) return playOnce(IconPath->loadSkinTX(), uimap["Node_stage"]);
        playStage(twoStages ? pretended : quality, 1);
    });
    if (twoStages) {
        after(stageOver, [this] { flash(); });
        after(stageOver + flashPeak, [this] {
            if (skin) return;
            if (quality >= UR) playStage(quality, 1);
            playStage(quality, 2);
        });
    }
    const double showTime = twoStages ? twoStagesOver : stageOver;
    after(showTime, [this] { flash(); });
    after(showTime + flashPeak, [this] { ShowIsNew(); });
    after(showTime + lockTime, [this] { onTap(*this, [this] { leave(); }); });
}

void PetShowLayer::playStage(int quality, int choose) {
    uimap.image("Image_1").load(IconPath->getPetQualityImage(quality));
    playOnce(IconPath->loadPinZhiShowTx(quality, choose), uimap["Node_stage"]);
}

void PetShowLayer::flash() { playAndHide(uimap.get<Armature>("ArmatureNode_summon01"), "TX_summon01"); }

void PetShowLayer::ShowIsNew() {
    if (shown.have_key && !shown.skin_id) {
        showBreakOrPrice();
    } else {
        play(IconPath->loadShowLayerTx(IconPathModule::TX_cornerHalo), uimap["Node_effect"], Armature::Run::Looping);
        play(IconPath->loadShowLayerTx(IconPathModule::TX_blueNew), uimap["Node_effect"], Armature::Run::Once);
    }
    playSound();
    uimap["FileNode_celebration"].setVisible(true);
    popUp(uimap["Node_portrait"]);
    popUp(uimap["Node_message"]);
}

// For a pet that the player had already: shows how far this copy has advanced it or, if it can't advance any more, the
// badges that the player gets instead.
void PetShowLayer::showBreakOrPrice() {
    if (const auto& waiting = PetData->petBreakTag[shown.pet_id]; !waiting.empty()) {
        uimap.text("Text_breakNum_M").setText(formatText("+%d", waiting.front()));
        const int stars = std::clamp<int>(waiting.front(), 1, Max_Break_level);
        uimap.image("Image_breakStars").load(formatText("UI/recruitmentUI/break_%d.png", stars));
        PetData->clearOldBrak(shown.pet_id);
        return popUp(uimap["Node_petBreak"]);
    }
    uimap.get<DigitLabel>("AtlasLabel_1").setText(std::to_string(ConfigData->st_pet.at(shown.pet_id).sell_price));
    uimap.image("Image_cat").load(IconPath->getPropIcon(ConfigData->st_const_data.number("sell_price_propID")));
    popUp(uimap["Node_get"]);
}

void PetShowLayer::playSound() const {
    if (!edition().petsTalk) return QvSound->playPetSound(shown.pet_id);
    if (!shown.skin_id) return QvSound->PlayJapanPetSound(shown.pet_id, PetVoice::pet);
    QvSound->PlayJapanPetSound(shown.pet_id, PetVoice::get_new_skin, std::to_string(shown.skin_id));
}
