#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/gifts_save.pb.h"
#include "server/payments_save.pb.h"

class Players;
struct Visit;

// Which orders were paid, which were delivered, and which are missing
//
// An order is paid and delivered in one step. From then on it stands among the purchases of who got it, and in a note
// beside the players' file, in the folder `orders`. When that file, or a part of it, goes back to a time before the
// order, the note stays: what is noted, but was delivered to nobody, is missing. So nobody pays for nothing.
//
// Each note is a file of its own, which never changes and is named by the digest of what it says. So a damaged one is
// known, and a package that is brought back takes none away that is newer.

using DeliveredOrder = save::Purchases::Order;

// The product that an order has brought, to whomever: another restaurant may have taken its place on the buyer's device
// before the store repeats the order.
std::optional<int> deliveredProduct(const Players& players, const std::string& order_id);
// The player gets it now.
DeliveredOrder& addDelivered(Visit& visit, const std::string& order_id, int product_id);
// The account that has paid is one of the player's. On the disk before it returns; throws Database::Unavailable when
// the disk doesn't take it.
void notePaid(const Visit& visit, const std::string& user_id, const std::string& order_id, int product_id);

// Those of the player, the earliest first.
std::vector<save::PaidOrder> missingOrders(Visit& visit);
// Where there is no copy of him, a damaged record of his purchases has become an empty one. He still has what they
// brought, as the charge tells: so they count as delivered again. Answers them.
std::vector<save::PaidOrder> recallDelivered(Visit& visit);
