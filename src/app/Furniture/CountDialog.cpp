#include "app/Furniture/CountDialog.h"

#include <algorithm>

#include "app/QVutil.h"
#include "engine/ui/Text.h"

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
            onTap(uimap[button], step);
        }
    }
    onTap(uimap["Button_YES"], [this] { confirm(); });
    closesOn("Button_NO", backKey);
}

void CountDialog::showCount() { uimap.text("Text_price").setText(std::to_string(count)); }
