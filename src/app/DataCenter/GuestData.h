#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "rules/formulas/Customers.h"
#include "scene.pb.h"

// The members of one party, as the server sends them: the leader first, the others with the ids that follow his.
using CustomerTeam = std::vector<wire::CustomerRecord>;

// What a guest asks of the restaurant, and what he has got so far.
struct CustomerWishes {
    std::array<int, 5> dish{};  // the least colour, smell, taste, quantity and shape that he wants
    int environment = 0, comfort = 0;
    int patience_time = 0;

    customers::Verdict verdict;
    bool is_gold_OK = true;
    std::optional<std::int64_t> add_player_exp;  // once he has paid
    int gjs = 0;                                 // likewise: how satisfied he is, 0 to 10

    // How satisfied he is. While he is here, this depends on what he has found. Once he has paid, it is the final score
    // from the server, which may be lower because of the staff's mood.
    int score() const { return add_player_exp ? gjs : verdict.gjs(); }
};

struct CustomerTalkEntry {
    int talk_type = 0;  // a customers::Comment_Type
    std::string time, comment;
    std::string name;  // of the guest, under what he says about the taste
};

// A guest who has come to the door, as the management window lists him.
struct CustomerTalk {
    int id = 0;
    int menu_id = 0, gird_id = 0;  // what he orders
    std::int64_t money = 0;
    int pet_id = 0;  // his model
    int customer_type = 0;
    std::string NameStr;
    bool is_vip = false;
    std::vector<CustomerTalkEntry> talkData;  // oldest first
    CustomerWishes SmellData;
};

struct SoldDish {
    int id = 0;  // the guest
    int menu_id = 0, gird_id = 0;
    std::int64_t sale_gold = 0, cb_gold = 0, all_people_Money = 0;  // price, materials, wages
    std::int64_t add_gold = 0;                                      // what the server has paid for it
    bool billed = false;                                            // his payment is on its way
};

// What is known about the guests of the player's own restaurant: who is expected, what they said, what they bought.
class GuestDataModule {
public:
    std::deque<CustomerTeam> GukeTeamMsg;  // announced, and not on the street yet
    void addGukeTeam(const wire::SNewCustomer& team);
    // Takes the orders of announced guests who have none yet. Call after the menu has changed, as some may be able to
    // pay for a dish now.
    void takeOrders();

    // ---- comments ----
    std::map<int, CustomerTalk> GukeTalkData;                   // by guest, from the door until he is gone
    std::map<int, std::deque<CustomerTalkEntry>> MenuTalkData;  // by recipe: the latest about its taste
    CustomerTalk* findTalk(int id);
    // Adds a comment by this guest, unless the table has no words for it.
    void addTalkData(int id, customers::Comment_Type type, int condition);

    // By recipe and slot: the attributes that were too low for some guest, in the order of CustomerWishes::dish.
    std::map<int, std::map<int, std::array<bool, 5>>> MenuSXData;
    std::array<bool, 5> tooLowIn(int menu_id, int gird_id) const;

    // ---- sales ----
    std::map<int, SoldDish> BuysMenuData;   // ordered, by guest, until he has paid
    std::deque<SoldDish> BuysMenuCellData;  // paid, newest first
    // Moves a guest's order to the paid ones. Returns false if he has ordered nothing.
    bool addSale(int id, std::int64_t gold);

    // The payment and the gifts of the latest VIP, until his panel takes them from here.
    std::optional<wire::CustomerReply> GukeVipData;

    // Forgets a guest whom the server has forgotten too.
    void forget(int id);
    // Forgets all guests except those whose payments are on their way. The last sales and the comments on dishes stay.
    void forgetGuests();
};
inline Shared<GuestDataModule> GuestData;
