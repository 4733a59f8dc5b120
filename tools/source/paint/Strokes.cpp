#include "Strokes.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <mutex>
#include <numeric>

#include "Forms.h"
#include "Render.h"
#include "engine/text/Reading.h"

namespace {

struct Font {
    const char* family;
    bool bold;
    double middle;                 // how high the middle of a letter is above the baseline, as a share of the size
    double thicken = 0;            // how much its strokes are thickened, as a share of the size
    double scale = 1, closer = 0;  // scales and tightens its letters, so that texts are as wide as in the first font
};
constexpr Font displayFont = {"BM JUA", false, .295, .022},
               readingFont = {"NanumSquareRound", true, .3, .03, .93, .035},
               japaneseFont = {"MotoyaLMaru", false, .375, .05}, chineseFont = {"Noto Sans CJK SC", true, .38};

// As shares of the text's size:
constexpr double air = .03,  // the gap between letters
    airOutlined = .06,       // the gap between outlined letters
    space = .33;             // the width of a space

// Returns the font for a text. The display font has only blanks for Kana (three bytes from E3 81 on) and Han (from E4
// to E9).
const Font& fontFor(std::string_view text, std::string_view language) {
    for (std::size_t i = 0; i + 1 < text.size(); ++i) {
        const auto lead = static_cast<unsigned char>(text[i]), next = static_cast<unsigned char>(text[i + 1]);
        if ((lead == 0xE3 && next >= 0x81 && next <= 0x83) || (lead >= 0xE4 && lead <= 0xE9))
            return language == "zh_CN" ? chineseFont : japaneseFont;
    }
    return displayFont;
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

std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t start = 0;;) {
        const std::size_t end = text.find(separator, start);
        pieces.push_back(text.substr(start, end - start));
        if (end == text.npos) return pieces;
        start = end + 1;
    }
}

std::vector<std::string_view> linesOf(std::string_view text) { return split(text, '|'); }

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

// Lets only one thread at a time measure letters: Cairo 1.16 can abort when a thread releases a font at the moment in
// which another thread begins to use it.
std::mutex measuring;

Pen penOf(const Surface& paper, const Font& font, double size) {
    Pen pen(cairo_create(paper.get()));
    cairo_select_font_face(pen.get(), font.family, CAIRO_FONT_SLANT_NORMAL,
                           font.bold ? CAIRO_FONT_WEIGHT_BOLD : CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(pen.get(), size);
    return pen;
}

double advanceOf(std::string_view line, const Font& font) {
    const std::lock_guard guard(measuring);
    const Surface paper(cairo_image_surface_create(CAIRO_FORMAT_A8, 1, 1));
    const Pen pen = penOf(paper, font, 100);
    cairo_text_extents_t extents;
    cairo_text_extents(pen.get(), std::string(line).c_str(), &extents);
    return extents.x_advance / 100 * font.scale;
}

// The share of its square that a letter fills.
double inkOf(const std::string& letter, const Font& font) {
    constexpr int side = 64;
    const std::lock_guard guard(measuring);
    const Surface paper(cairo_image_surface_create(CAIRO_FORMAT_A8, side, side));
    const Pen pen = penOf(paper, font, side);
    cairo_move_to(pen.get(), 0, side * (.5 + font.middle));
    cairo_show_text(pen.get(), letter.c_str());
    cairo_surface_flush(paper.get());
    const unsigned char* pixels = cairo_image_surface_get_data(paper.get());
    const int row = cairo_image_surface_get_stride(paper.get());
    double ink = 0;
    for (int y = 0; y < side; ++y) ink = std::accumulate(pixels + y * row, pixels + y * row + side, ink);
    return ink / (255. * side * side);
}

// A word, letter by letter. Letters with many strokes, such as 量, aren't thickened, as they would run into one blot.
struct Letters {
    std::string plain, fine;  // for the outline; for the fill, each letter with its own weight
};
Letters lettersOf(std::string_view word, const Font& font, double size, double spacing, double x, double y) {
    Letters out;
    for (int k = 0;; ++k) {
        const std::string letter = character(word, k);
        if (letter.empty()) return out;
        const std::string start = "<text x='" + number(x) + "' y='" + number(y) + "'",
                          end = ">" + escaped(letter) + "</text>";
        const double share = letter.size() < 3 ? 1 : std::clamp((.48 - inkOf(letter, font)) / .12, 0., 1.);
        out.plain += start + end;
        out.fine += start + " stroke-width='" + number(size * font.thicken * share) + "'" + end;
        x += (advanceOf(letter, font) + spacing) * size;
    }
}

// A line of text at size 1: its words, each with the position where it starts.
struct SetLine {
    std::vector<std::pair<std::string_view, double>> words;
    double width = 0;
};

SetLine set(std::string_view line, const Font& font, double spacing) {
    SetLine result;
    for (const std::string_view word : split(line, ' ')) {
        if (!result.words.empty()) result.width += space + spacing;
        result.words.emplace_back(word, result.width);
        const auto letters = std::ranges::count_if(word, [](char c) { return (c & 0xC0) != 0x80; });
        result.width += advanceOf(word, font) + double(letters) * spacing;
    }
    result.width = std::max(0., result.width - spacing);
    return result;
}

double widthOf(std::string_view text, const Font& font, double spacing) {
    double widest = 0;
    for (const std::string_view line : linesOf(text)) widest = std::max(widest, set(line, font, spacing).width);
    return widest;
}

// An outline around the shape, which is thicker on the side away from the light.
std::string contour(const std::string& path, const std::string& colour, double weight) {
    return "<path d='" + path + "' transform='translate(" + number(weight * .12) + " " + number(weight * .22) +
           ")' fill='" + colour + "' stroke='" + colour + "' stroke-linejoin='round' stroke-width='" +
           number(weight * 2) + "'/>";
}

bool isDark(std::string_view colour) {
    if (colour.size() != 7 || colour[0] != '#') return false;
    const auto [red, green, blue] = channels(colour);
    return 3 * red + 6 * green + blue < 1150;
}

std::string thinInk(const std::string& colour) {
    if (!colour.starts_with('#')) return colour;  // a gradient
    const auto [red, green, blue] = channels(colour);
    return shade(colour, engine::reading::darker(red, green, blue) - 1);
}

}  // namespace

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

