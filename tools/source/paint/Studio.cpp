#include "Studio.h"

#include <openssl/evp.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <sstream>

#include "Inking.h"
#include "Render.h"
#include "Strokes.h"

namespace fs = std::filesystem;
using namespace std::string_literals;

namespace {

const std::string svgStart = "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink'";

}  // namespace

std::string readFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    if (!in) throw PaintError(path.string() + " can't be read");
    std::ostringstream text;
    text << in.rdbuf();
    return std::move(text).str();
}

std::string digestOf(std::string_view text) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(text.data(), text.size(), bytes, &length, EVP_sha1(), nullptr);
    std::string digits;
    for (unsigned i = 0; i < 10; ++i) {
        static constexpr char alphabet[] = "0123456789abcdef";
        digits += {alphabet[bytes[i] >> 4], alphabet[bytes[i] & 15]};
    }
    return digits;
}

Studio::Studio(const fs::path& art, IconSource moreIcons) : art_(art), moreIcons_(std::move(moreIcons)) {
    std::istringstream palette(readFile(art / "palette"));
    for (std::string line; std::getline(palette, line);) {
        std::istringstream words(line);
        std::string name, colour;
        if (words >> name >> colour && name[0] != '#') palette_.insert_or_assign(name, colour);
    }
    for (const auto& file : fs::directory_iterator(art / "looks")) {
        if (file.path().extension() != ".svg") continue;
        const std::string name = file.path().stem();
        try {
            looks_.emplace(name, Template(readFile(file.path())));
        } catch (const PaintError& error) {
            brokenLooks_.emplace(name, error.what());
        }
    }
}

const Template& Studio::look(std::string_view name) const {
    if (const auto found = looks_.find(name); found != looks_.end()) return found->second;
    if (const auto broken = brokenLooks_.find(name); broken != brokenLooks_.end())
        throw PaintError("look " + broken->first + ": " + broken->second);
    throw PaintError("there is no look \"" + std::string(name) + "\"");
}

Studio::Icon* Studio::icon(const std::string& name) {
    const std::lock_guard guard(iconLock_);
    if (const auto known = icons_.find(name); known != icons_.end())
        return known->second.body.empty() ? nullptr : &known->second;
    Icon& icon = icons_[name];
    const fs::path file = art_ / "icons" / (name + ".svg");
    if (name.find('/') != name.npos) return nullptr;
    if (!fs::exists(file) && !(moreIcons_ && moreIcons_(name, file))) return nullptr;
    icon.body = readFile(file);
    icon.digest = digestOf(icon.body);
    return &icon;
}

namespace {

std::string unquoted(const std::string& word) {
    return word.size() > 1 && word[0] == '"' ? word.substr(1, word.size() - 2) : word;
}

Value numberOrText(const std::string& word) {
    double number = 0;
    const auto read = std::from_chars(word.data(), word.data() + word.size(), number);
    return read.ec == std::errc{} && read.ptr == word.data() + word.size() ? Value(number) : Value(word);
}

// The first colour of a line is called colour, the second colour2.
std::string numbered(const char* name, int& count) { return ++count == 1 ? name : name + std::to_string(count); }

}  // namespace

const Value* Studio::colour(std::string_view name) const {
    const auto found = palette_.find(name);
    return found == palette_.end() ? nullptr : &found->second;
}

// The values that every look has before the words of the line are read. Looks that choose their own size read w0 and
// h0, the size in the book; 0 if it gives none.
Values Studio::usualValues(const Order& order) const {
    Values values{{"lit", 0.},
                  {"off", 0.},
                  {"on", 0.},
                  {"turn", 0.},
                  {"flip", 0.},
                  {"hue", 0.},
                  {"tint", 0.},
                  {"zoom", 1.},
                  {"count", 1.},
                  {"text", ""s},
                  {"language", order.language},
                  {"icon", ""s},
                  {"icon2", ""s},
                  {"edge", palette_.at("ink")},
                  {"w0", order.width},
                  {"h0", order.height}};
    if (order.width > 0) values.emplace("w", order.width);
    if (order.height > 0) values.emplace("h", order.height);
    return values;
}

