#include "app/KearaUI/CTSummonRateLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

const Offer offer(Ways::summonRates, opens<CTSummonRateLayer>);

constexpr Size rowSize{240, 22};
constexpr int highestQuality = 5;

struct Entry {
    std::string name, rate;
    int heading = 0;  // the quality that begins here
};

// A pet that comes in a skin goes by the skin's name.
std::string nameOf(int id) {
    const int pet_id = pets::petOfSkin(id);
    if (const PetSkinRow* skin = ConfigData->st_pet_skin.find(pet_id, id); skin && id != pet_id) return skin->skin_name;
    const PetRow* pet = ConfigData->st_pet.find(pet_id);
    return pet ? pet->pet_name : "?";
}

std::vector<Entry> entriesOf(int pool_id) {
    std::vector<Entry> entries;
    for (int quality = 1; quality <= highestQuality; ++quality) {
        const auto rows = ConfigData->st_summon_rate.find(pool_id, quality);
        if (rows.empty()) continue;
        entries.push_back(
            {std::string(pets::qualityName(quality)), std::to_string(rows.front().quality_rate), quality});
        for (const SummonRateRow& row : rows) entries.push_back({nameOf(row.pet_id), row.rate});
    }
    return entries;
}

void makeCell(const LayoutMap& row, const Entry& entry) {
    row.text("Text_Npet").setText(formatText("%s: %s%%", entry.name, entry.rate));
    row.image("Image_heading").load(entry.heading ? formatText("UI/recruitmentUI/rate_%d.png", entry.heading) : "");
}

}  // namespace

CTSummonRateLayer::CTSummonRateLayer(int pool_id) {
    loadCentered("KearaUI/Node_summonRate_KE");
    closesOn("Button_guanbi", atOnce);
    fillList(uimap["ScrollView_1"], "KearaUI/Node_summonRateWord_KE", entriesOf(pool_id), makeCell, {.cell = rowSize});
}
