#include "engine/ui/RichText.h"

#include <deque>

#include "engine/Strings.h"
#include "engine/text/LineBreaks.h"

namespace engine {

namespace {

// Text in several styles that is taken from its front, line by line.
class Flow {
public:
    void add(int tag, const RichText::Piece& piece) {
        if (piece.text.empty() || piece.text == "\n") return;  // older texts use a lone "\n" as a spacer, not a break
        text += piece.text;
        parts.push_back({tag, &piece, piece.text.size()});
    }
    bool empty() const { return parts.empty(); }
    std::size_t all() const { return text.size(); }

    // How many bytes still fit into the line. If nothing is in the line yet (`begun` is false), it gets at least one
    // character, however narrow it is.
    std::size_t lineIn(double width, bool begun) const {
        std::size_t at = 0;
        for (const Part& part : parts) {
            const std::string_view own = std::string_view(text).substr(at, part.bytesLeft);
            const TextStyle& style = part.piece->style;
            const std::size_t fitting = TextLayout::fitting(own, style, width);
            at += fitting;
            if (fitting == own.size()) {
                width -= TextLayout(std::string(own), style).size().width;
                continue;
            }
            if (own[fitting] == '\n') return at;
            const std::size_t end = style.breakAnywhere || at == 0 ? at : lineBreaks::endOfLine(text, at).at;
            return end > 0 || begun ? end : std::max(at, utf8::part(text, 0, 1).size());
        }
        return at;
    }

    std::vector<Ref<Node>> take(std::size_t bytes, bool wraps) {
        // Leaves out the space at which a line is broken.
        std::size_t set = bytes;
        while (wraps && bytes < text.size() && set > 1 && text[set - 1] == ' ') --set;
        std::vector<Ref<Node>> labels;
        for (std::size_t at = 0; const Part& part : parts) {
            if (at >= set) break;
            auto label = make<Label>(text.substr(at, std::min(part.bytesLeft, set - at)), part.piece->style);
            label->setTag(part.tag);
            label->setOpacity(part.piece->opacity);
            labels.push_back(label);
            at += part.bytesLeft;
        }
        drop(bytes);
        return labels;
    }

    bool takeLineFeed() {
        if (!text.starts_with('\n')) return false;
        drop(1);
        return true;
    }

private:
    void drop(std::size_t bytes) {
        text.erase(0, bytes);
        for (; !parts.empty() && parts.front().bytesLeft <= bytes; parts.pop_front()) bytes -= parts.front().bytesLeft;
        if (!parts.empty()) parts.front().bytesLeft -= bytes;
    }

    struct Part {
        int tag;
        const RichText::Piece* piece;
        std::size_t bytesLeft;
    };
    std::string text;
    std::deque<Part> parts;
};

}  // namespace

void RichText::add(int tag, Piece piece) {
    piece.style.face = TextStyle::Face::Reading;  // even if it is only a number
    elements.push_back({tag, std::move(piece), nullptr});
}

void RichText::add(int tag, const Ref<Node>& node) { elements.push_back({tag, {}, node}); }

void RichText::lay() {
    removeAllChildren();
    struct Line {
        std::vector<Ref<Node>> items;
        double width = 0, height = 0;
    };
    std::vector<Line> lines(1);
    const bool wraps = room.width > 0;
    const auto put = [&](const Ref<Node>& item) {
        Line& line = lines.back();
        line.items.push_back(item);
        line.width += item->size().width * std::abs(item->scale().x);
        line.height = std::max(line.height, item->size().height * std::abs(item->scale().y));
    };

    for (auto element = elements.begin(); element != elements.end();) {
        if (const Ref<Node>& node = element->node) {
            const double width = node->size().width * std::abs(node->scale().x);
            if (wraps && !lines.back().items.empty() && lines.back().width + width > room.width + 0.01)
                lines.emplace_back();
            put(node);
            ++element;
            continue;
        }
        // Consecutive pieces are broken into lines as one text, as a word may change its colour half way.
        Flow flow;
        for (; element != elements.end() && !element->node; ++element) flow.add(element->tag, element->piece);
        while (!flow.empty()) {
            const bool begun = !lines.back().items.empty();
            const std::size_t bytes = wraps ? flow.lineIn(room.width - lines.back().width, begun) : flow.all();
            for (const auto& label : flow.take(bytes, wraps)) put(label);
            if (flow.takeLineFeed() || !flow.empty()) lines.emplace_back();
        }
    }

    double width = 0, height = 0;
    for (const Line& line : lines) {
        width = std::max(width, line.width);
        height += line.height;
    }
    setSize({wraps ? room.width : width, room.height > 0 ? room.height : height});
    double y = size().height;
    for (const Line& line : lines) {
        y -= line.height;
        double x = 0;
        for (const auto& item : line.items) {
            item->setAnchor({0, 0});
            item->setPosition(x, y);
            x += item->size().width * std::abs(item->scale().x);
            addChild(item);
        }
    }
}

}  // namespace engine
