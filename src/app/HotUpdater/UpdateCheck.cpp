#include "app/HotUpdater/UpdateCheck.h"

#include <pugixml.hpp>
#include <set>
#include <stdexcept>

#include "engine/files/Files.h"
#include "engine/files/Value.h"

using engine::files;

namespace {

// Returns the named widgets of a layout, as "Button Button_ok", and the layouts that are built into it, as "Layout
// MainUI/Node_currency".
std::set<std::string> widgetsOf(const std::string& file, const std::string& name) {
    pugi::xml_document layout;
    if (!layout.load_file(file.c_str())) throw std::runtime_error(name + " is broken");
    std::set<std::string> widgets;
    for (const auto& found : layout.select_nodes("//*/@name | //Layout/@src"))
        widgets.insert(std::string(found.parent().name()) + " " + found.attribute().value());
    return widgets;
}

void requireWidgets(const std::string& file, const std::string& name, const std::string& shipped) {
    const auto kept = widgetsOf(file, name);
    for (const std::string& widget : widgetsOf(shipped, name)) {
        if (!kept.contains(widget)) throw std::runtime_error(name + " lacks " + widget);
    }
}

// Throws if a file of an update doesn't fit this build. `name` is relative to the update's "res".
void requireFittingFile(const std::string& file, const std::string& name, const std::string& shipped) {
    if (name == "build.json") throw std::runtime_error("it would replace the settings of the build");
    if (name == "data/language.json" && !engine::fromJson(files.read(file)))
        throw std::runtime_error(name + " is broken");
    if (!name.ends_with(".xml")) return;
    // Layouts are looked for in "res" itself as well.
    for (const std::string& original : {shipped + name, shipped + "layouts/" + name}) {
        if (files.exists(original)) requireWidgets(file, name, original);
    }
}

void requireFittingBelow(const std::string& res, const std::string& below, const std::string& shipped,
                         std::set<std::string>& seen) {
    for (const auto& entry : files.list(res + below)) {
        const std::string name = below + entry.name;
        if (entry.folder)
            requireFittingBelow(res, name + "/", shipped, seen);
        else if (seen.insert(name).second)  // otherwise a newer one hides it
            requireFittingFile(res + name, name, shipped);
    }
}

}  // namespace

void requireFitting(const std::vector<std::string>& folders, const std::string& shipped) {
    std::set<std::string> seen;
    for (const auto& folder : folders) requireFittingBelow(folder + "/res/", "", shipped, seen);
}
