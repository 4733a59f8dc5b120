#include "app/CTXunLu/CTSearchCenter.h"

#include "app/DataCenter/RoleData.h"
#include "app/net/NetEngine.h"
#include "scene.pb.h"

namespace {
constexpr std::size_t listedSales = 40;
}

void CTSearchCenterModule::addSale(int customer, std::int64_t gold) {
    const auto dish = BuysMenuData.find(customer);
    if (dish == BuysMenuData.end()) return;
    dish->second.add_gold = gold;
    BuysMenuCellData.push_front(dish->second);
    if (BuysMenuCellData.size() > listedSales) BuysMenuCellData.pop_back();
}

void CTSearchCenterModule::CloseSearchPath(bool quietly) {
    RoleData->player_info.business = false;
    if (quietly) return;
    wire::CSetBusiness request;
    request.set_business(false);
    NetEngine->sendMessage(request);
}
