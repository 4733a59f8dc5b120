#include "app/QvWidget/TabGroup.h"

using namespace engine;

Ref<QvCheckBoxGroup> makeTabGroup(const LayoutMap& uimap, std::initializer_list<std::string_view> tabs,
                                  std::string_view normal, std::string_view chosen) {
    QvCheckBoxGroup::Boxes boxes;
    std::vector<QvCheckBoxGroup::Caption> captions;
    for (const std::string_view name : tabs) {
        boxes.push_back(&uimap.get<CheckBox>(name));
        const LayoutMap tab{Ref<Node>(boxes.back())};
        const std::string position = tab.find(normal) ? "" : std::to_string(boxes.size());
        captions.push_back({&tab.image(std::string(normal) + position), &tab.image(std::string(chosen) + position)});
    }
    const auto group = make<QvCheckBoxGroup>(boxes);
    group->initFonts(std::move(captions));
    uimap.root->addChild(group);
    return group;
}
