#include "engine/animation/Model.h"

#include <cmath>
#include <sstream>
#include <stdexcept>

#include "engine/Log.h"
#include "engine/draw/Graphics.h"
#include "engine/files/Files.h"
#include "engine/files/Value.h"

namespace engine {
namespace {

using Sheet = std::map<std::string, Model::Piece>;

std::string beside(const std::string& file, const std::string& name) {
    return file.substr(0, file.rfind('/') + 1) + name;
}

std::string content(const std::string& file) {
    auto bytes = files.readIfThere(file);
    if (!bytes) throw std::runtime_error(file + " is missing");
    return std::move(*bytes);
}

Value json(const std::string& file) {
    auto value = fromJson(content(file));
    if (!value) throw std::runtime_error(file + " is no JSON");
    return std::move(*value);
}

Sheet readSheet(const std::string& file) {
    Sheet pieces;
    std::istringstream lines(content(file));
    Frame sheet;
    double perUnit = 1;
    for (std::string line, name; std::getline(lines, line);) {
        std::istringstream words(line);
        if (!(words >> name) || name.starts_with('#')) continue;
        bool good = true;
        if (name == "sheet") {
            std::string picture;
            good = words >> picture >> perUnit && perUnit > 0;
            if (good) sheet = graphics().textures.frame(beside(file, picture));
        } else {
            Rect area;
            Vec2 point;
            good = bool(words >> area.x >> area.y >> area.width >> area.height >> point.x >> point.y);
            pieces[name] = {sheet.cut(area), Rect{-point.x / perUnit, (point.y - area.height) / perUnit,
                                                  area.width / perUnit, area.height / perUnit}};
        }
        if (!good) throw std::runtime_error(file + ": \"" + line + "\" can't be read");
    }
    return pieces;
}

Rect boxOf(const Model& model) {
    std::vector<Affine> places;
    std::vector<float> alphas;
    Model::place(*model.rig, model.rest, places, alphas);
    double left = 0, right = 0, bottom = 0, top = 0;
    bool any = false;
    for (const Rig::Part& part : *model.movement(0)->view) {
        const Model::Piece& piece = model.pieces[std::size_t(part.picture)];
        if (piece.rect.width <= 0 || alphas[std::size_t(part.bone)] <= 0) continue;
        const Rect box = places[std::size_t(part.bone)].apply(piece.rect);
        left = any ? std::min(left, box.x) : box.x;
        bottom = any ? std::min(bottom, box.y) : box.y;
        right = any ? std::max(right, box.right()) : box.right();
        top = any ? std::max(top, box.top()) : box.top();
        any = true;
    }
    return {left, bottom, right - left, top - bottom};
}

}  // namespace

const Rig::Movement* Model::movement(std::string_view name) const {
    for (const auto& [own, movement] : names) {
        if (own == name) return movement;
    }
    return rig->movement(name);
}

const Rig::Movement* Model::movement(std::size_t index) const {
    if (!names.empty()) return index < names.size() ? names[index].second : nullptr;
    return index < rig->movements.size() ? &rig->movements[index] : nullptr;
}

void Model::place(const Rig& rig, const std::vector<Pose>& poses, std::vector<Affine>& places,
                  std::vector<float>& alphas) {
    places.resize(poses.size());
    alphas.resize(poses.size());
    for (std::size_t i = 0; i < poses.size(); ++i) {
        const auto& pose = poses[i].values;
        const float angle = pose[Pose::turn] * float(std::numbers::pi / 180);
        const double cos = angle == 0 ? 1 : std::cos(angle), sin = angle == 0 ? 0 : std::sin(angle);
        const double sx = pose[Pose::scaleX], sy = pose[Pose::scaleY];
        places[i] = {cos * sx, -sin * sx, sin * sy, cos * sy, pose[Pose::x], pose[Pose::y]};
        alphas[i] = pose[Pose::alpha];
        if (const int parent = rig.bones[i].parent; parent >= 0) {
            places[i] = places[std::size_t(parent)] * places[i];
            alphas[i] *= alphas[std::size_t(parent)];
        }
    }
}

std::shared_ptr<const Rig> Models::rig(const std::string& file) {
    if (auto known = rigs[file].lock()) return known;
    try {
        auto made = std::make_shared<const Rig>(json(file));
        rigs[file] = made;
        return made;
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(file + ": " + error.what());
    }
}

std::shared_ptr<const Model> Models::load(const std::string& file, std::string atlas) try {
    const Value own = json(file);
    auto model = std::make_shared<Model>();
    const std::string shared = own["rig"].text();
    model->rig = shared.empty() ? std::make_shared<const Rig>(own) : rig(shared);
    for (const Rig::Bone& bone : model->rig->bones) {
        model->rest.push_back(bone.rest);
        // The figure's proportions: what its own file says about a bone replaces what the rig says.
        for (const Value& mine : own["bones"].list()) {
            if (!shared.empty() && mine["name"].text() == bone.name) model->rest.back().read(mine);
        }
    }
    for (const auto& [name, movement] : own["names"].map()) {
        const Rig::Movement* found = model->rig->movement(movement.text());
        if (!found) throw std::runtime_error("there is no movement " + movement.text());
        model->names.emplace_back(name, found);
    }
    if (const std::string tint = own["tint"].text(); !tint.empty()) model->tint = Rig::color(tint);

    if (const std::string named = own["atlas"].text(); atlas.empty() && !named.empty()) atlas = named;
    if (atlas.empty()) atlas = file.substr(0, file.rfind('.')) + ".atlas";
    Sheet sheet = readSheet(atlas);
    if (!model->rig->props.empty()) sheet.merge(readSheet(model->rig->props));
    for (const std::string& picture : model->rig->pictures) {
        const auto found = sheet.find(picture);
        model->pieces.push_back(found == sheet.end() ? Model::Piece{} : found->second);
    }
    model->box = boxOf(*model);
    return model;
} catch (const std::runtime_error& error) {
    log("No figure from {}: {}", file, error.what());
    return nullptr;
}

}  // namespace engine
