#include "app/Activity/ActivityPromotions.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/QvWidget/CellList.h"
#include "app/QvWidget/Slots.h"
#include "app/Ways.h"
#include "app/public/items/CellHelper.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const ActivityPage::Offer recruitment(TIME_RECRUIT, shows<ActivityTimeRecruit>),
    discount(MARK_DISCOUNT, shows<ActivityMarketDiscount>);

constexpr int detective = 600102, recruitVoice = 6001;
constexpr std::size_t goodsOnAShelf = 4;
constexpr Size shelfRoom{872, 220};

using Shelf = std::vector<const ShopRow*>;

// Places each word where the one before it ends, as their lengths differ between languages.
void lineUp(std::initializer_list<Node*> words) {
    constexpr double space = 6;
    double x = (*words.begin())->position().x;
    for (Node* word : words) {
        word->setPosition(x, word->position().y);
        x += word->size().width + space;
    }
}

void showGoods(const LayoutMap& tile, const ShopRow* goods) {
    const RewardConfigData look = RewardTip->getRewardConfigData(goods->item_type, goods->item_id);
    tile.image("Image_icon").load(look.iconImg);
    tile.image("Image_quality").load(look.qualityImg);
    tile.text("Text_limit_M").setText(CellHelper::getItemNumber(goods->item_type, goods->item_number));
    TipNodeHelper->registItemTip(tile.image("Image_quality"), {goods->item_type, goods->item_id, goods->item_number});
}

void showShelf(const LayoutMap& group, const Shelf& shelf) { fillSlots(group, "FileNode_", shelf, showGoods); }

}  // namespace

ActivityTimeRecruit::ActivityTimeRecruit(int active_id) : ActivityPage("ActivityUI/Node_timeRecruit", active_id) {
    showHost(detective);
    if (file.desc.empty()) describe(Language->activityui.host_of_recruit);
    mode_id = recruitVoice;
    showPeriod(Language->activityui.activity_TimeRecruit);
    if (file.iconID) {
        showPicture("Image_bg", formatted("UI/{}activityUI/RecruitPoster/{}.png", edition().pictures, *file.iconID));
    }
    onCaptionedTap("Button_goto", Ways::recruitment);
}

ActivityMarketDiscount::ActivityMarketDiscount(int active_id)
    : ActivityPage("ActivityUI/Node_marketDiscount", active_id) {
    mode_id = showHost(detective);
    showPeriod(Language->activityui.activity_MarketDiscount);
    onCaptionedTap("Button_goto", Ways::market);

    std::vector<Shelf> shelves;
    std::optional<double> lowest;
    for (const auto& discount : file.discounts) {
        const ShopRow* goods = ConfigData->st_shop.find(discount.shop_id, discount.ItemID);
        if (!goods) continue;
        if (shelves.empty() || shelves.back().size() == goodsOnAShelf) shelves.emplace_back();
        shelves.back().push_back(goods);
        lowest = std::min(lowest.value_or(discount.tenths), discount.tenths);
    }
    fillList(uimap["ScrollView_1"], "ActivityUI/Node_marketDiscountGroup", shelves, showShelf, {.cell = shelfRoom});
    uimap.text("Text_discount").setText(formatted("{}", lowest.value_or(0)));
    lineUp({&uimap["Image_lowest"], &uimap["Text_discount"], &uimap["Image_discount"]});
}

void ActivityMarketDiscount::openUpdate() { CellList::of(uimap["ScrollView_1"]).jumpToStart(); }
