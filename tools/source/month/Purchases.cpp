// One evening on which the owner spends money after all.
#include "Owner.h"
#include "activity.pb.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPay.h"
#include "shop.pb.h"

void Owner::spendMoney() {
    buyEachProduct();
    claimForPurchases();
    buyOffers();
}

// Buys each product by touch, in the order of the page.
void Owner::buyEachProduct() {
    open("Button_pay", "Image_payitem");
    pass(0.5);
    const auto before = me().pink_diamond;
    const std::size_t products = findAll("PayScreen/Image_di").size();
    for (std::size_t product = 0; product < products; ++product) {
        if (!shows("Image_payitem")) open("Button_pay", "Image_payitem");
        pass(0.5);
        if (product >= findAll("PayScreen/Image_di").size()) break;
        touch(*findAll("PayScreen/Image_di").at(product));
        if (playUntil([this] { return canTap("Button_YES"); }, 2)) touch("Button_YES");
        pass(1);
        backToRestaurant();
    }
    EXPECT_GT(me().pink_diamond, before);
}

void Owner::claimForPurchases() {
    const bool comesByMail = traits().firstPurchaseByMail;
    if (!comesByMail && DyPay->isFirstPayRewardWaiting()) ask<wire::SFetchFirstPayReward>(wire::CFetchFirstPayReward());
    backToRestaurant();
    while (const int tier = DyActivity->claimableTier()) {
        wire::CGiveResidentPayReward claim;
        claim.set_id(tier);
        if (!ask<wire::SGiveResidentPayReward>(claim)) break;
        backToRestaurant();
    }
}

void Owner::buyOffers() {
    for (const int id : DyActivity->getActiveIds(SPECIAL_OFFER)) {
        for (const auto& goods : DyActivity->getJsonData(id)->goods) {
            if (!DyActivity->remaining(goods) || owned(PROP_PINK_DIAMOND_ID) < 2 * goods.diamond) continue;
            wire::CBuyShopOddsItem purchase;
            purchase.set_id(goods.goodsID);
            ask<wire::SBuyShopOddsItem>(purchase);
            backToRestaurant();
        }
    }
}
