#include "app/PetManage/PetChooseLayer.h"

#include <algorithm>

#include "app/IconPath.h"
#include "app/Pet/PetCard.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/public/CTGuideManage.h"
#include "app/public/Requests.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/Questions.h"
#include "app/texts/PetTexts.h"
#include "app/texts/StaffTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

using Pets = PetDataModule;

constexpr int taughtPets[] = {6001, 6005, 6007};

// Returns the message that a job needs its last pet; null if several pets do it.
const std::string* whyNeeded(int job) {
    const auto& text = Language->petManage;
    if (PetManagerData->getJobTeam(job).size() > 1) return nullptr;
    return job == MANAGER ? &text.need_one_manage : job == CHEF ? &text.need_one_cook : &text.need_one_fuwu;
}

}  // namespace

PetChooseLayer::PetChooseLayer(const StaffSlot& slot) : place(slot) {
    load("PetUI/petUI_exchange");
    closesOn("Button_guanbi", backKey, atOnce);
    CTGuideManage->initGuideOnPetChoose(uimap, *this);
    uimap.image("Image_job").load(IconPath->getJobIcon(place.job));
    uimap.text("Text_job").setText(Language->petui.career[place.job]);
    onTap(uimap["Button_paixu2"], [this] { showOrders(!uimap["Image_paixu2bg"].isVisible()); });
    for (const auto& [button, order] : petOrderButtons)
        onTap(uimap[button], [this, order = order] { SortPetData(order); });
    SortPetData(Pets::SORT_FAVOUR);
}

Node* PetChooseLayer::CheckGuide(int index) const {
    if (index < 1 || index > std::ssize(taughtPets)) return nullptr;
    const auto found =
        std::ranges::find(AllPetData, taughtPets[index - 1], [](const ListedPet& pet) { return pet.row->pet_id; });
    const int position = found == AllPetData.end() ? index - 1 : static_cast<int>(found - AllPetData.begin());
    CellList& cards = CellList::of(uimap["ScrollView_pet"]);
    cards.bringIntoSight(position);
    return cards.cellAt(position).root.get();
}

// ---- the cards ----

void PetChooseLayer::showOrders(bool open) const {
    uimap["Image_paixu2bg"].setVisible(open);
    uimap["Image_up"].setVisible(!open);
    uimap["Image_down"].setVisible(open);
}

void PetChooseLayer::SortPetData(Pets::Sort_Type order) {
    showOrders(false);
    if (std::exchange(SortIndex, order) == order) return;
    QVutil->createMap(uimap["Button_paixu2"]).text("Text_word").setText(Language->petui.sortFonts[order]);
    AllPetData = PetData->getOwnData(Pets::OWN_HAVE);
    PetData->getSortData(order, AllPetData);
    std::ranges::stable_partition(AllPetData, [this](const ListedPet& pet) { return holdsPlace(*pet.own); });
    const ListShape shape = fitPetCards(uimap["ScrollView_pet"], size().width);
    uimap.scroll("ScrollView_pet").setBounce(std::ssize(AllPetData) > shape.across);
    fillGrid(
        uimap["ScrollView_pet"], "PetUI/Node_pet_leave", AllPetData,
        [this](const LayoutMap& card, const ListedPet& pet) { makePetCell(card, pet); }, shape)
        .jumpToStart();
}

void PetChooseLayer::makePetCell(const LayoutMap& card, const ListedPet& pet) {
    showPetCard(card, pet);
    card.text("Text_petname").setText(pet.row->pet_name);
    card.text("Text_level").setText(std::to_string(pet.own->level));

    const StaffSlot* working = PetManagerData->findSlot(pet.own->pet_id, pet.own->own_id);
    for (const char* mark : {"Image_zhezhao", "Image_quan", "Image_zhiye"}) card[mark].setVisible(working);
    if (working) card.image("Image_zhiye").load(IconPath->getJobIcon(working->job));
    const bool holds = holdsPlace(*pet.own);
    onTap(card["Image_kuang1"], [this, pet] { appoint(pet); });
    onTap(card["Button_exchange"], [this] { dismissPet(); });
    card.widget("Image_kuang1").setTouchEnabled(!holds);
    card["Button_exchange"].setVisible(holds);
}

bool PetChooseLayer::holdsPlace(const OwnPet& pet) const {
    return place.pet_data && place.pet_data->pet_id == pet.pet_id && place.pet_data->own_id == pet.own_id;
}

// ---- requests ----

void PetChooseLayer::appoint(const ListedPet& pet) {
    const int pet_id = pet.own->pet_id, own_id = pet.own->own_id;
    if (const StaffSlot* working = PetManagerData->findSlot(pet_id, own_id); working && !place.pet_data)
        if (const std::string* why = whyNeeded(working->job)) return Alert->show(*why);
    ask(*this, Language->petManage.appointment(pet.row->pet_name, Language->petui.career[place.job]),
        [=, this] { setPet(pet_id, own_id); });
}

void PetChooseLayer::dismissPet() {
    if (place.job == MANAGER) return Alert->show(Language->petManage.manage_not_leave);
    if (const std::string* why = whyNeeded(place.job)) return Alert->show(*why);
    setPet(0, 0);
}

void PetChooseLayer::setPet(int pet_id, int own_id) {
    requests::setPet(pet_id, own_id, place.gird_id);
    removeFromParent();
}
