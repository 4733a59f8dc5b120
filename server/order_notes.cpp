#include "server/order_notes.h"

#include <google/protobuf/text_format.h>

#include <algorithm>
#include <fstream>

#include "server/database.h"
#include "server/files.h"
#include "server/report.h"
#include "server/secrets.h"

namespace fs = std::filesystem;
using google::protobuf::TextFormat;

namespace {

std::string nameOf(const std::string& content) { return hexOf(digestOf(content)); }

}  // namespace

OrderNotes::OrderNotes(fs::path place) : folder(std::move(place)) {
    std::error_code missing;
    for (const auto& file : fs::directory_iterator(folder, missing)) {
        const auto content = readFile(file.path());
        save::PaidOrder order;
        if (content && nameOf(*content) == file.path().filename() && TextFormat::ParseFromString(*content, &order)) {
            orders.push_back(order);
        } else {
            report(file.path().string() + " is no order, or is damaged");
        }
    }
    std::ranges::sort(orders, {}, &save::PaidOrder::noted_at);
}

void OrderNotes::add(const save::PaidOrder& order) {
    if (has(order.order_id())) return;  // its booking was undone, and comes again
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

bool OrderNotes::has(const std::string& order_id) const {
    return std::ranges::find(orders, order_id, &save::PaidOrder::order_id) != orders.end();
}
