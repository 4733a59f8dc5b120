#include "app/DataCenter/GuestData.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/public/ServerTime.h"
#include "engine/Random.h"

namespace {

constexpr std::size_t listedSales = 40, listedComments = 10;

void addExpenses(SoldDish& sale) {
    if (const FoodData* dish = MenuData->findFood(sale.menu_id, sale.gird_id))
        sale.cb_gold = MenuData->getMaterialCost(dish->materials);
    sale.all_people_Money = PetManagerData->getAllPetCapacity();
}

}  // namespace

void GuestDataModule::addGukeTeam(const wire::SNewCustomer& team) {
    GukeTeamMsg.emplace_back(team.customer_datas().begin(), team.customer_datas().end());
    takeOrders();
}

// The server does the same at the same moments: it bills this dish and this price, whatever becomes of the menu before
// the guest is at the door.
void GuestDataModule::takeOrders() {
    std::vector<MainMenu> menu;
    for (const auto& [menu_id, dish] : MenuData->mainMenuData) menu.push_back(dish);
    for (const CustomerTeam& team : GukeTeamMsg) {
        for (const auto& guest : team) {
            if (BuysMenuData.contains(guest.id())) continue;
            const MainMenu wanted{guest.menu_id(), guest.gird_id()};
            if (const auto* dish = customers::orderOf(menu, guest.id(), wanted, guest.wallet()))
                BuysMenuData[guest.id()] = {
                    .id = guest.id(), .menu_id = dish->menu_id, .gird_id = dish->gird_id, .sale_gold = dish->sale_gold};
        }
    }
}

CustomerTalk* GuestDataModule::findTalk(int id) {
    const auto found = GukeTalkData.find(id);
    return found == GukeTalkData.end() ? nullptr : &found->second;
}

void GuestDataModule::addTalkData(int id, customers::Comment_Type type, int condition) {
    CustomerTalk* guest = findTalk(id);
    if (!guest) return;
    const auto* row = customers::drawOne<CustomerCommentRow>(
        ConfigData->st_customer_comment.find(guest->pet_id, int{type}, condition), engine::randomBetween);
    if (!row) return;
    CustomerTalkEntry entry{.talk_type = type, .time = ServerTime->hourOrMinute(), .comment = row->comment};
    if (type == customers::COMMENT_TASTE) {
        entry.name = guest->NameStr;
        auto& aboutDish = MenuTalkData[guest->menu_id];
        aboutDish.push_back(entry);
        if (aboutDish.size() > listedComments) aboutDish.pop_front();
    }
    guest->talkData.push_back(std::move(entry));
}

std::array<bool, 5> GuestDataModule::tooLowIn(int menu_id, int gird_id) const {
    const auto recipe = MenuSXData.find(menu_id);
    if (recipe == MenuSXData.end() || !recipe->second.contains(gird_id)) return {};
    return recipe->second.at(gird_id);
}

// Materials and wages are due when the guest pays; they may have changed while he ate.
bool GuestDataModule::addSale(int id, std::int64_t gold) {
    auto order = BuysMenuData.extract(id);
    if (!order) return false;
    SoldDish& sale = BuysMenuCellData.emplace_front(order.mapped());
    addExpenses(sale);
    sale.add_gold = gold;
    // An advert makes guests pay more than the menu asks.
    sale.sale_gold = std::max(sale.sale_gold, gold + sale.cb_gold + sale.all_people_Money);
    if (BuysMenuCellData.size() > listedSales) BuysMenuCellData.pop_back();
    return true;
}

void GuestDataModule::forget(int id) {
    GukeTalkData.erase(id);
    BuysMenuData.erase(id);
}

void GuestDataModule::forgetGuests() {
    GukeTeamMsg.clear();
    std::erase_if(BuysMenuData, [](const auto& order) { return !order.second.billed; });
    std::erase_if(GukeTalkData, [this](const auto& talk) { return !BuysMenuData.contains(talk.first); });
    MenuSXData.clear();
}
