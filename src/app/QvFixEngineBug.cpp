#include "app/QvFixEngineBug.h"

#include <set>
#include <string>

#include "engine/animation/Armature.h"

using engine::armatures;

namespace {

std::set<std::string> caches;  // outlives this module, as the engine's registry does

}  // namespace

QvFixEngineBugModule::QvFixEngineBugModule() {
    // Wraps the function only once, however often the modules are loaded again.
    static const auto origin = armatures.addFile;
    armatures.addFile = [](const std::string& file) {
        caches.insert(file);
        return origin(file);
    };
}

void QvFixEngineBugModule::clearArmatureCache() {
    for (const std::string& file : std::exchange(caches, {})) armatures.removeFile(file);
}
