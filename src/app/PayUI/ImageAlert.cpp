#include "app/PayUI/ImageAlert.h"

#include "app/ScreenLayer.h"
#include "app/public/WayOut.h"
#include "app/public/text/TextFit.h"
#include "app/texts/RestaurantTexts.h"
#include "app/texts/ToolkitTexts.h"
#include "engine/ui/Text.h"

namespace ImageAlert {
namespace {

class ImageAlertUI : public ScreenLayer {
public:
    ImageAlertUI(Type type, std::function<void(bool yes)> callback) {
        loadCentered("GeneralUIall/GenaralUIView_confirm_DiamondGold");
        const bool gold = type == Type_Gold;
        uimap["Image_baseMap_02"].setVisible(gold);
        uimap["Image_baseMap_03"].setVisible(!gold);
        uimap.text("Text_tip_N").setText(gold ? Language->goldui.check_open_str : Language->vipui.check_open_str);
        fitText(uimap.text("Text_tip_N"));
        if (gold) {
            uimap.text("Text_Y_N").setText(Language->goldui.yes_btn_name);
            uimap.text("Text_N_N").setText(Language->goldui.no_btn_name);
        }
        // Reports the answer at once, while the popup is still closing.
        const auto answer = [this, callback](bool yes) {
            close();
            callback(yes);
        };
        onTapOnce(uimap["Button_Y"], [answer] { answer(true); });
        onWayOut(uimap["Button_N"], [answer] { answer(false); });
        showEffect();
    }
};

}  // namespace

void show(Type type, std::function<void(bool yes)> callback) {
    ScreenLayer::open<ImageAlertUI>(type, std::move(callback));
}

}  // namespace ImageAlert
