#include "app/Pet/PetPortrait.h"

#include <cmath>
#include <nlohmann/json.hpp>
#include <string>

#include "app/DataCenter/PetData.h"
#include "app/IconPath.h"
#include "engine/Log.h"
#include "engine/Strings.h"
#include "engine/files/Files.h"

using namespace engine;

namespace {

struct Area {
    std::string_view bone;
    double halfWidth, halfHeight;
    PetPortrait::Position position;
};
constexpr std::array<Area, 6> touchAreas{{{"ear1", 35, 40, PetPortrait::ears},
                                          {"ear2", 35, 40, PetPortrait::ears},
                                          {"face", 40, 45, PetPortrait::face},
                                          {"chest", 40, 40, PetPortrait::chest},
                                          {"bottom", 75, 75, PetPortrait::bottom},
                                          {"tail", 25, 25, PetPortrait::tail}}};

}  // namespace

PetPortrait::PetPortrait(int pet_id, int look) : model(IconPath->PetIconBig(look)) {
    addChild(model);
    IconPath->changeAction(*model);
    readAreas(pet_id);
}

// Reads the touch areas from the pet's own skeleton, as its skins use the same bones.
void PetPortrait::readAreas(int pet_id) {
    const std::string path = formatText("res/battle/lihui/SP_%d/SP_%d.json", pet_id, pet_id);
    const auto content = files.readIfThere(path);
    if (!content) return log("no touch areas: there is no {}", path);
    try {
        const auto skeleton = nlohmann::json::parse(*content);
        for (const auto& bone : skeleton.at("bones")) {
            const auto name = bone.at("name").get<std::string>();
            for (std::size_t i = 0; i < touchAreas.size(); ++i)
                if (touchAreas[i].bone == name) areas[i] = Vec2{bone.value("x", 0.0), bone.value("y", 0.0)};
        }
    } catch (const nlohmann::json::exception& fault) {
        log("no touch areas in {}: {}", path, fault.what());
    }
}

PetPortrait::Position PetPortrait::positionAt(Vec2 screenPoint) const {
    const Vec2 point = model->fromWorld(screenPoint);
    for (std::size_t i = 0; i < areas.size(); ++i) {
        if (!areas[i]) continue;
        const Vec2 way = point - *areas[i];
        if (std::abs(way.x) <= touchAreas[i].halfWidth && std::abs(way.y) <= touchAreas[i].halfHeight)
            return touchAreas[i].position;
    }
    return elsewhere;
}

std::optional<Rect> PetPortrait::areaOf(Position position) const {
    for (std::size_t i = 0; i < areas.size(); ++i) {
        const Area& area = touchAreas[i];
        if (!areas[i] || area.position != position) continue;
        return model->toWorld().apply(
            Rect{areas[i]->x - area.halfWidth, areas[i]->y - area.halfHeight, 2 * area.halfWidth, 2 * area.halfHeight});
    }
    return {};
}

bool PetPortrait::hits(Vec2 screenPoint) const { return model->boundingBox().contains(fromWorld(screenPoint)); }

void PetPortrait::express(int expression) {
    this->expression = expression;
    const char* name = expression == happy ? "happy" : expression == angry ? "angry" : "normal";
    IconPath->changeAction(*model, name, true);
}

void PetPortrait::calm() {
    if (expression != normal) express(normal);
}

void PetPortrait::cheer() { IconPath->changeAction(*model, "happy"); }

PetPortrait& standPet(const LayoutMap& map, int pet_id) {
    const auto portrait = make<PetPortrait>(pet_id, PetData->getPetSkin(pet_id));
    map["Node_portrait"].addChild(portrait);
    return *portrait;
}
