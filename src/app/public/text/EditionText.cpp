#include "app/public/text/EditionText.h"

#include <algorithm>
#include <array>

#include "app/Edition.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr std::string_view bandsName = "Node_headings";
constexpr double bandHeight = 1.44, bandReach = 14;  // times the letters' size; units beyond the text's sides
constexpr double roomAbove = 8;
constexpr Rect bandMiddle{16, 14, 8, 4};

bool isHeading(const TextLayout& text, std::size_t number) {
    const std::string_view line = text.line(number);
    if (line.empty() || number + 1 == text.lines() || text.line(number + 1).empty()) return false;
    if (number > 0 && !text.line(number - 1).empty()) return false;
    const auto ends = [line](std::string_view mark) { return line.ends_with(mark); };
    const char next = *(line.data() + line.size());
    return next == '\n' && std::ranges::none_of(std::array{".", "!", "?", "。", "！", "？"}, ends);
}

}  // namespace

std::string editionText(std::string_view document) {
    return files.read(formatText("terms/%s/%s.txt", edition().name, document));
}

void showFromTop(ScrollView& view, Label& label, std::string text) {
    label.setArea({label.style().area.width, 0});
    label.setText(std::move(text));
    const double height = std::max(label.size().height, view.size().height);
    view.setInnerSize({view.size().width, height});
    label.setAnchor({0.5, 1});
    label.setPosition(label.position().x, height);
    view.jumpTo(ScrollView::End::top);
}

void showDocument(ScrollView& view, Label& label, std::string text) {
    showFromTop(view, label, std::move(text));
    view.setInnerSize({view.size().width, label.size().height + roomAbove});
    label.setPosition(label.position().x, view.innerSize().height - roomAbove);

    if (Node* former = label.child(bandsName)) former->removeFromParent();
    const auto bands = make<Node>();
    bands->setName(std::string(bandsName));
    label.addChild(bands, -1);
    const TextLayout& lines = label.layout();
    const double size = label.style().size;
    for (std::size_t number = 0; number < lines.lines(); ++number) {
        if (!isHeading(lines, number)) continue;
        label.embolden(number);
        const auto start = static_cast<std::size_t>(lines.line(number).data() - lines.text().data());
        const auto band = make<Image>("UI/gonggong/heading_band.png");
        band->setOwnSize(false);
        band->setMiddle(bandMiddle);
        band->setSize({label.size().width + 2 * bandReach, size * bandHeight});
        band->setPosition(label.size().width / 2, lines.caret(start).y + size * 0.6);
        bands->addChild(band);
    }
}
