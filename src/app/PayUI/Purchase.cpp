// On the desktop a purchase is a request to the local server's /pay, which charges nothing. A build with a channel or a
// release key buys through the phone's store instead. Either way the server takes the goods from its own table and
// books each order only once. For activities, an order counts at the time when it was made. What a month card pays
// each day comes by mail, also for days on which the player was away.
#include "app/PayUI/Purchase.h"

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyPay.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/TalkData/TalkDataHelp.h"
#include "app/public/QvFileUtils.h"
#include "app/public/dialogs/Alert.h"
#include "app/texts/ShopTexts.h"
#include "engine/Calendar.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/Random.h"
#include "engine/Strings.h"
#include "engine/files/Codecs.h"
#include "engine/net/Http.h"
#include "rules/formulas/Orders.h"

using namespace engine;

namespace Purchase {
namespace {

constexpr int mostTries = 3;

std::string getOrderId(const PayRow& product) {
    DyPay->drawn = (DyPay->drawn + static_cast<int>(randomBetween(1, orders::draws - 1))) % orders::draws;
    return orders::beginningOf(RoleData->server_id, RoleData->user_id) +
           formatted("{}_{}_{}", orders::markOf(RoleData->player_info.player_id, DyPay->drawn), product.config_id,
                     now());
}

// Tells the player only of a failure: if all went well, he sees the goods arrive.
void report(const HttpReply& reply) {
    const auto& texts = Language->payui;
    const auto fail = [&](const std::string& why) { Alert->show(texts.pay_fail + "\n" + why); };
    if (reply.status != 200) return Alert->show(texts.no_answer);
    const auto answer = fromJson(reply.body);
    if (!answer || !answer->isMap()) return fail(texts.unreadable_answer);
    if ((*answer)["ret"].integer(-1) != 0) fail((*answer)["msg"].text());
}

// Sends the order. If the answer gets lost, sends it again: the server books each order only once.
void send(const std::string& order_id, const std::string& address, int tries) {
    http.get(address, [=](const HttpReply& reply) {
        if (reply.status != 200 && tries > 1) return send(order_id, address, tries - 1);
        if (DyPay->openOrder == order_id) DyPay->openOrder.clear();
        report(reply);
    });
}

void debugPay(const PayRow& product, const std::string& order_id) {
    const std::string server = platform.global(QvFileUtilsModule::getOriginInfoPath())["pay_server"].text();
    const std::string query = queryText({{"server_id", std::to_string(RoleData->server_id)},
                                         {"order_id", order_id},
                                         {"user_id", RoleData->user_id},
                                         {"money", std::to_string(priceOf(product))},
                                         {"product_id", std::to_string(product.config_id)}});
    send(order_id, server + '?' + query, mostTries);
}

void storePay(const PayRow& product, const std::string& order_id) {
    DyPay->expect(product.config_id);
    TalkDataHelp->onChargeRequest(order_id, product.name, priceOf(product), product.base_diamond);
    SDKCenter->onSDKPay({.serverId = RoleData->server_id,
                         .user_id = RoleData->user_id,
                         .roleName = RoleData->player_info.name,
                         .roleLv = RoleData->player_info.level,
                         .productId = product.config_id,
                         .productName = product.name,
                         .productDesc = product.name,
                         .money = static_cast<double>(priceOf(product)),
                         .orderID = order_id});
}

}  // namespace

int priceOf(const PayRow& product) {
    return ConfigData->st_const_data.number(formatted("price_{}_{}", edition().name, product.money), product.money);
}

// Whether purchases charge nothing. A released build has a key, so it never is a test, whatever channel it names.
bool isTest() {
    const Value& build = platform.global("info");
    return build["platform"].integer() == SDKCenterModule::no_channel && build["key"].isAbsent();
}

bool isUnderWay() { return !DyPay->openOrder.empty(); }

void stopWaiting() { DyPay->openOrder.clear(); }

void start(const PayRow& product) {
    if (isUnderWay()) return;
    DyActivity->isUpdateOnePay = false;
    const std::string order_id = DyPay->openOrder = getOrderId(product);
    isTest() ? debugPay(product, order_id) : storePay(product, order_id);
}

}  // namespace Purchase
