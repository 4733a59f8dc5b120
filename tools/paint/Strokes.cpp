#include "Strokes.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "Render.h"

namespace {

struct Font {
    const char* family;
    bool bold;
};
constexpr Font displayFont = {"BM JUA", false}, otherFont = {"Noto Sans CJK JP", true};

// The display font has blanks where Kana (three bytes from E3 81 on) and Han (from E4 to E9) belong.
const Font& fontFor(std::string_view text) {
    for (std::size_t i = 0; i + 1 < text.size(); ++i) {
        const auto lead = static_cast<unsigned char>(text[i]), next = static_cast<unsigned char>(text[i + 1]);
        if ((lead == 0xE3 && next >= 0x81 && next <= 0x83) || (lead >= 0xE4 && lead <= 0xE9)) return otherFont;
    }
    return displayFont;
}

std::array<int, 3> channels(std::string_view colour) {
    std::array<int, 3> rgb{};
    bool good = colour.size() == 7 && colour[0] == '#';
    for (int i = 0; good && i < 3; ++i) {
        const char* digits = colour.data() + 1 + 2 * i;
        const auto read = std::from_chars(digits, digits + 2, rgb[i], 16);
        good = read.ec == std::errc{} && read.ptr == digits + 2;
    }
    if (!good) throw PaintError("\"" + std::string(colour) + "\" is no colour");
    return rgb;
}

std::string hex(const std::array<int, 3>& rgb) {
    char text[8];
    std::snprintf(text, sizeof text, "#%02x%02x%02x", rgb[0], rgb[1], rgb[2]);
    return text;
}

std::string mix(std::string_view from, std::string_view to, double amount) {
    const auto a = channels(from), b = channels(to);
    std::array<int, 3> mixed{};
    for (int i = 0; i < 3; ++i)
        mixed[i] = static_cast<int>(std::lround(a[i] + (b[i] - a[i]) * std::clamp(amount, 0., 1.)));
    return hex(mixed);
}

std::string number(double value) { return Value(value).text(); }

std::string escaped(std::string_view text) {
    std::string out;
    for (const char c : text) {
        if (c == '&')
            out += "&amp;";
        else if (c == '<')
            out += "&lt;";
        else
            out += c;
    }
    return out;
}

std::vector<std::string_view> linesOf(std::string_view text) {
    std::vector<std::string_view> lines;
    for (std::size_t start = 0;;) {
        const std::size_t bar = text.find('|', start);
        lines.push_back(text.substr(start, bar - start));
        if (bar == text.npos) return lines;
        start = bar + 1;
    }
}

// The k-th character of a text, counted from 0.
std::string character(std::string_view text, int k) {
    std::size_t at = 0;
    const auto next = [&] {
        std::size_t end = at + 1;
        while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
        return end;
    };
    while (k-- > 0 && at < text.size()) at = next();
    return at < text.size() ? std::string(text.substr(at, next() - at)) : "";
}

}  // namespace

std::string shade(std::string_view colour, double amount) {
    return amount >= 0 ? mix(colour, "#ffffff", amount) : mix(colour, "#000000", -amount);
}

double textWidth(std::string_view text, double size) {
    const Font& font = fontFor(text);
    const Surface paper(cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1));
    const Pen pen(cairo_create(paper.get()));
    cairo_select_font_face(pen.get(), font.family, CAIRO_FONT_SLANT_NORMAL,
                           font.bold ? CAIRO_FONT_WEIGHT_BOLD : CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(pen.get(), 100);
    double widest = 0;
    for (const std::string_view line : linesOf(text)) {
        cairo_text_extents_t extents;
        cairo_text_extents(pen.get(), std::string(line).c_str(), &extents);
        widest = std::max(widest, extents.x_advance * size / 100);
    }
    return widest;
}

std::string Strokes::gradient(std::string_view kind, std::span<const Value> colours) {
    std::string id = "g", stops;
    for (std::size_t i = 0; i < colours.size(); ++i) {
        const std::string colour = colours[i].text();
        const std::string plain = colour == "none" ? "#ffffff" : colour;
        id += kind[0] + (colour == "none" ? "0" + colours[i ? i - 1 : 1].text().substr(1) : colour.substr(1));
        stops += "<stop offset=\"" + number(double(i) / double(colours.size() - 1)) + "\" stop-color=\"" +
                 (colour == "none" ? colours[i ? i - 1 : 1].text() : plain) + "\"" +
                 (colour == "none" ? " stop-opacity=\"0\"" : "") + "/>";
    }
    if (definitions_.find("id=\"" + id + "\"") == std::string::npos)
        definitions_ += kind == "radial"
                            ? "<radialGradient id=\"" + id + "\">" + stops + "</radialGradient>"
                            : "<linearGradient id=\"" + id + "\" x2=\"" + (kind == "across" ? "1" : "0") + "\" y2=\"" +
                                  (kind == "across" ? "0" : "1") + "\">" + stops + "</linearGradient>";
    return "url(#" + id + ")";
}