Values Studio::readWords(const Order& order, const Template& look) {
    Values values = usualValues(order);
    const auto isOption = [&](const std::string& word) { return values.contains(word) || look.hasOption(word); };
    for (const auto* words : {&order.shared, &order.own}) {
        int colours = 0, icons = 0;
        bool iconNext = false;
        for (const std::string& word : *words) {
            const std::size_t equals = word.find('=');
            if (word[0] == '"') {
                values.insert_or_assign("text", unquoted(word));
            } else if (equals != word.npos) {
                const std::string name = word.substr(0, equals), value = unquoted(word.substr(equals + 1));
                if (!isOption(name)) throw PaintError("look " + order.look + " has no option \"" + name + "\"");
                const Value* named = name == "tint" || name == "edge" ? colour(value) : nullptr;
                values.insert_or_assign(name, named ? *named : numberOrText(value));
            } else if (word == "icon") {
                iconNext = true;
            } else if (!iconNext && isOption(word)) {
                values.insert_or_assign(word, 1.);
            } else if (const Value* named = colour(word); !iconNext && (named || word[0] == '#')) {
                values.insert_or_assign(numbered("colour", colours), named ? *named : Value(word));
            } else if (icon(word)) {
                values.insert_or_assign(numbered("icon", icons), word);
                iconNext = false;
            } else {
                throw PaintError("\"" + word + "\" is no colour, no icon and no option of look " + order.look);
            }
        }
    }
    return values;
}

Drawing Studio::draw(const Order& order) {
    const Template& wanted = look(order.look);
    Values values = readWords(order, wanted);
    std::string icons;
    Strokes strokes(values, [&](const std::string& name) {
        const Icon* found = icon(name);
        if (found) icons += found->digest;
        return found != nullptr;
    });
    const Surroundings around{
        [&](std::string_view function, std::span<const Value> arguments) { return strokes.call(function, arguments); },
        [&](std::string_view name) { return colour(name); },
        [&](std::string_view name) -> const Template& { return look(name); }};
    std::string marks;
    wanted.write(marks, values, around);

    const auto side = [&](const char* name) {
        if (!values.contains(name)) throw PaintError("look " + order.look + " needs a size");
        const int pixels = static_cast<int>(std::ceil(values.at(name).number() - .01));
        if (pixels < 1 || pixels > 4096) throw PaintError("a side would be " + std::to_string(pixels) + " long");
        return pixels;
    };
    Drawing drawing{
        .width = side("w"), .height = side("h"), .off = bool(values.at("off")), .lit = bool(values.at("lit"))};
    drawing.blurry = values.contains("blurry") && values.at("blurry");
    drawing.svg = svgStart + " viewBox='0 0 " + std::to_string(drawing.width) + " " + std::to_string(drawing.height) +
                  "'><defs>" + strokes.definitions() + "</defs>" + marks + "</svg>";
    drawing.digest = digestOf(drawing.svg + icons + (drawing.off ? "off" : "") + (drawing.lit ? "lit" : ""));
    return drawing;
}

// Icons are full of filters, whose cost grows with the size of the whole picture. So each icon is drawn once on its
// own, at twice its size so that it stays sharp at any place.
std::string Studio::iconImage(std::string_view nameAndSize) {
    const std::size_t blank = nameAndSize.find(' ');
    Icon& wanted = *icon(std::string(nameAndSize.substr(0, blank)));
    const double size = Value(std::string(nameAndSize.substr(blank + 1))).number();
    const int pixels = std::clamp(static_cast<int>(std::ceil(size * 2 / 64)) * 64, 64, 768);
    {
        const std::lock_guard guard(iconLock_);
        if (const auto known = wanted.images.find(pixels); known != wanted.images.end()) return known->second;
    }
    // The outline is 3.5 % of a small icon and grows more slowly from there. It depends only on `pixels`, so that one
    // image serves all places that need this size.
    const double line = std::min(pixels * .035, 3.2 + pixels * .013);
    const Surface surface =
        inked(render(svgStart + " viewBox='-.5 -.2 33 33'>" + wanted.body + "</svg>", pixels, pixels), line,
              palette_.at("ink").text());
    const std::string png = asPng(surface.get());
    std::string code(4 * ((png.size() + 2) / 3) + 1, '\0');
    code.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(code.data()),
                                reinterpret_cast<const unsigned char*>(png.data()), static_cast<int>(png.size())));
    const std::lock_guard guard(iconLock_);
    return wanted.images.emplace(pixels, "data:image/png;base64," + code).first->second;
}

std::string Studio::withIcons(const std::string& svg) {
    std::string out;
    std::size_t from = 0;
    for (std::size_t mark; (mark = svg.find('\x01', from)) != svg.npos;) {
        const std::size_t end = svg.find('\x02', mark);
        out.append(svg, from, mark - from);
        out += iconImage(std::string_view(svg).substr(mark + 1, end - mark - 1));
        from = end + 1;
    }
    out.append(svg, from);
    return out;
}
