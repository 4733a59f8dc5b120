#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "app/Shared.h"
#include "engine/ui/Widget.h"

// Tabs made of pairs of images: one for the chosen state, one for the other. Positions count from 1.
class ImageCheckBoxModule {
public:
    enum Type { NORMAL = 1, CHECKBOX = 2 };  // image pairs only, or caption pairs too

    struct Entry {
        engine::Weak<engine::Widget> normal, select;
        engine::Weak<engine::Node> normal_font, select_font;
        // A widget with the four nodes above, for the caller to add to the layout. Only initOneCheckBox() makes it.
        engine::Ref<engine::Widget> node;
    };
    struct Group {
        int select_index = 0;  // 0 = nothing chosen yet
        std::vector<Entry> imgs;
        std::function<void(int)> selectcall;
        Type imageCheckBoxType = NORMAL;
    };
    using GroupRef = std::shared_ptr<Group>;

    Entry initOneNode(engine::Node& node, std::string_view normal, std::string_view select) const;
    Entry initOneCheckBox(const engine::Ref<engine::Widget>& normal, const engine::Ref<engine::Widget>& select,
                          const engine::Ref<engine::Node>& normalFont,
                          const engine::Ref<engine::Node>& selectFont) const;
    // Makes a group in which no tab is chosen yet.
    GroupRef initGroup(std::vector<Entry> entries, std::function<void(int)> selectcall, bool hideNormal = true,
                       Type type = NORMAL) const;
    void setSelectIndex(const GroupRef& group, int position, bool hideNormal = true) const;
};
inline Shared<ImageCheckBoxModule> ImageCheckBox;

// Tabs that show one set of images while chosen, and another while not.
class RadioImageGroup : public std::enable_shared_from_this<RadioImageGroup> {
public:
    using Images = std::vector<engine::Node*>;
    using ImagesOf = std::function<Images(engine::Node& node, int position)>;
    using Nodes = std::vector<engine::Node*>;
    using Names = std::vector<std::string>;

    static std::shared_ptr<RadioImageGroup> init(const Nodes& nodes, const ImagesOf& normals, const ImagesOf& presses,
                                                 std::function<void(int)> changed,
                                                 const std::function<engine::Widget&(engine::Node&)>& touchImage);
    static std::shared_ptr<RadioImageGroup> initWithDirectNames(const Nodes& nodes, const Names& normals,
                                                                const Names& presses, std::function<void(int)> changed,
                                                                const std::string& touchImage);
    // The names have a placeholder for the node's position: "Image_%d".
    static std::shared_ptr<RadioImageGroup> initWithFormatNames(const Nodes& nodes, const Names& normals,
                                                                const Names& presses, std::function<void(int)> changed,
                                                                const std::string& touchImage);
    void setSelected(int position);
    int select_index = 1;

private:
    struct Tab {
        std::vector<engine::Weak<engine::Node>> normals, presses;
    };
    std::vector<Tab> tabs;
    std::function<void(int)> changed;
};
