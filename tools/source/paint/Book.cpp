#include "Book.h"

#include <charconv>
#include <map>
#include <optional>

#include "Figures.h"
#include "Template.h"

namespace {

using Words = std::vector<std::string>;

// Splits at blanks, but not inside "quotes". A # begins a comment if a blank follows, and otherwise a colour.
Words splitWords(std::string_view line) {
    Words words;
    for (std::size_t i = 0; i < line.size();) {
        if (std::isspace(static_cast<unsigned char>(line[i]))) {
            ++i;
            continue;
        }
        if (line[i] == '#' && (i + 1 == line.size() || std::isspace(static_cast<unsigned char>(line[i + 1])))) break;
        std::string word;
        bool quoted = false;
        for (; i < line.size() && (quoted || !std::isspace(static_cast<unsigned char>(line[i]))); ++i) {
            if (line[i] == '"') quoted = !quoted;
            word += line[i];
        }
        if (quoted) throw PaintError("a \" is not closed");
        words.push_back(std::move(word));
    }
    return words;
}

// Reads a size such as `84x26`, `x26` or `84x`; a missing side becomes 0. False if the word is no size.
bool readSize(std::string_view word, double& width, double& height) {
    const std::size_t cross = word.find('x');
    if (cross == word.npos || word.size() < 2) return false;
    const auto side = [](std::string_view digits, double& out) {
        if (digits.empty()) return true;
        int value = 0;
        const auto read = std::from_chars(digits.data(), digits.data() + digits.size(), value);
        if (read.ec != std::errc{} || read.ptr != digits.data() + digits.size()) return false;
        if (value < 1 || value > 4096) throw PaintError("a side must be 1 to 4096, not " + std::string(digits));
        out = value;
        return true;
    };
    double w = 0, h = 0;
    if (!side(word.substr(0, cross), w) || !side(word.substr(cross + 1), h)) return false;
    width = w;
    height = h;
    return true;
}

// Returns the values of a list such as `{1..5}`, `{01..12}` or `{a,b,c}`.
Words listValues(std::string_view list) {
    Words values;
    if (const std::size_t dots = list.find(".."); dots != list.npos) {
        const std::string_view first = list.substr(0, dots), last = list.substr(dots + 2);
        int from = 0, to = 0;
        const auto a = std::from_chars(first.data(), first.data() + first.size(), from);
        const auto b = std::from_chars(last.data(), last.data() + last.size(), to);
        if (a.ec != std::errc{} || b.ec != std::errc{} || to < from || to - from > 9999)
            throw PaintError("{" + std::string(list) + "} is no range");
        for (int i = from; i <= to; ++i) {
            std::string number = std::to_string(i);
            if (first[0] == '0' && number.size() < first.size()) number.insert(0, first.size() - number.size(), '0');
            values.push_back(std::move(number));
        }
        return values;
    }
    for (std::size_t start = 0;;) {
        const std::size_t comma = list.find(',', start);
        values.emplace_back(list.substr(start, comma - start));
        if (comma == list.npos) return values;
        start = comma + 1;
    }
}

struct List {
    std::size_t begin = 0, end = 0;
    Words values;
};

std::optional<List> findList(std::string_view word) {
    const std::size_t open = word.find('{'), close = word.find('}', open);
    if (open == word.npos || close == word.npos) return {};
    return List{open, close + 1, listValues(word.substr(open + 1, close - open - 1))};
}

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
}

// `item_{1..3}.png {carrot,fish,egg} stage=$1` stands for three lines, one for each value of the list in the file name.
// Lists of the same length in the rest of the line change in step with it. $1 is the value of the first list in the
// name, $2 that of the second.
std::vector<Words> expand(Words words, int depth = 1) {
    const auto counted = findList(words.front());
    if (!counted) return {std::move(words)};
    std::vector<Words> lines;
    const std::string place = "$" + std::to_string(depth);
    for (std::size_t i = 0; i < counted->values.size(); ++i) {
        Words line = words;
        line.front().replace(counted->begin, counted->end - counted->begin, counted->values[i]);
        for (std::string& word : line) {
            const auto list = &word == &line.front() ? std::nullopt : findList(word);
            if (list && list->values.size() == counted->values.size())
                word.replace(list->begin, list->end - list->begin, list->values[i]);
            replaceAll(word, place, counted->values[i]);
        }
        std::erase(line, "");  // the empty value in `{,lit}` stands for no word
        for (Words& done : expand(std::move(line), depth + 1)) lines.push_back(std::move(done));
    }
    return lines;
}

std::string takeFirst(Words& words) {
    std::string first = std::move(words.front());
    words.erase(words.begin());
    return first;
}

// What a heading gives to the indented lines below it.
struct Heading {
    std::string look;
    double width = 0, height = 0;
    Words words;
};

Heading readHeading(Words words) {
    Heading heading;
    if (!words.empty() && readSize(words.front(), heading.width, heading.height)) takeFirst(words);
    if (!words.empty()) heading.look = takeFirst(words);
    heading.words = std::move(words);
    return heading;
}

Order readLine(Words words, const Heading& heading, const std::filesystem::path& folder) {
    Order order;
    const std::filesystem::path file = takeFirst(words);
    if (file.extension() != ".png" && file.extension() != ".jpg" && !isFigure(file))
        throw PaintError("\"" + file.string() + "\" must end in .png or .jpg, a figure in .json or .ExportJson");
    order.path = (folder / file).lexically_normal();
    if (file.is_absolute() || *file.lexically_normal().begin() == "..")
        throw PaintError("\"" + file.string() + "\" leaves the book's folder");
    order.width = heading.width;
    order.height = heading.height;
    if (!words.empty() && readSize(words.front(), order.width, order.height)) takeFirst(words);
    order.look = heading.look;
    if (order.look.empty()) {
        if (words.empty()) throw PaintError("the look is missing");
        order.look = takeFirst(words);
    }
    order.shared = heading.words;
    order.own = std::move(words);
    return order;
}

}  // namespace

std::vector<Order> readBook(std::string_view text, const std::filesystem::path& book,
                            const std::filesystem::path& folder, std::vector<BookError>& errors) {
    std::vector<Order> orders;
    std::map<std::filesystem::path, int> lineOf;
    Heading heading;
    int number = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view line = text.substr(start, end - start);
        start = end + 1;
        ++number;
        try {
            Words words = splitWords(line);
            if (words.empty()) continue;
            const bool indented = std::isspace(static_cast<unsigned char>(line.front()));
            if (!indented) heading = {};
            if (!indented && words.back().ends_with(':')) {
                words.back().pop_back();
                if (words.back().empty()) words.pop_back();
                heading = readHeading(std::move(words));
                continue;
            }
            for (Words& one : expand(std::move(words))) {
                Order order = readLine(std::move(one), heading, folder);
                order.book = book;
                order.line = number;
                if (const auto [known, fresh] = lineOf.emplace(order.path, number); !fresh)
                    throw PaintError(order.path.filename().string() + " stands in line " +
                                     std::to_string(known->second) + " already");
                orders.push_back(std::move(order));
            }
        } catch (const PaintError& error) {
            errors.push_back({book, number, error.what()});
        }
    }
    return orders;
}
