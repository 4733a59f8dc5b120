#include "app/Pet/PetTenSummonLayer.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetData.h"
#include "app/Define.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

using Result = DefineModule::SummonResult;

constexpr int rareQuality = 4;

// Returns the cards to show. A skin is shown on the cards of its pet, or on a card of its own if the pet didn't come
// too.
std::vector<Result> cardsOf(const std::vector<Result>& results) {
    std::vector<Result> cards;
    for (const Result& result : results) {
        const auto isItsPet = [&](const Result& other) { return other.pet_id == result.pet_id && !other.skin_id; };
        if (!result.skin_id || std::ranges::none_of(results, isItsPet)) cards.push_back(result);
    }
    for (Result& card : cards) {
        if (card.skin_id) continue;
        for (const Result& result : results)
            if (result.skin_id && result.pet_id == card.pet_id) card.skin_id = result.skin_id;
    }
    return cards;
}

void addCard(Node& place, const Result& result) {
    const LayoutMap card = QVutil->createCellNode("RecruitmentUI/Node_recruimentPet");
    const PetRow& pet = ConfigData->st_pet.at(result.pet_id);
    const PetSkinRow* skin = ConfigData->st_pet_skin.find(result.pet_id, result.skin_id);
    card.text("Text_petname_M").setText(pet.pet_name);
    card.image("Image_pet").load(IconPath->getHalfLihuiImage(skin ? skin->skin_id : pet.pet_id));
    card.image("Image_bg")
        .load(skin ? IconPath->getHalfPiFuPinZhiImage(skin->quality) : IconPath->getHalfPinZhiImage(pet.quality));
    card.image("Image_quality").load(IconPath->getPetTypeImage(pet.quality));
    for (const char* mark : {"ArmatureNode_new", "Image_new"}) card[mark].setVisible(!result.have_key);
    const bool rare = pet.quality >= rareQuality;
    for (const char* splendour : {"Image_rays", "Image_gilding"}) card[splendour].setVisible(rare);
    place.setZ(rare ? -1 : 0);  // its rays pass behind the other cards
    place.addChild(card.root);
}

// Centres a row that isn't full. A single row stands between the top and the button.
void gather(const LayoutMap& map, int cards) {
    constexpr int upperRow = 6;
    constexpr double singleRow = 40, onlyCard = 2;  // y of the cards in a single row; scale of a single card
    const auto place = [&map](int card) -> Node& { return map[formatText("Node_%d", card)]; };
    for (const auto& [first, last] : {std::pair{1, std::min(cards, upperRow)}, {upperRow + 1, cards}}) {
        if (last < first) continue;
        const double middle = (place(first).position().x + place(last).position().x) / 2;
        for (int card = first; card <= last; ++card) {
            const Vec2 at = place(card).position();
            place(card).setPosition(at.x - middle, cards > upperRow ? at.y : singleRow);
        }
    }
    if (cards == 1) place(1).setScale(onlyCard);
}

}  // namespace

PetTenSummonLayer::PetTenSummonLayer() {
    load("RecruitmentUI/Node_recruimentShow");
    closesOn("Button_OK", atOnce);
    int cards = 0;
    for (const Result& result : cardsOf(Define->TenSummonData)) {
        Node* anchor = uimap.find(formatText("Node_%d", cards + 1));
        if (!anchor) break;
        addCard(*anchor, result);
        ++cards;
    }
    gather(uimap, cards);
    if (cards == 0) removeSelf();
    whenLeft([] { PetData->clearAllBrak(); });
}
