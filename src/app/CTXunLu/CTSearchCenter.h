#pragma once

#include <cstdint>
#include <deque>
#include <map>

#include "app/NotThereYet.h"
#include "app/Shared.h"

namespace wire {
class SNewCustomer;
}

// The running restaurant: its guests and staff. So far nobody comes.
class CTSearchCenterModule {
public:
    // Lets guests in, if the room allows it.
    void OpenSearchPath() { notThereYet("guests and staff"); }
    // `quietly` = without telling the server, when the connection is ending.
    void CloseSearchPath(bool quietly = false);
    // Whoever has arrived waits on the street for a free way in.
    void addGukeTeam(const wire::SNewCustomer&) { notThereYet("guests and staff"); }

    struct SoldDish {
        int id = 0;  // the customer
        int menu_id = 0, gird_id = 0;
        std::int64_t sale_gold = 0, cb_gold = 0, all_people_Money = 0;
        std::int64_t add_gold = 0;  // what the server has paid for it
    };
    std::map<int, SoldDish> BuysMenuData;   // by customer, from the moment he can pay
    std::deque<SoldDish> BuysMenuCellData;  // paid, newest first; the management window lists them
    void addSale(int customer, std::int64_t gold);

    struct Talk {
        int gjs = 0;  // how satisfied he is, 0 to 10
    };
    std::map<int, Talk> GukeTalkData;  // by customer
};
inline Shared<CTSearchCenterModule> CTSearchCenter;
