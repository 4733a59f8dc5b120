#include "app/Pet/PetCard.h"

#include <algorithm>
#include <string>

#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/texts/PetTexts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace {

constexpr engine::Size cardRoom{202, 485};
constexpr int across = 6;
constexpr double sideMargin = 20;

}  // namespace

ListShape fitPetCards(engine::Node& view, double screenWidth) {
    const double scale = std::min(1.0, (screenWidth - 2 * sideMargin) / (across * cardRoom.width));
    view.setSize({across * cardRoom.width * scale, view.size().height});
    return {.cell = {cardRoom.width * scale, cardRoom.height * scale}, .margin = 18, .across = across, .scale = scale};
}

void showPetCard(const LayoutMap& card, const ListedPet& pet) {
    const PetRow& kind = *pet.row;
    const int pet_id = kind.pet_id, advance = PetData->getPetBreak(pet_id);
    card.image("Image_bg").load(IconPath->getPetQualityBigImage(kind.quality));
    card.image("Image_pet").load(IconPath->petLiHui(PetData->getPetSkin(pet_id)));
    card.image("Image_quality").load(IconPath->getPetTypeImage(kind.quality));
    card["Image_breakbg"].setVisible(advance > 0);
    card.text("Text_break_num_M").setText("+" + std::to_string(advance));

    const int level = pet.own ? pet.own->level : 1;
    const std::pair<const char*, std::string> values[] = {
        {"Text_lingdaoli_num_M", std::to_string(PetData->getGuide(pet_id, level))},
        {"Text_nengli_num_M", std::to_string(PetData->getAbility(pet_id, level))},
        {"Text_xinzi_num_M", std::to_string(PetData->getSalary(pet_id, level))},
        {"Text_professialadvice_num_M", Language->petui.career[kind.career]},
    };
    const LayoutMap plate = QVutil->createMap(card["Image_kuang1"]);
    for (const auto& [name, value] : values) {
        plate.text(name).setText(value);
        plate[name].setVisible(pet.own);
    }
}
