#include "app/KearaUI/CTSummonRateLayer.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/QvWidget/CellList.h"
#include "app/Ways.h"
#include "app/public/text/TextFit.h"
#include "engine/Strings.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

const Offer offer(Ways::summonRates, opens<CTSummonRateLayer>);

constexpr Size rowSize{520, 44}, headingSize{520, 76};
constexpr double widest = 440;
constexpr int highestQuality = 5;
constexpr Color ink{90, 55, 34}, paper{255, 255, 255};

struct Line {
    int quality = 0;  // 0 unless the line is a heading
    std::string name, rate;
};

// Returns the name of a pet or, if `id` is a skin's, of the skin.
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
        if (rows.empty()) continue;
        lines.push_back({quality, std::string(pets::qualityName(quality)), std::to_string(rows[0]->quality_rate)});
        for (const SummonRateRow* row : rows)
            lines.push_back({0, nameOf(row->pet_id), numberText(recruitment::rateOf(*row, rows, favoured))});
    }
    return lines;
}

void makeCell(const LayoutMap& row, const Line& line) {
    const bool heading = line.quality;
    row["Image_heading"].setVisible(heading);
    row["Image_line"].setVisible(!heading);
    if (heading) row.image("Image_heading").load(formatText("UI/recruitmentUI/name_%d.png", line.quality));
    Label& text = row.text("Text_Npet");
    text.setText(formatText("%s: %s%%", line.name, line.rate));
    text.setColor(heading ? paper : ink);
    text.setOutline(ink, heading ? 3 : 0);
    fitWidth(text, widest);
}

}  // namespace

CTSummonRateLayer::CTSummonRateLayer(int pool_id) {
    loadCentered("KearaUI/Node_summonRate_KE");
    closesOn("Button_guanbi", atOnce);
    const std::vector<Line> lines = linesOf(pool_id);
    const auto height = [lines](int index) { return (lines[index].quality ? headingSize : rowSize).height; };
    fillList(uimap["ScrollView_1"], "KearaUI/Node_summonRateWord_KE", lines, makeCell,
             {.cell = rowSize, .lengthOf = height});
}
