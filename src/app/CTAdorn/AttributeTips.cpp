#include "app/CTAdorn/AttributeTips.h"

#include "app/IconPath.h"
#include "app/public/items/TipNodeHelper.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/ui/Image.h"

void showAttribute(const decorations::Attribute& attribute, engine::Image& icon, engine::Image& rangeIcon) {
    const auto& texts = Language->furnitureui.attribute_desc;
    const std::string picture = IconPath->getFurnitureSX(attribute.kind);
    icon.load(picture);
    TipNodeHelper->registItemTip(
        icon, {.tipType = RW_ADORN, .desc = texts.describe(attribute.kind, attribute.value), .icon = picture});
    TipNodeHelper->registItemTip(rangeIcon, {.tipType = RW_ADORN, .desc = texts.describeRange(attribute.range)});
}

double firstAttributeRow(const FurnitureLevelRow& level) {
    const auto rows = std::ranges::count_if(decorations::attributesOf(level),
                                            [](const auto& attribute) { return attribute.kind != 0; });
    return attributeRowHigh * static_cast<double>(rows - 1) / 2;
}
