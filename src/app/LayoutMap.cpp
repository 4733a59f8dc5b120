#include "app/LayoutMap.h"

#include <stdexcept>

#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {
// The nodes found so far. They are kept in the root, so that all maps of the same layout share them.
using Found = std::map<std::string, Weak<Node>, std::less<>>;
constexpr std::string_view cacheField = "foundByName";
}  // namespace

Node* LayoutMap::find(std::string_view name) const {
    if (const auto own = bound.find(name); own != bound.end() && own->second) return own->second.get();
    if (!root) return nullptr;
    if (!root->fields.has(cacheField)) root->fields.set(cacheField, Found{});
    Found& found = *root->fields.get<Found>(cacheField);
    if (const auto known = found.find(name); known != found.end() && known->second) return known->second.get();
    Node* node = root->descendant(name);
    if (node) found.insert_or_assign(std::string(name), node);
    return node;
}

Node& LayoutMap::operator[](std::string_view name) const {
    if (Node* node = find(name)) return *node;
    throw std::runtime_error("the layout has no " + std::string(name));
}

void LayoutMap::wrongKind(std::string_view name) const {
    throw std::runtime_error(std::string(name) + " of the layout is of another kind");
}

Widget& LayoutMap::widget(std::string_view name) const { return get<Widget>(name); }
Label& LayoutMap::text(std::string_view name) const { return get<Label>(name); }
Image& LayoutMap::image(std::string_view name) const { return get<Image>(name); }
Button& LayoutMap::button(std::string_view name) const { return get<Button>(name); }
ScrollView& LayoutMap::scroll(std::string_view name) const { return get<ScrollView>(name); }

void LayoutMap::bind(std::string name, Node& node) { bound.insert_or_assign(std::move(name), &node); }