// Studio puts the icon itself in the place of its name and size when the picture is painted.
std::string Strokes::icon(const std::string& name, double x, double y, double size) {
    if (!hasIcon_(name)) throw PaintError("there is no icon \"" + name + "\" in art/icons (see paint --icons)");
    return "<image x=\"" + number(x - size / 2) + "\" y=\"" + number(y - size / 2) + "\" width=\"" + number(size) +
           "\" height=\"" + number(size) + "\" href=\"\x01" + name + " " + number(size) + "\x02\"/>";
}

// The icon that the book line names, as the line wants it: tinted, turned, with a second icon at its corner.
std::string Strokes::lineIcon(double x, double y, double size) {
    const std::string name = values_.at("icon").text();
    if (name.empty()) return "";
    const auto option = [&](const char* key) { return values_.at(key); };
    std::string wrap;
    if (option("turn") || option("flip") || option("zoom").number() != 1) {
        const double zoom = option("zoom").number();
        wrap = " transform=\"translate(" + number(x) + " " + number(y) + ") rotate(" + option("turn").text() +
               ") scale(" + number(option("flip") ? -zoom : zoom) + " " + number(zoom) + ") translate(" + number(-x) +
               " " + number(-y) + ")\"";
    }
    if (const Value tint = option("tint")) {
        const auto rgb = channels(tint.text());
        // rows r g b of a grey that takes the colour, then alpha
        const auto row = [&](int i) {
            const double scale = .12 + .95 * rgb[i] / 255;
            return number(.40 * scale) + " " + number(.56 * scale) + " " + number(.18 * scale) + " 0 0.02 ";
        };
        const std::string id = "t" + tint.text().substr(1);
        if (definitions_.find("id=\"" + id + "\"") == std::string::npos)
            definitions_ += "<filter id=\"" + id + "\" color-interpolation-filters=\"sRGB\"><feColorMatrix values=\"" +
                            row(0) + row(1) + row(2) + "0 0 0 1 0\"/></filter>";
        wrap += " filter=\"url(#" + id + ")\"";
    } else if (const Value hue = option("hue")) {
        const std::string id = "h" + hue.text();
        if (definitions_.find("id=\"" + id + "\"") == std::string::npos)
            definitions_ += "<filter id=\"" + id +
                            "\" color-interpolation-filters=\"sRGB\"><feColorMatrix type=\"hueRotate\" values=\"" +
                            hue.text() + "\"/></filter>";
        wrap += " filter=\"url(#" + id + ")\"";
    }
    std::string out = "<g" + wrap + ">";
    const int count = static_cast<int>(option("count").number());
    if (count <= 1) {
        out += icon(name, x, y, size);
    } else {
        const double each = size * (count == 2 ? .68 : .6);
        for (int i = 0; i < std::min(count, 3); ++i) {
            static constexpr double places[2][3][2] = {{{-.17, -.12}, {.17, .13}, {}},
                                                       {{0, -.2}, {-.2, .17}, {.2, .18}}};
            const auto& at = places[count == 2 ? 0 : 1][i];
            out += icon(name, x + at[0] * size, y + at[1] * size, each);
        }
    }
    out += "</g>";
    if (const std::string second = values_.at("icon2").text(); !second.empty())
        out += icon(second, x + size * .29, y + size * .28, size * .5);
    return out;
}

