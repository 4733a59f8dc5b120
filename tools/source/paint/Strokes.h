// The functions that looks call: colours, gradients, captions, icons and furniture.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "Furniture.h"
#include "Template.h"

// Collects the gradients, clips and furniture of one picture while its look is written.
class Strokes {
public:
    Strokes(Values& values, std::function<bool(const std::string&)> hasIcon)
        : values_(values), hasIcon_(std::move(hasIcon)) {}

    Value call(std::string_view function, std::span<const Value> arguments);
    // Gradients and filters that the picture uses.
    const std::string& definitions() const { return definitions_; }

private:
    struct Arguments {
        std::span<const Value> values;
        double operator[](std::size_t i) const { return values[i].number(); }
        std::string text(std::size_t i) const { return values[i].text(); }
    };
    struct Function;
    static const Function functions[];

    void define(const std::string& id, std::string_view element, const std::string& rest);
    std::string gradient(std::string_view direction, std::span<const Value> colours);
    std::string clip(const std::string& path);
    std::string relief(const std::string& path, double depth);
    std::string icon(const std::string& name, double x, double y, double size);
    std::string iconChanges(double x, double y);
    std::string lineIcon(double x, double y, double size);
    std::string caption(std::span<const Value> arguments);
    double textWidth(std::string_view text, double size) const;

    Values& values_;
    std::function<bool(const std::string&)> hasIcon_;
    std::string definitions_;
    std::map<std::string, std::size_t> clips_;  // the number of each clip, by path
    Furniture furniture_;
};

// Red, green and blue of "#rrggbb".
std::array<int, 3> channels(std::string_view colour);
// Returns the colour made lighter by amounts above 0 (1 is white), or darker by amounts below (-1 is black).
std::string shade(std::string_view colour, double amount);
// Returns the colour darkened by `amount`, from 0 to 1, without turning it grey.
std::string deep(std::string_view colour, double amount);
