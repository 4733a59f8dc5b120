#pragma once

#include <filesystem>
#include <vector>

#include "server/payments_save.pb.h"

// Every order that was booked, in the folder `orders` beside the players' file: whatever becomes of that file, and of
// what it held since its last copy, nobody pays for nothing.
//
// Each has a file of its own, which never changes and is named by the digest of what it says. So a damaged one is
// known, and a package that is brought back takes none away that is newer.
class OrderNotes {
public:
    explicit OrderNotes(std::filesystem::path folder);

    // On the disk before it returns; throws Database::Unavailable when the disk doesn't take it.
    void add(const save::PaidOrder& order);
    // The earliest first.
    const std::vector<save::PaidOrder>& all() const { return orders; }
    bool has(const std::string& order_id) const;

private:
    std::filesystem::path folder;
    std::vector<save::PaidOrder> orders;
};
