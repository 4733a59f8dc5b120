#include "app/QvWidget/ImageCheckBox.h"

#include "app/LayoutMap.h"
#include "app/ScreenLayer.h"
#include "app/public/QvSound.h"
#include "engine/Strings.h"

using namespace engine;

namespace {

constexpr std::string_view tabSound = "UI_qieye";

void setVisible(const auto& node, bool on) {
    if (node) node->setVisible(on);
}

}  // namespace

ImageCheckBoxModule::Entry ImageCheckBoxModule::initOneNode(Node& node, std::string_view normal,
                                                            std::string_view select) const {
    return {dynamic_cast<Widget*>(node.child(normal)), dynamic_cast<Widget*>(node.child(select)), {}, {}, nullptr};
}

ImageCheckBoxModule::Entry ImageCheckBoxModule::initOneCheckBox(const Ref<Widget>& normal, const Ref<Widget>& select,
                                                                const Ref<Node>& normalFont,
                                                                const Ref<Node>& selectFont) const {
    auto node = make<Widget>();
    for (const Ref<Node>& part : {Ref<Node>(normal), Ref<Node>(select), normalFont, selectFont}) node->addChild(part);
    return {normal, select, normalFont, selectFont, node};
}

ImageCheckBoxModule::GroupRef ImageCheckBoxModule::initGroup(std::vector<Entry> entries,
                                                             std::function<void(int)> selectcall, bool hideNormal,
                                                             Type type) const {
    // The layout holds the widgets, and their handlers hold the group, so the group must not hold the widgets in turn.
    for (Entry& entry : entries) entry.node = nullptr;
    const auto group = std::make_shared<Group>(Group{0, std::move(entries), std::move(selectcall), type});
    int position = 0;
    for (const Entry& entry : group->imgs) {
        ++position;
        for (const auto& image : {entry.normal, entry.select}) {
            if (!image) continue;
            onTap(*image, [group, position, hideNormal] {
                ImageCheckBox->setSelectIndex(group, position, hideNormal);
                QvSound->playUISound(tabSound);
            });
        }
    }
    return group;
}

void ImageCheckBoxModule::setSelectIndex(const GroupRef& group, int position, bool hideNormal) const {
    int i = 0;
    for (const Entry& entry : group->imgs) {
        const bool chosen = ++i == position;
        setVisible(entry.normal, !chosen || !hideNormal);
        setVisible(entry.select, chosen);
        if (group->imageCheckBoxType != CHECKBOX) continue;
        setVisible(entry.normal_font, !chosen || !hideNormal);
        setVisible(entry.select_font, chosen);
    }
    const auto callback = group->selectcall;
    if (position != group->select_index && callback) callback(position);
    group->select_index = position;
}

// ---- RadioImageGroup ----

std::shared_ptr<RadioImageGroup> RadioImageGroup::init(const Nodes& nodes, const ImagesOf& normals,
                                                       const ImagesOf& presses, std::function<void(int)> changed,
                                                       const std::function<Widget&(Node&)>& touchImage) {
    const auto group = std::make_shared<RadioImageGroup>();
    group->changed = std::move(changed);
    for (Node* node : nodes) {
        const int position = static_cast<int>(group->tabs.size()) + 1;
        Tab& tab = group->tabs.emplace_back();
        for (Node* image : normals(*node, position)) tab.normals.emplace_back(image);
        for (Node* image : presses(*node, position)) tab.presses.emplace_back(image);
        onTap(touchImage(*node), [group, position] {
            group->setSelected(position);
            QvSound->playUISound(tabSound);
        });
    }
    return group;
}

namespace {

RadioImageGroup::ImagesOf named(const RadioImageGroup::Names& names, bool patterns) {
    return [=](Node& node, int position) {
        RadioImageGroup::Images images;
        for (const std::string& name : names)
            images.push_back(node.child(patterns ? formatText(name, position) : name));
        return images;
    };
}

std::function<Widget&(Node&)> named(const std::string& touchImage) {
    return [=](Node& node) -> Widget& { return LayoutMap(Ref<Node>(&node)).widget(touchImage); };
}

}  // namespace

std::shared_ptr<RadioImageGroup> RadioImageGroup::initWithDirectNames(const Nodes& nodes, const Names& normals,
                                                                      const Names& presses,
                                                                      std::function<void(int)> changed,
                                                                      const std::string& touchImage) {
    return init(nodes, named(normals, false), named(presses, false), std::move(changed), named(touchImage));
}

std::shared_ptr<RadioImageGroup> RadioImageGroup::initWithFormatNames(const Nodes& nodes, const Names& normals,
                                                                      const Names& presses,
                                                                      std::function<void(int)> changed,
                                                                      const std::string& touchImage) {
    return init(nodes, named(normals, true), named(presses, true), std::move(changed), named(touchImage));
}

void RadioImageGroup::setSelected(int position) {
    int i = 0;
    for (const Tab& tab : tabs) {
        const bool chosen = ++i == position;
        for (const auto& image : tab.normals) setVisible(image, !chosen);
        for (const auto& image : tab.presses) setVisible(image, chosen);
    }
    select_index = position;
    if (changed) changed(position);
}