// caption(text, x, y, size, fill, outline, anchor, room): centred at (x, y); | starts a new line; shrinks to the room.
std::string Strokes::caption(std::span<const Value> arguments) {
    const auto given = [&](std::size_t i, Value otherwise) { return i < arguments.size() ? arguments[i] : otherwise; };
    const std::string text = arguments[0].text();
    if (text.empty()) return "";
    const double x = arguments[1].number(), room = given(7, 0).number(), width = textWidth(text, 1);
    double size = arguments[3].number();
    if (room > 0 && width * size > room) size = room / width;
    const std::string fill = given(4, std::string("#ffffff")).text(), anchor = given(6, std::string("middle")).text();
    const double outline = given(5, 0).number();
    const auto lines = linesOf(text);
    const Font& font = fontFor(text);
    double y = arguments[2].number() + size * .295 - size * .56 * double(lines.size() - 1);
    std::string out;
    for (const std::string_view line : lines) {
        const std::string common = "<text x=\"" + number(x) + "\" y=\"" + number(y) + "\" font-family=\"" +
                                   font.family + (font.bold ? "\" font-weight=\"bold" : "") + "\" font-size=\"" +
                                   number(size) + "\" text-anchor=\"" + anchor + "\" ";
        const std::string marks = ">" + escaped(line) + "</text>";
        if (outline > 0)
            out += common + "fill=\"none\" stroke=\"" + values_.at("edge").text() +
                   "\" stroke-linejoin=\"round\" stroke-width=\"" + number(outline) + "\"" + marks;
        out += common + "fill=\"" + fill + "\"" + marks;
        y += size * 1.12;
    }
    return out;
}

Value Strokes::call(std::string_view function, std::span<const Value> arguments) {
    const auto need = [&](std::size_t least, std::size_t most) {
        if (arguments.size() < least || arguments.size() > most)
            throw PaintError(std::string(function) + "() takes " + std::to_string(least) + " to " +
                             std::to_string(most) + " values");
    };
    const auto at = [&](std::size_t i) { return arguments[i].number(); };
    const auto word = [&](std::size_t i) { return arguments[i].text(); };

    if (function == "shade") return need(2, 2), shade(word(0), at(1));
    if (function == "mix") return need(3, 3), mix(word(0), word(1), at(2));
    if (function == "down" || function == "across" || function == "radial")
        return need(2, 5), gradient(function, arguments);
    if (function == "gloss") {  // light from above on one colour
        need(1, 1);
        const Value pair[] = {shade(word(0), .14), shade(word(0), -.05)};
        return gradient("down", pair);
    }
    if (function == "caption") return need(4, 8), caption(arguments);
    if (function == "measure") return need(2, 2), textWidth(word(0), at(1));
    if (function == "lines") return need(1, 1), double(linesOf(word(0)).size());
    if (function == "letter") return need(2, 2), character(word(0), static_cast<int>(at(1)));
    if (function == "icon") return need(4, 4), icon(word(0), at(1), at(2), at(3));
    if (function == "art") return need(3, 3), lineIcon(at(0), at(1), at(2));

    if (function == "min") return need(2, 2), std::min(at(0), at(1));
    if (function == "max") return need(2, 2), std::max(at(0), at(1));
    if (function == "abs") return need(1, 1), std::abs(at(0));
    if (function == "floor") return need(1, 1), std::floor(at(0));
    if (function == "sqrt") return need(1, 1), std::sqrt(at(0));
    if (function == "sin") return need(1, 1), std::sin(at(0) * M_PI / 180);
    if (function == "cos") return need(1, 1), std::cos(at(0) * M_PI / 180);
    if (function == "chance") {  // 0 to 1, always the same for the same number: for scattered things
        need(1, 1);
        const double wave = std::sin(at(0) * 12.9898 + 4.1414) * 43758.5453;
        return wave - std::floor(wave);
    }

    if (function == "place")
        return need(5, 5), furniture_.place(at(0), at(1), at(2), at(3), static_cast<int>(at(4))), std::string();
    if (function == "box")
        return need(7, 7), furniture_.box(at(0), at(1), at(2), at(3), at(4), at(5), word(6)), std::string();
    if (function == "drum")
        return need(6, 6), furniture_.drum(at(0), at(1), at(2), at(3), at(4), word(5)), std::string();
    if (function == "stand") {  // stand(icon, m, n, z, size)
        need(5, 5);
        const std::string marks =
            word(0) == "art" ? lineIcon(0, -at(4) * .42, at(4)) : icon(word(0), 0, -at(4) * .42, at(4));
        return furniture_.stand(at(1), at(2), at(3), at(4), marks), std::string();
    }
    if (function == "px") return need(2, 2), furniture_.x(at(0), at(1));
    if (function == "py") return need(3, 3), furniture_.y(at(0), at(1), at(2));
    if (function == "finish") return furniture_.finish();
    throw PaintError("there is no function " + std::string(function) + "()");
}
