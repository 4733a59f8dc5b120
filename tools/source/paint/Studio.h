// Turns an order of an art book into an SVG text: looks, palette, icons and the functions that looks call.
#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "Book.h"
#include "Template.h"

struct Drawing {
    int width = 0, height = 0;
    bool off = false, lit = false;
    bool blurry = false;  // without sharp edges, so that more pixels gain nothing
    std::string svg;      // icons stand in it by name only, see Studio::withIcons
    std::string digest;   // changes with everything that the picture shows
};

// Copies an icon that art/icons lacks to `file`. False if there is none of that name.
using IconSource = std::function<bool(const std::string& name, const std::filesystem::path& file)>;

class Studio {
public:
    // `art` holds palette, looks/ and icons/.
    explicit Studio(const std::filesystem::path& art, IconSource moreIcons = {});

    // Safe to call from several threads.
    Drawing draw(const Order& order);
    std::string withIcons(const std::string& svg);

private:
    struct Icon {
        std::string body, digest;
        std::map<int, std::string> images;  // data URLs by size in pixels
    };

    const Template& look(std::string_view name) const;
    Icon* icon(const std::string& name);
    std::string iconImage(std::string_view nameAndSize);
    const Value* colour(std::string_view name) const;
    Values usualValues(const Order& order) const;
    Values readWords(const Order& order, const Template& look);

    std::filesystem::path art_;
    IconSource moreIcons_;
    std::map<std::string, Template, std::less<>> looks_;
    std::map<std::string, std::string, std::less<>> brokenLooks_;  // name and reason
    Values palette_;
    std::mutex iconLock_;
    std::map<std::string, Icon> icons_;
};

std::string readFile(const std::filesystem::path& path);
std::string digestOf(std::string_view text);
