#include "app/Furniture/CountDialog.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Decorations.h"

namespace {
constexpr double widestName = 450;
}

CountDialog::CountDialog(double shade, int first, int most, bool repeats)
    : ScreenLayer(shade), count(first), most(std::max(most, 1)) {
    loadCentered("FurnitureUI/Node_sell");
    for (const auto& [button, way] : {std::pair("Button_minus", -1), std::pair("Button_plus", 1)}) {
        const auto step = [this, way = way] {
            count = std::clamp(count + way, 1, this->most);
            showCount();
        };
        if (repeats) {
            QVutil->onTouchLongPressAdd(uimap.widget(button),
                                        {.longPressCallback = [step](int) { step(); }, .callback = step});
        } else {
            onEachTap(uimap[button], step);
        }
    }
    onTapOnce(uimap["Button_YES"], [this] { confirm(); });
    closesOn("Button_NO", backKey);
}

void CountDialog::showPiece(const FurnitureRow& furniture, int level) {
    uimap.text("Text_name").setText(furniture.furniture_name);
    fitWidth(uimap.text("Text_name"), widestName);
    const auto* row = decorations::levelRow(ConfigData->st_res_furniture_level.find(furniture.furniture_id), level);
    uimap.image("Image_furniture").load(row ? IconPath->getDecorationItem(row->pic_id) : "");
}

void CountDialog::showCount() { uimap.text("Text_price").setText(std::to_string(count)); }
