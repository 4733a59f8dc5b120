#include "engine/ui/RichText.h"

#include "engine/Strings.h"

namespace engine {

void RichText::add(int tag, Piece piece) { elements.push_back({tag, std::move(piece), nullptr}); }

void RichText::add(int tag, const Ref<Node>& node) { elements.push_back({tag, {}, node}); }

void RichText::clear() {
    elements.clear();
    removeAllChildren();
}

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

    for (const Element& element : elements) {
        if (element.node) {
            const double width = element.node->size().width * std::abs(element.node->scale().x);
            if (wraps && !lines.back().items.empty() && lines.back().width + width > room.width + 0.01)
                lines.emplace_back();
            put(element.node);
            continue;
        }
        std::string_view text = element.piece.text;
        if (text == "\n") continue;  // a spacer of older texts: takes no room and breaks no line
        while (!text.empty()) {
            std::size_t bytes = text.size();
            if (wraps) {
                bytes = TextLayout::fitting(text, element.piece.style, room.width - lines.back().width);
                if (bytes == 0 && !lines.back().items.empty()) {
                    lines.emplace_back();
                    continue;
                }
                // At least one character a line, however narrow.
                if (bytes == 0) bytes = utf8::part(text, 0, 1).size();
            }
            auto label = make<Label>(std::string(text.substr(0, bytes)), element.piece.style);
            label->setTag(element.tag);
            label->setOpacity(element.piece.opacity);
            put(label);
            text.remove_prefix(bytes);
            if (!text.empty() && text.front() == '\n') {
                text.remove_prefix(1);
                lines.emplace_back();
            } else if (!text.empty()) {
                lines.emplace_back();
            }
        }
    }

    double width = 0, height = lineSpacing * (lines.size() - 1);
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
        y -= lineSpacing;
    }
}

}  // namespace engine
