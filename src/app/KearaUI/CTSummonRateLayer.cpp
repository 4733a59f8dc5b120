#include "app/KearaUI/CTSummonRateLayer.h"

#include <algorithm>
#include <utility>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/Ways.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

const Offer offer(Ways::summonRates, opens<CTSummonRateLayer>);

constexpr Size rowSize{1040, 144};
constexpr std::size_t petsInLine = 5;
constexpr double firstCard = -306, roomForCards = 806, cardGap = 10, widestCard = 269, cardRim = 12;
constexpr double widestQuality = 148;
constexpr int rareQuality = 4, highestQuality = 5;

struct Line {
    int quality = 0;
    bool isFirst = false;  // of its quality
    struct Chance {
        const SummonRateRow* pet;
        std::string rate;
    };
    std::vector<Chance> pets{};
};

// A pet that comes in a skin goes by the skin's name.
std::string nameOf(int id) {
    const int pet_id = pets::petOfSkin(id);
    if (const PetSkinRow* skin = ConfigData->st_pet_skin.find(pet_id, id); skin && id != pet_id) return skin->skin_name;
    const PetRow* pet = ConfigData->st_pet.find(pet_id);
    return pet ? pet->pet_name : "?";
}

std::vector<Line> linesOf(int pool_id) {
    std::vector<Line> lines;
    const auto favoured = DyActivity->favouredPets();
    for (int quality = 1; quality <= highestQuality; ++quality) {
        std::vector<const SummonRateRow*> rows;
        for (const SummonRateRow& row : ConfigData->st_summon_rate.find(pool_id, quality)) rows.push_back(&row);
        for (std::size_t count = 0; const SummonRateRow* row : rows) {
            if (count % petsInLine == 0) lines.push_back({quality, count == 0});
            lines.back().pets.push_back({row, numberText(recruitment::rateOf(*row, rows, favoured))});
            ++count;
        }
    }
    return lines;
}

void showChance(Node& place, const std::string& name, const std::string& rate, double widest) {
    Label& text = QVutil->createMap(place).text("Text_Npet");
    text.setText(formatText("%s: %s%%", name, rate));
    fitWidth(text, widest);
}

void makeCell(const LayoutMap& row, const Line& line) {
    row.image("Image_heading").load(formatText("UI/recruitmentUI/rate_%d.png", line.quality));
    row.image("Image_quality").load(formatText("UI/recruitmentUI/rate_jewel_%d.png", line.quality));
    row["Image_gilding"].setVisible(line.quality >= rareQuality);
    row["Node_quality"].setVisible(line.isFirst);
    showChance(row["Node_quality"], std::string(pets::qualityName(line.quality)),
               std::to_string(line.pets.front().pet->quality_rate), widestQuality);

    // Fewer pets have wider cards, so that the line is full.
    const double width = std::min(roomForCards / static_cast<double>(line.pets.size()), widestCard) - cardGap;
    double x = firstCard + (width + cardGap) / 2;
    fillSlots(row, "FileNode_", line.pets, [&](const LayoutMap& place, const Line::Chance& chance) {
        place.root->setPosition(std::exchange(x, x + width + cardGap), place.root->position().y);
        place["Image_card"].setSize({width, place["Image_card"].size().height});
        place.image("Image_head").load(IconPath->PetHeadIcon(chance.pet->pet_id));
        showChance(*place.root, nameOf(chance.pet->pet_id), chance.rate, width - cardRim);
    });
}

}  // namespace

CTSummonRateLayer::CTSummonRateLayer(int pool_id) {
    loadCentered("KearaUI/Node_summonRate_KE");
    closesOn("Button_guanbi", atOnce);
    fillList(uimap["ScrollView_1"], "KearaUI/Node_summonRateWord_KE", linesOf(pool_id), makeCell, {.cell = rowSize});
}
