#include "server/orders.h"

#include <google/protobuf/text_format.h>

#include <algorithm>
#include <fstream>

#include "rules/formulas/Shops.h"
#include "server/files.h"
#include "server/report.h"
#include "server/secrets.h"
#include "server/world.h"

namespace fs = std::filesystem;
using google::protobuf::TextFormat;

namespace {

// The files in the folder.
class Notes {
public:
    explicit Notes(fs::path place) : folder(std::move(place)) {
        std::error_code missing;
        for (const auto& file : fs::directory_iterator(folder, missing)) {
            const auto content = readFile(file.path());
            save::PaidOrder order;
            if (content && nameOf(*content) == file.path().filename() &&
                TextFormat::ParseFromString(*content, &order)) {
                orders.push_back(order);
            } else {
                report(file.path().string() + " is no order, or is damaged");
            }
        }
        std::ranges::sort(orders, {}, &save::PaidOrder::noted_at);
    }

    void add(const save::PaidOrder& order) {
        std::string content;
        TextFormat::PrintToString(order, &content);
        const fs::path file = folder / nameOf(content);
        std::error_code error;
        fs::create_directory(folder, error);
        std::ofstream(file, std::ios::binary) << content;
        if (readFile(file) != content || !settleOnDisk(file) || !settleOnDisk(folder)) {
            fs::remove(file, error);
            throw Database::Unavailable(file.string() + ": the disk does not take it");
        }
        orders.push_back(order);
    }

    const std::vector<save::PaidOrder>& all() const { return orders; }
    bool has(const std::string& order_id) const {
        return std::ranges::find(orders, order_id, &save::PaidOrder::order_id) != orders.end();
    }

private:
    static std::string nameOf(const std::string& content) { return hexOf(digestOf(content)); }

    fs::path folder;
    std::vector<save::PaidOrder> orders;
};

Notes& notesOf(World& game) {
    auto& notes = game.passing<std::optional<Notes>>();
    return notes ? *notes : notes.emplace(game.settings.data.parent_path() / "orders");
}

const DeliveredOrder* findDelivered(const save::Purchases& purchases, const std::string& order_id) {
    const auto found = std::ranges::find(purchases.orders(), order_id, &DeliveredOrder::order_id);
    return found == purchases.orders().end() ? nullptr : &*found;
}

}  // namespace

std::optional<int> deliveredProduct(const Players& players, const std::string& order_id) {
    for (const int player_id : players.ids()) {
        const auto purchases = players.saved<save::Purchases>(player_id);
        if (const DeliveredOrder* order = findDelivered(purchases, order_id)) return order->product_id();
    }
    return {};
}

DeliveredOrder& addDelivered(Visit& visit, const std::string& order_id, int product_id) {
    DeliveredOrder& order = *visit.saved<save::Purchases>().add_orders();
    order.set_order_id(order_id);
    order.set_product_id(product_id);
    return order;
}

void notePaid(const Visit& visit, const std::string& user_id, const std::string& order_id, int product_id) {
    Notes& notes = notesOf(visit.game);
    if (notes.has(order_id)) return;  // it is missing, or its delivery was undone and comes again
    const auto accounts = visit.game.players.accountsOf(visit.player_id);
    const Account& payer = *std::ranges::find(accounts, user_id, &Account::user_id);
    save::PaidOrder order;
    order.set_server_id(payer.server_id);
    order.set_platform(payer.platform);
    order.set_user_id(payer.user_id);
    order.set_order_id(order_id);
    order.set_product_id(product_id);
    order.set_noted_at(visit.game.now());
    notes.add(order);
}

std::vector<save::PaidOrder> missingOrders(Visit& visit) {
    const Players& players = visit.game.players;
    const std::vector<Account> accounts = players.accountsOf(visit.player_id);
    const auto isHis = [&](const save::PaidOrder& order) {
        return std::ranges::any_of(accounts, [&](const Account& account) {
            return account.server_id == order.server_id() && account.platform == order.platform() &&
                   account.user_id == order.user_id();
        });
    };
    std::vector<save::PaidOrder> missing;
    for (const save::PaidOrder& order : notesOf(visit.game).all()) {
        if (isHis(order) && !findDelivered(visit.saved<save::Purchases>(), order.order_id()) &&
            !deliveredProduct(players, order.order_id()))
            missing.push_back(order);
    }
    return missing;
}

std::vector<save::PaidOrder> recallDelivered(Visit& visit) {
    int charge = visit.player.info().charge();
    if (!visit.saved<save::Purchases>().orders().empty() || charge == 0) return {};
    const auto& products = visit.game.tables.st_pay;
    std::vector<save::PaidOrder> recalled;
    for (const save::PaidOrder& order : missingOrders(visit)) {
        const PayRow* product = products.find(order.product_id());
        if (!product) continue;
        charge -= shops::diamondsPaidFor(products, *product);
        if (charge < 0) break;  // this one never came
        addDelivered(visit, order.order_id(), order.product_id());
        recalled.push_back(order);
    }
    return recalled;
}
