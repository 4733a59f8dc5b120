#include "app/Pet/PetSceneLayer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/Pet/PetCard.h"
#include "app/Pet/PetDetailLayer.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/events/PetEvents.h"
#include "app/net/NetEngine.h"
#include "app/public/CTGuideManage.h"
#include "app/public/QvSound.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/dialogs/Questions.h"
#include "app/public/money/TopCurrencyNode.h"
#include "app/texts/PetTexts.h"
#include "engine/files/Settings.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Text.h"
#include "pet.pb.h"
#include "rules/formulas/Tutorial.h"

using namespace engine;

namespace {

const Offer offer(Ways::petCollection, opens<PetSceneLayer>);

constexpr int collectionPage = 30;
constexpr std::int64_t blockerZ = 9999;

constexpr double topSlide = 112, bottomSlide = 640, slideTime = 0.5;
constexpr double topBar = 80;
constexpr double unfoldTime = 0.12;

LayoutMap in(const LayoutMap& map, std::string_view parent) { return QVutil->createMap(map[parent]); }

}  // namespace

PetSceneLayer::PetSceneLayer() {
    QVutil->clearCache();
    load("PetUI/petUI");
    TopCurrencyNode->initCurrencyNode(&uimap["FileNode_currency"]);
    CTGuideManage->initGuideOnPetSceneLayer(uimap, *this);
    place();
    bindPanels();
    readPets();
    slideIn();

    closesOn("Button_guanbi", backKey, atOnce);
    on(QvEvent::updatePetLevel, [this] { showCards(); });
    on(QvEvent::updatePetSkin, [this] { showCards(); });
    on(QvEvent::petExchanged, [this] { readPets(); });
    on(QvEvent::GCEchange, [this] { updateBootom(); });
    on(QvEvent::ClosePetLayer, [this] {
        if (RoleData->player_info.guide >= tutorial::petLesson) removeFromParent();
    });
    whenEntered([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdHeldOff);
        SDKCenter->reportPage(collectionPage);
    });
    whenLeft([] {
        QvSound->clearMapScaleSound(QvSoundModule::crowdAllowed);
        QVutil->clearCache();
    });

    if (!edition().hasLessons || RoleData->player_info.guide < tutorial::petLesson ||
        settings.getInteger("petGuide") >= tutorial::finished)
        return;
    const auto blocker = QVutil->createUILayerClearColorBackGround();
    addChild(blocker, blockerZ);
    run(sequence(delay(1), call([blocker = Weak<Node>(blocker.get())] {
                     if (blocker) blocker->removeFromParent();
                     CTGuideManage->petCheckGuide(1);
                 })));
}

// ---- the frame ----

// Higher screens show more of the cards.
void PetSceneLayer::place() {
    ScrollView& grid = uimap.scroll("ScrollView_pet");
    grid.removeAllChildren();
    grid.setSize({grid.size().width, size().height - topBar - grid.position().y});
    uimap["Image_di1"].setPosition(0, grid.position().y + grid.size().height - uimap["Image_di1"].size().height / 2);
    uimap["Image_di2"].setPosition(0, grid.position().y + uimap["Image_di2"].size().height / 2);
}

void PetSceneLayer::slideIn() {
    for (const auto& [name, way] : {std::pair{"Node_top_l", topSlide}, {"Node_bottom", -bottomSlide}}) {
        Node& part = uimap[name];
        const Vec2 home = part.position();
        part.setPosition(home + Vec2{0, way});
        part.run(eased(easeOut, moveTo(slideTime, home)));
    }
}

void PetSceneLayer::bindPanels() {
    const auto fold = [this](const char* button, const char* panel, bool open) {
        const LayoutMap arrows = in(uimap, button);
        arrows["Image_up"].setVisible(open);
        arrows["Image_down"].setVisible(!open);
        Node& list = uimap[panel];
        list.stopAllActions();
        list.setVisible(open);
        list.setScale(1, 0);
        if (open) list.run(eased(easeOut, scaleTo(unfoldTime, 1, 1)));
    };
    const std::pair<const char*, const char*> lists[] = {{"Button_paixu1", "Image_paixu1bg"},
                                                         {"Button_paixu2", "Image_paixu2bg"}};
    for (const auto& [button, panel] : lists) {
        fold(button, panel, false);
        onTap(uimap[button], [=, this] { fold(button, panel, !uimap[panel].isVisible()); });
    }

    using P = PetDataModule;
    for (const auto& [button, which] :
         {std::pair{"Button_all", P::OWN_ALL}, {"Button_have", P::OWN_HAVE}, {"Button_haveno", P::OWN_HAVE_NOT}})
        onTap(uimap[button], [=, this, which = which] {
            fold("Button_paixu1", "Image_paixu1bg", false);
            ownEvent(which);
        });
    for (const auto& [button, order] : petOrderButtons)
        onTap(uimap[button], [=, this, order = order] {
            fold("Button_paixu2", "Image_paixu2bg", false);
            sortEvent(order);
        });
}