std::string shade(std::string_view colour, double amount) {
    return amount >= 0 ? mix(colour, "#ffffff", amount) : mix(colour, "#000000", -amount);
}

// Darkens weak channels more than strong ones, like a second coat of paint.
std::string deep(std::string_view colour, double amount) {
    auto rgb = channels(colour);
    for (int& channel : rgb)
        channel = int(std::lround(255 * std::pow(channel / 255., 1 + 1.6 * amount) * (1 - .55 * amount)));
    return hex(rgb);
}

double Strokes::textWidth(std::string_view text, double size) const {
    return widthOf(text, fontFor(text, values_.at("language").text()), airOutlined) * size;
}

void Strokes::define(const std::string& id, std::string_view element, const std::string& rest) {
    const std::string start = "<" + std::string(element) + " id='" + id + "' ";
    if (definitions_.find(start) == definitions_.npos) definitions_ += start + rest + "</" + std::string(element) + ">";
}

// Returns a gradient of the colours. "none" among them stands for its neighbour, but wholly transparent.
std::string Strokes::gradient(std::string_view direction, std::span<const Value> colours) {
    std::string id(direction), stops;
    for (std::size_t i = 0; i < colours.size(); ++i) {
        const bool clear = colours[i].text() == "none";
        const std::string colour = colours[clear ? (i ? i - 1 : 1) : i].text();
        id += (clear ? "0" : "-") + colour.substr(1);
        stops += "<stop offset='" + number(double(i) / double(colours.size() - 1)) + "' stop-color='" + colour +
                 (clear ? "' stop-opacity='0" : "") + "'/>";
    }
    if (direction == "radial") define(id, "radialGradient", ">" + stops);
    if (direction == "across") define(id, "linearGradient", ">" + stops);
    if (direction == "down") define(id, "linearGradient", "x2='0' y2='1'>" + stops);
    return "url(#" + id + ")";
}

std::string Strokes::clip(const std::string& path) {
    const std::string id = "inside" + std::to_string(clips_.emplace(path, clips_.size()).first->second);
    define(id, "clipPath", "><path d='" + path + "'/>");
    return "url(#" + id + ")";
}

// Gives a shape depth: the strip that it would uncover if it moved towards the light is shaded, and the strip on the
// opposite side is lit.
std::string Strokes::relief(const std::string& path, double depth) {
    if (depth == 0) return "";
    const auto uncovered = [&](double x, double y, const char* paint) {
        return "<path transform='translate(" + number(x) + " " + number(y) + ")' d='M-999 -999H999V999H-999z" + path +
               "' " + paint + "/>";
    };
    const double rim = std::min(2.4, std::abs(depth) * .4);
    return "<g clip-path='" + clip(path) + "' fill-rule='evenodd' stroke='none'>" +
           uncovered(-depth, -std::abs(depth) * .7, "fill='#9c3f2e' opacity='.19'") +
           uncovered(std::copysign(rim, depth), rim, "fill='#fffbe8' opacity='.36'") + "</g>";
}

