#include "app/QvFixEngineBug.h"

#include <set>
#include <string>

#include "engine/animation/Armature.h"

using engine::armatures;

namespace {

// Both are kept with the registry, which outlives this module: its operation is wrapped once, however often the
// modules are loaded anew.
constexpr std::string_view cachesField = "caches", originField = "origin_addArmatureFileInfo";
using Caches = std::set<std::string>;
using AddFile = decltype(armatures.addFile);

}  // namespace

QvFixEngineBugModule::QvFixEngineBugModule() {
    if (!armatures.fields.has(cachesField)) armatures.fields.set(cachesField, Caches{});
    if (!armatures.fields.has(originField)) armatures.fields.set(originField, armatures.addFile);
    armatures.addFile = [](const std::string& file) {
        armatures.fields.get<Caches>(cachesField)->insert(file);
        return (*armatures.fields.get<AddFile>(originField))(file);
    };
}

void QvFixEngineBugModule::clearArmatureCache() {
    for (const std::string& file : std::exchange(*armatures.fields.get<Caches>(cachesField), {}))
        armatures.removeFile(file);
}
