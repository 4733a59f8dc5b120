#include "app/QvWidget/TabGroup.h"

#include "engine/Log.h"

using namespace engine;

namespace {

std::string nameFor(std::string_view pattern, std::string_view tab) {
    return pattern.find("{}") == pattern.npos ? std::string(pattern) : formatted(pattern, tab);
}

// Several tabs may use the same names for their captions, so this looks inside the tab first.
Image& captionOf(const LayoutMap& uimap, Node& tab, const std::string& name, int position) {
    const LayoutMap own{Ref<Node>(&tab)};
    if (own.find(name)) return own.image(name);
    if (own.find(numbered(name, position))) return own.image(numbered(name, position));
    return uimap.image(uimap.find(name) ? name : numbered(name, position));
}

}  // namespace

Ref<QvCheckBoxGroup> makeTabGroup(const LayoutMap& uimap, const std::vector<std::string_view>& names,
                                  const TabStyle& style) {
    QvCheckBoxGroup::Boxes boxes;
    std::vector<QvCheckBoxGroup::Caption> captions;
    for (int position = 1; const std::string_view name : names) {
        auto& tab = uimap.get<CheckBox>(formatted("CheckBox_{}", name));
        boxes.push_back(&tab);
        captions.push_back({&captionOf(uimap, tab, nameFor(style.normal, name), position),
                            &captionOf(uimap, tab, nameFor(style.chosen, name), position)});
        ++position;
    }
    const auto group = make<QvCheckBoxGroup>(boxes, style.scrolls);
    group->initFonts(std::move(captions));
    group->setSelectFonts(1);
    uimap.root->addChild(group);
    return group;
}
