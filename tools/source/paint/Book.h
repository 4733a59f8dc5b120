// Art books: text files with one line a picture. art/README.md describes the format.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// One picture that an art book asks for. The words of its line are split but not yet understood.
struct Order {
    std::filesystem::path path;  // of the picture, below the output folder
    std::filesystem::path book;
    int line = 0;
    std::string look;
    std::string language = {};             // of its captions; empty for Korean
    double width = 0, height = 0;          // 0 where the look decides
    std::vector<std::string> shared, own;  // the words of the heading above the line, and of the line itself
};

struct BookError {
    std::filesystem::path book;
    int line = 0;
    std::string reason;
};

// Reads a whole book; lines that can't be read are reported and left out. Pictures go to `folder`.
std::vector<Order> readBook(std::string_view text, const std::filesystem::path& book,
                            const std::filesystem::path& folder, std::vector<BookError>& errors);