// ---- which pets, in which order ----

void PetSceneLayer::ownEvent(PetDataModule::Own_Type which) {
    if (std::exchange(ownSelect, which) != which) readPets();
}

void PetSceneLayer::sortEvent(PetDataModule::Sort_Type order) {
    if (std::exchange(sortSelect, order) != order) readPets();
}

void PetSceneLayer::readPets() {
    in(uimap, "Button_paixu1").text("Text_word").setText(Language->petui.ownFonts[ownSelect]);
    in(uimap, "Button_paixu2").text("Text_word").setText(Language->petui.sortFonts[sortSelect]);
    petData = PetData->getOwnData(ownSelect);
    PetData->getSortData(sortSelect, petData);
    showCards().jumpToStart();
    updateBootom();
}

void PetSceneLayer::ResetSortPetUI() {
    PetData->getSortData(sortSelect, petData);
    showCards();
}

void PetSceneLayer::updateBootom() {
    uimap.text("Text_num1").setText(std::to_string(RoleData->player_info.zelk_coin));
    uimap.text("Text_num2").setText(std::to_string(static_cast<int>(PetData->getPetrOwnRate() * 100)) + "%");
}

std::vector<int> PetSceneLayer::ownPetIds() const {
    std::vector<int> ids;
    for (const ListedPet& pet : petData)
        if (pet.own) ids.push_back(pet.row->pet_id);
    return ids;
}

LayoutMap PetSceneLayer::getGuideNeed() const {
    const auto found =
        std::ranges::find(petData, tutorial::lessonPet, [](const ListedPet& pet) { return pet.row->pet_id; });
    if (found == petData.end() || !found->own || found->own->level >= tutorial::lessonLevel) return {};
    return CellList::of(uimap["ScrollView_pet"]).cellAt(static_cast<int>(found - petData.begin()));
}

// ---- cards ----

CellList& PetSceneLayer::showCards() {
    const auto fill = [this](const LayoutMap& card, const ListedPet& pet) { makePetCell(card, pet); };
    Node& view = uimap["ScrollView_pet"];
    return fillGrid(view, "PetUI/Node_pet", petData, fill, fitPetCards(view, size().width));
}

void PetSceneLayer::makePetCell(const LayoutMap& card, const ListedPet& pet) {
    const PetRow& row = *pet.row;
    showPetCard(card, pet);
    card.text("Text_petname_M").setText(row.pet_name);
    const auto state = pet.own ? scale9sprite_state::NORMAL : scale9sprite_state::GRAY;
    for (const char* picture : {"Image_bg", "Image_pet", "Image_quality"})
        QVutil->setImageState(card.widget(picture), state);

    for (const char* owned : {"Image_heart", "AtlasLabel_level"}) card[owned].setVisible(pet.own);
    for (const char* missing : {"Image_zhezhao", "Image_kuang2"}) card[missing].setVisible(!pet.own);

    card.widget("Image_kuang1").setSwallow(false);
    card.widget("Image_kuang1").setTouchEnabled(pet.own);
    if (pet.own) return showOwned(card, pet);
    card.text("Text_num").setText(std::to_string(row.cost));
    onTap(card["Button_exchange"], [this, &row] { exchange(row); });
}

void PetSceneLayer::showOwned(const LayoutMap& card, const ListedPet& pet) {
    card.get<DigitLabel>("AtlasLabel_level").setText(std::to_string(pet.own->level));
    onTap(card["Image_kuang1"], [this, pet_id = pet.row->pet_id] { openDetail(pet_id, false); });
}

void PetSceneLayer::openDetailForGuide() { openDetail(tutorial::lessonPet, true); }

void PetSceneLayer::openDetail(int pet_id, bool isGuide) {
    const auto detail = make<PetDetailLayer>(pet_id, ownPetIds(), isGuide);
    detail->whenLeft([this] { ResetSortPetUI(); });
    addChild(detail);
}

void PetSceneLayer::exchange(const PetRow& pet) {
    if (!pet.open) return MoveMessage->show(Language->petui.not_open_pet_exchange);
    if (RoleData->player_info.zelk_coin < pet.cost) return MoveMessage->show(Language->petui.not_enough_pet_badge);
    ask(Language->petui.is_consume_exchange(pet.cost, pet.pet_name), [pet_id = pet.pet_id] {
        wire::CPetExchange request;
        request.set_pet_id(pet_id);
        NetEngine->sendMessage(request);
    });
}