// Writes only the icon's name and size. Studio::withIcons() puts the icon itself there when the picture is painted.
std::string Strokes::icon(const std::string& name, double x, double y, double size) {
    if (!hasIcon_(name)) throw PaintError("there is no icon \"" + name + "\" in art/icons (see paint --icons)");
    return "<image x='" + number(x - size / 2) + "' y='" + number(y - size / 2) + "' width='" + number(size) +
           "' height='" + number(size) + "' href='\x01" + name + " " + number(size) + "\x02'/>";
}

// Attributes that turn, mirror, enlarge and tint the line's icon about its centre.
std::string Strokes::iconChanges(double x, double y) {
    const auto option = [&](const char* key) { return values_.at(key); };
    const std::string matrix = " color-interpolation-filters='sRGB'><feColorMatrix ";
    std::string changes;
    if (option("turn") || option("flip") || option("zoom").number() != 1) {
        const double zoom = option("zoom").number();
        changes = " transform='translate(" + number(x) + " " + number(y) + ") rotate(" + option("turn").text() +
                  ") scale(" + number(option("flip") ? -zoom : zoom) + " " + number(zoom) + ") translate(" +
                  number(-x) + " " + number(-y) + ")'";
    }
    if (const Value tint = option("tint")) {
        std::string rows;  // of a colour matrix that turns the icon grey and then tints it
        for (const int channel : channels(tint.text())) {
            const double strength = .12 + .95 * channel / 255;
            for (const double part : {.40, .56, .18}) rows += number(part * strength) + " ";
            rows += "0 0.02 ";
        }
        const std::string id = "tint" + tint.text().substr(1);
        define(id, "filter", matrix + "values='" + rows + "0 0 0 1 0'/>");
        changes += " filter='url(#" + id + ")'";
    } else if (const Value hue = option("hue")) {
        const std::string id = "hue" + hue.text();
        define(id, "filter", matrix + "type='hueRotate' values='" + hue.text() + "'/>");
        changes += " filter='url(#" + id + ")'";
    }
    return changes;
}

// Draws the icon that the book line names, with the line's options. A second icon is drawn small at its corner.
std::string Strokes::lineIcon(double x, double y, double size) {
    const std::string name = values_.at("icon").text(), second = values_.at("icon2").text();
    if (name.empty()) return "";
    struct Place {
        double x, y, size;
    };
    static constexpr Place one[] = {{0, 0, 1}}, two[] = {{-.17, -.12, .68}, {.17, .13, .68}},
                           three[] = {{0, -.2, .6}, {-.2, .17, .6}, {.2, .18, .6}};
    const double count = values_.at("count").number();
    const std::span<const Place> places = count < 2   ? std::span<const Place>(one)
                                          : count < 3 ? std::span<const Place>(two)
                                                      : three;
    std::string out = "<g" + iconChanges(x, y) + ">";
    for (const Place& place : places) out += icon(name, x + place.x * size, y + place.y * size, place.size * size);
    out += "</g>";
    if (!second.empty()) out += icon(second, x + size * .29, y + size * .28, size * .5);
    return out;
}

