#include "app/Present/OpenGiftLayer.h"

#include <algorithm>

#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/net/NetEngine.h"
#include "app/public/items/CellHelper.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "reward.pb.h"

namespace {

constexpr std::int64_t defaultMax = 10;
constexpr engine::Size largeGift{220, 220};
constexpr double widestCount = 60, beforeWord = 1;
constexpr double rim = 10;  // between a gift's picture and its frame

// Centres the number and the word after it on their button.
void showUses(const LayoutMap& window, const std::string& button, int many) {
    engine::Label& number = window.text("Text_usenum" + button);
    engine::Node& word = window["Text_use" + button];
    number.setText(std::to_string(many));
    const double width = number.size().width + beforeWord + word.size().width;
    const double left = (window["Button_use" + button].size().width - width) / 2;
    number.setPosition(left + number.size().width, number.position().y);
    word.setPosition(left + width - word.size().width / 2, word.position().y);
}

// Shows a single button instead of two that would say the same.
void offerOneButton(const LayoutMap& window) {
    engine::Button& one = window.button("Button_use1");
    one.load("UI/presentUI/LB_use2.png", "UI/presentUI/LB_use2_lit.png", "");
    one.setPosition(0, one.position().y);
    window["Button_use2"].setVisible(false);
}

// Shows the gift's large picture, which only some gifts have.
void showLarge(engine::Image& icon, int prop_id) {
    const std::string path = "UI/presentUI/unopened/" + std::to_string(prop_id) + ".png";
    if (!IconPath->checkFile(path)) return;
    icon.load(path);
    icon.setSize(largeGift);
}

}  // namespace

OpenGiftLayer::OpenGiftLayer(const Reward& gift) {
    loadCentered("PresentUI/Node_opengift");
    closesOn("Button_closeSign", backKey, tapAnywhere, atOnce);
    const RewardConfigData look =
        CellHelper::setCell(QVutil->createMap(uimap["FileNode_2"]), gift.reward_type, gift.item_id, gift.number, true);
    showLarge(uimap.image("Image_itemIcon"), gift.item_id);
    const engine::Size picture = uimap["Image_itemIcon"].size();
    uimap["Image_quality"].setSize({picture.width + 2 * rim, picture.height + 2 * rim});
    fitWidth(uimap.text("Text_num_M"), widestCount);
    uimap.text("Text_name_M").setText(look.name);
    uimap.text("Text_desc").setText(look.desc);
    fitText(uimap.text("Text_desc"));

    const int many = static_cast<int>(std::min(gift.number, defaultMax));
    showUses(uimap, "1", 1);
    showUses(uimap, "2", many);
    if (many == 1) offerOneButton(uimap);
    onTap(uimap["Button_use1"], [this, gift] { use(gift.item_id, 1); });
    onTap(uimap["Button_use2"], [this, gift, many] { use(gift.item_id, many); });
}

void OpenGiftLayer::use(int prop_id, int count) {
    wire::CUseProp request;
    request.set_prop_id(prop_id);
    request.set_num(count);
    NetEngine->sendMessage(request);
    dismiss();
}
