// Paints the pictures of art books into a folder, and only those that changed since the last time.
#pragma once

#include "Book.h"
#include "Studio.h"

struct PaintJob {
    std::filesystem::path art;      // books, looks, icons and palette
    std::filesystem::path shipped;  // its lang/ has the captions of other editions
    std::filesystem::path out;
    std::vector<std::filesystem::path> books;  // empty for all
    IconSource moreIcons;
    std::filesystem::path cache;  // pictures by digest, shared with other checkouts and branches; may be empty
    int density = 1;              // pixels per unit, for all but large and blurry pictures
};

struct PaintResult {
    int painted = 0, kept = 0;
    std::vector<BookError> errors;
    std::vector<std::filesystem::path> pictures;  // in the order of the books, below `out`
};

PaintResult paint(const PaintJob& job);

// Paints all pictures on one sheet, each with its name, to look through a book at a glance.
void paintSheet(const std::filesystem::path& sheet, const std::filesystem::path& folder,
                const std::vector<std::filesystem::path>& pictures);