std::string Strokes::caption(std::span<const Value> arguments) {
    const auto given = [&](std::size_t i, const Value& otherwise) {
        return i < arguments.size() ? arguments[i] : otherwise;
    };
    const std::string text = arguments[0].text();
    if (text.empty()) return "";
    std::string fill = given(4, std::string("#ffffff")).text();
    const std::string edge = values_.at("edge").text(), language = values_.at("language").text();
    const std::string anchor = given(6, std::string("middle")).text();
    const double outline = isDark(fill) && isDark(edge) ? 0 : given(5, 0.).number(), room = given(7, 0.).number();
    double size = arguments[3].number();
    const bool isBold = given(5, 0.).number() > 0 || (values_.contains("bold") && values_.at("bold"));
    const bool isThin = language.empty() && !isBold && size < engine::reading::smallestSign;
    if (isThin) fill = thinInk(fill);
    const Font& sign = fontFor(text, language);
    const Font& font = isThin && &sign == &displayFont && engine::reading::hasWords(text) ? readingFont : sign;
    const double spacing = (outline > 0 ? airOutlined : air) - font.closer, width = widthOf(text, font, spacing);
    if (room > 0 && width * size > room) size = room / width;

    const auto lines = linesOf(text);
    double y = arguments[2].number() + size * font.middle - size * .56 * double(lines.size() - 1);
    std::string words, fineWords;
    for (const std::string_view line : lines) {
        const SetLine placed = set(line, font, spacing);
        const double left = arguments[1].number() - placed.width * size *
                                                        (anchor == "start" ? 0
                                                         : anchor == "end" ? 1
                                                                           : .5);
        for (const auto& [word, x] : placed.words) {
            if (&font == &japaneseFont) {
                const Letters letters = lettersOf(word, font, size, spacing, left + x * size, y);
                words += letters.plain;
                fineWords += letters.fine;
            } else {
                words += "<text x='" + number(left + x * size) + "' y='" + number(y) + "'>" + escaped(word) + "</text>";
            }
        }
        y += size * 1.12;
    }
    std::string out = std::string("<g font-family='") + font.family + (font.bold ? "' font-weight='bold" : "") +
                      "' font-size='" + number(size * font.scale) + "' letter-spacing='" + number(size * spacing) +
                      "'>";
    if (outline > 0)
        out += "<g fill='none' stroke='" + edge + "' stroke-linejoin='round' stroke-width='" +
               number(outline + size * font.thicken) + "'>" + words + "</g>";
    const std::string stroke =
        font.thicken > 0 ? fill + "' stroke-linejoin='round' stroke-width='" + number(size * font.thicken) : "none";
    return out + "<g stroke='" + stroke + "' fill='" + fill + "'>" + (fineWords.empty() ? words : fineWords) +
           "</g></g>";
}

// A function that looks can call. Positions are centres. The size of an icon is that of its square.
struct Strokes::Function {
    std::string_view name;
    std::size_t least, most;  // arguments
    Value (*run)(Strokes&, const Arguments&);
};

