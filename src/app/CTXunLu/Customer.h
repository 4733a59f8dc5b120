#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "app/CTXunLu/CTPersonNode.h"
#include "rules/formulas/Customers.h"
#include "rules/formulas/Decorations.h"
#include "scene.pb.h"

struct GuestTeam;

// One guest, from the moment he is put on the street until all of his party are gone.
struct Customer {
    Customer(const wire::CustomerRecord& record, GuestTeam& team) : record(record), team(team) {}

    wire::CustomerRecord record;
    GuestTeam& team;
    int id() const { return record.id(); }
    int place() const { return record.id() - record.group_id(); }  // 0 for the leader
    int seat() const { return place() + 1; }
    std::string NameStr;

    // ---- his order ----
    int menu_id = 0, gird_id = 0;
    std::int64_t food_gold = 0;
    bool is_money = false;  // he can't pay for his dish

    // The stages of a guest's visit. A guest who is turned away goes straight to `leaving`. While he is `billed`, the
    // server settles his bill.
    enum Stage { street, admitted, entering, ordered, eating, finished, queueing, paying, billed, leaving, gone };
    Stage stage = street;

    engine::Ref<CTPersonNode> walker;  // hidden while he sits; runs the timers for all that he waits for
    engine::Ref<CTPersonNode> sitter;  // on his chair
    engine::Ref<engine::Node> dish;    // on the table before him
};

// A party: it comes together, shares a table, pays together and is gone when its last member is.
struct GuestTeam {
    GuestTeam() = default;
    GuestTeam(const GuestTeam&) = delete;

    std::deque<Customer> members;
    int group_id() const { return members.front().record.group_id(); }
    int team_num() const { return decorations::seatsForTeam(static_cast<int>(members.size())); }
    // Whether some member is at one of the stages from `first` to `last`.
    bool anyIs(Customer::Stage first, Customer::Stage last) const {
        return std::ranges::any_of(members,
                                   [=](const Customer& guest) { return guest.stage >= first && guest.stage <= last; });
    }

    enum Admission { undecided, welcome, refused, noTable };
    Admission admission = undecided;
    const Customer* firstAtDoor = nullptr;
    std::optional<TilePoint> wayOutStart;  // where the leader's way out begins; the others join it there
};
