#include "app/public/EditionText.h"

#include <algorithm>

#include "app/Edition.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

using namespace engine;

std::string editionText(std::string_view document) {
    return files.read(formatText("terms/%s/%s.txt", editionName(), document));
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