const Strokes::Function Strokes::functions[] = {
    // colours: shade(colour, -1 to 1), mix(one, other, 0 to 1); fills that run from colour to colour
    {"shade", 2, 2, [](Strokes&, const Arguments& a) -> Value { return shade(a.text(0), a[1]); }},
    {"mix", 3, 3, [](Strokes&, const Arguments& a) -> Value { return mix(a.text(0), a.text(1), a[2]); }},
    {"down", 2, 5, [](Strokes& s, const Arguments& a) -> Value { return s.gradient("down", a.values); }},
    {"across", 2, 5, [](Strokes& s, const Arguments& a) -> Value { return s.gradient("across", a.values); }},
    {"radial", 2, 5, [](Strokes& s, const Arguments& a) -> Value { return s.gradient("radial", a.values); }},
    {"deep", 2, 2,  // a shade that stays colourful: deep(colour, 0 to 1)
     [](Strokes&, const Arguments& a) -> Value { return deep(a.text(0), a[1]); }},
    {"gloss", 1, 1,  // light from above on one colour
     [](Strokes& s, const Arguments& a) -> Value {
         const Value pair[] = {shade(a.text(0), .2), deep(a.text(0), .1)};
         return s.gradient("down", pair);
     }},

    // texts: caption(text, x, y, size, fill, outline, anchor, room) shrinks to its room; | starts a new line
    {"caption", 4, 8, [](Strokes& s, const Arguments& a) -> Value { return s.caption(a.values); }},
    {"measure", 2, 2, [](Strokes& s, const Arguments& a) -> Value { return s.textWidth(a.text(0), a[1]); }},
    {"lines", 1, 1, [](Strokes&, const Arguments& a) -> Value { return double(linesOf(a.text(0)).size()); }},
    {"letter", 2, 2, [](Strokes&, const Arguments& a) -> Value { return character(a.text(0), int(a[1])); }},

    // icons: a named one, or the one of the book line
    {"icon", 4, 4, [](Strokes& s, const Arguments& a) -> Value { return s.icon(a.text(0), a[1], a[2], a[3]); }},
    {"art", 3, 3, [](Strokes& s, const Arguments& a) -> Value { return s.lineIcon(a[0], a[1], a[2]); }},

    // numbers; angles in degrees; chance(n) is 0 to 1 and always the same for the same n
    {"min", 2, 2, [](Strokes&, const Arguments& a) -> Value { return std::min(a[0], a[1]); }},
    {"max", 2, 2, [](Strokes&, const Arguments& a) -> Value { return std::max(a[0], a[1]); }},
    {"abs", 1, 1, [](Strokes&, const Arguments& a) -> Value { return std::abs(a[0]); }},
    {"floor", 1, 1, [](Strokes&, const Arguments& a) -> Value { return std::floor(a[0]); }},
    {"sqrt", 1, 1, [](Strokes&, const Arguments& a) -> Value { return std::sqrt(a[0]); }},
    {"sin", 1, 1, [](Strokes&, const Arguments& a) -> Value { return std::sin(a[0] * M_PI / 180); }},
    {"cos", 1, 1, [](Strokes&, const Arguments& a) -> Value { return std::cos(a[0] * M_PI / 180); }},
    {"chance", 1, 1,
     [](Strokes&, const Arguments& a) -> Value {
         const double wave = std::sin(a[0] * 12.9898 + 4.1414) * 43758.5453;
         return wave - std::floor(wave);
     }},

    // path data for figures, see Forms.h: limb(spine, from, to, grow, ease); spine() joins numbers to such a text
    {"curve", 1, 1, [](Strokes&, const Arguments& a) -> Value { return curveOf(a.text(0)); }},
    {"twin", 2, 2, [](Strokes&, const Arguments& a) -> Value { return twinOf(a.text(0), a[1]); }},
    {"limb", 3, 5,
     [](Strokes&, const Arguments& a) -> Value {
         return limbOf(a.text(0), {a[1], a[2], a.values.size() > 3 ? a[3] : 0, a.values.size() > 4 ? a[4] : 0});
     }},
    {"along", 2, 2, [](Strokes&, const Arguments& a) -> Value { return placeAlong(a.text(0), a[1]); }},
    {"spine", 6, 12,
     [](Strokes&, const Arguments& a) -> Value {
         std::string text;
         for (const Value& value : a.values) text += value.text() + " ";
         return text;
     }},

    // from path data: a clip-path; an outline; shade and light (a depth below 0 if the shape is mirrored); all in one
    {"inside", 1, 1, [](Strokes& s, const Arguments& a) -> Value { return s.clip(a.text(0)); }},
    {"contour", 3, 3, [](Strokes&, const Arguments& a) -> Value { return contour(a.text(0), a.text(1), a[2]); }},
    {"relief", 2, 2, [](Strokes& s, const Arguments& a) -> Value { return s.relief(a.text(0), a[1]); }},
    {"form", 5, 5,  // path, fill, outline, its weight, depth
     [](Strokes& s, const Arguments& a) -> Value {
         return contour(a.text(0), a.text(2), a[3]) + "<path d='" + a.text(0) + "' fill='" + a.text(1) +
                "' stroke='none'/>" + s.relief(a.text(0), a[4]);
     }},

    // furniture: place(x, y, wide, long, direction), then pieces by cell (m, n) and height z, then finish()
    {"place", 5, 5,
     [](Strokes& s, const Arguments& a) -> Value {
         s.furniture_.place(a[0], a[1], a[2], a[3], int(a[4]));
         return std::string();
     }},
    {"box", 7, 7,  // m, n, sides a and b, z, height, colour
     [](Strokes& s, const Arguments& a) -> Value {
         s.furniture_.box(a[0], a[1], a[2], a[3], a[4], a[5], a.text(6));
         return std::string();
     }},
    {"drum", 6, 6,  // m, n, radius, z, height, colour
     [](Strokes& s, const Arguments& a) -> Value {
         s.furniture_.drum(a[0], a[1], a[2], a[3], a[4], a.text(5));
         return std::string();
     }},
    {"stand", 5, 5,  // icon or 'art', m, n, z, size
     [](Strokes& s, const Arguments& a) -> Value {
         const double size = a[4], middle = -size * .42;
         s.furniture_.stand(a[1], a[2], a[3], size,
                            a.text(0) == "art" ? s.lineIcon(0, middle, size) : s.icon(a.text(0), 0, middle, size));
         return std::string();
     }},
    {"px", 2, 2, [](Strokes& s, const Arguments& a) -> Value { return s.furniture_.x(a[0], a[1]); }},
    {"py", 3, 3, [](Strokes& s, const Arguments& a) -> Value { return s.furniture_.y(a[0], a[1], a[2]); }},
    {"finish", 0, 0, [](Strokes& s, const Arguments&) -> Value { return s.furniture_.finish(); }},
};

Value Strokes::call(std::string_view name, std::span<const Value> arguments) {
    const auto function = std::ranges::find(functions, name, &Function::name);
    if (function == std::end(functions)) throw PaintError("there is no function " + std::string(name) + "()");
    if (arguments.size() < function->least || arguments.size() > function->most)
        throw PaintError(std::string(name) + "() takes " + std::to_string(function->least) + " to " +
                         std::to_string(function->most) + " values");
    return function->run(*this, {arguments});
}
