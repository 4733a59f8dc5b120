#include "app/CTAdorn/AdornFigure.h"

#include "engine/Log.h"
#include "engine/animation/Skeleton.h"
#include "engine/files/Files.h"

using namespace engine;

Ref<Node> adornFigure(std::string_view kind, int folder, int model_id, std::string_view movement) {
    const std::string path = formatted("UI/decoration/{}/{}/{}", kind, folder, model_id);
    if (!files.exists(path + ".json")) return nullptr;
    const auto figure = Skeleton::load(path + ".json", path + ".atlas");
    if (figure) figure->set(movement, true);
    return figure;
}
