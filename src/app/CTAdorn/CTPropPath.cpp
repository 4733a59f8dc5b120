#include "app/CTAdorn/CTPropPath.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "engine/Log.h"
#include "engine/draw/Decoding.h"
#include "engine/files/Files.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

namespace {

// Returns the number in the names of the picture files; 0 if there is none, as no file has that number.
int pictureOf(int config_id, int level) {
    if (!config_id || !level) return 0;
    const auto* row = decorations::levelRow(ConfigData->st_res_furniture_level.find(config_id), level);
    return row ? row->pic_id : 0;
}

std::string path(std::string_view kind, int folder, int picture, std::string_view ending = "") {
    return formatted("UI/decoration/{}/{}/{}{}.png", kind, folder, picture, ending);
}

std::string existing(const std::string& path, std::string_view otherwise) {
    return IconPath->checkFile(path) ? path : std::string(otherwise);
}

bool allExist(const auto& paths) {
    return std::ranges::all_of(paths, [](const auto& path) { return IconPath->checkFile(path); });
}

Ref<Image> mark(const std::string& picture, Vec2 anchor = {0.5, 0.5}) {
    auto image = make<Image>(picture);
    image->setAnchor(anchor);
    return image;
}

// Makes an image take taps. A finger on the image can still drag the map.
Ref<Image> tappable(Ref<Image> image) {
    image->setTouchEnabled(true);
    image->setSwallow(false);
    return image;
}

// Creates a number for a cell. Its digits have a strong outline and no plate: the plates of neighbouring cells would
// touch each other and hide the chairs.
Ref<Label> number(const char* name, Color color, Color outline, Vec2 place) {
    auto text = make<Label>(
        "0",
        TextStyle{.font = QVutil->getFontString(), .size = 14, .color = color, .outlineColor = outline, .outline = 2});
    text->setName(name);
    text->setPosition(place);
    text->setVisible(false);
    return text;
}

}  // namespace

// ---- pictures ----

std::array<std::string, 3> CTPropPathModule::doorPath(int config_id, int level) const {
    const auto parts = [](int picture) {
        return std::array{path("door", picture, picture, "-1"), path("door", picture, picture, "-2"),
                          path("door", picture, picture, "-3")};
    };
    const auto own = parts(pictureOf(config_id, level));
    return allExist(own) ? own : parts(101080101);
}

std::string CTPropPathModule::floorPath(int config_id, int level) const {
    return existing(path("floor", config_id, pictureOf(config_id, level)), path("floor", 1010101, 101010101));
}

std::string CTPropPathModule::WallTile(int side, int config_id, int level) const {
    const auto* ending = side == 1 || side == 4 ? "-2" : "-1";
    if (!config_id) return formatted("UI/decoration/wall/walldown/walldown{}.png", ending);
    const int picture = pictureOf(config_id, level);
    return existing(path("wall", picture, picture, ending), path("wall", 101050101, 101050101, ending));
}

std::string CTPropPathModule::WallProp(int config_id, int level) const {
    return existing(path("wallprop", config_id, pictureOf(config_id, level)), path("wallprop", 1010601, 101060101));
}

std::string CTPropPathModule::CashProp(int direction, int config_id, int level) const {
    const auto* ending = direction > 2 ? "-1" : "";
    const int picture = pictureOf(config_id, level);
    return existing(path("checkout", picture, picture, ending), path("checkout", 101030101, 101030101, ending));
}

std::string CTPropPathModule::SevenProp(int direction, int config_id, int level) const {
    const auto* row = ConfigData->st_res_furniture.find(config_id);
    const bool oneCell = row && row->furniture_wide == 1 && row->furniture_long == 1;
    const auto* otherwise = oneCell ? "UI/decoration/flooring/101070301.png" : "UI/decoration/flooring/101071101-1.png";
    if (!row) return otherwise;
    const int picture = pictureOf(config_id, level);
    const std::string ending =
        row->pic_num > 1 ? formatted("-{}", decorations::ornamentPicture(*row, direction).number) : "";
    return existing(path("flooring", picture, picture, ending), otherwise);
}

std::vector<std::string> CTPropPathModule::CookProp(int config_id, int level) const {
    const int picture = pictureOf(config_id, level);
    const std::vector own{path("health", picture, picture), path("health", picture, picture, "-1")};
    return allExist(own) ? own : std::vector<std::string>();
}

std::vector<std::string> CTPropPathModule::TableProp(int config_id, int level) const {
    const int picture = pictureOf(config_id, level);
    std::vector<std::string> own;
    for (const auto* ending : {"", "-1", "-2", "-3"}) own.push_back(path("table", picture, picture, ending));
    if (!allExist(own)) return {};
    const std::string armrest = path("table", picture, picture, "-4");
    if (IconPath->checkFile(armrest)) own.push_back(armrest);
    return own;
}

// ---- directions ----

std::vector<AdornFacing> CTPropPathModule::CreateProp(int config_id) const {
    const auto* row = ConfigData->st_res_furniture.find(config_id);
    if (!row) return {};
    const auto [shorter, longer] = std::minmax({row->furniture_wide, row->furniture_long});
    std::vector<AdornFacing> facings;
    // Each template serves two directions: as it is, and mirrored.
    const auto add = [&, shorter = shorter, longer = longer](const std::string& layout) {
        facings.push_back({layout, 1, {shorter, longer}});
        facings.push_back({layout, -1, {longer, shorter}});
    };
    switch (row->furniture_type) {
        case FURNITURE_TABLE:
            if (row->table_num > 1) {
                add(formatted("MainUI/furnture/Node_table_for_{}", row->table_num));
            } else {
                for (int view : {1, 2}) add(formatted("MainUI/furnture/Node_table{}", view));
            }
            break;
        case FURNITURE_CHECKOUT:
            for (int view : {1, 2}) add(formatted("MainUI/furnture/Node_checkout{}", view));
            break;
        case FURNITURE_STOVE:
            add(formatted("MainUI/furnture/Node_hearth{}", row->table_num));
            break;
        case FURNITURE_FLOOR_ORNAMENT:
            if (longer == 1) return {4, {"MainUI/others/flooring1_1", 1, {1, 1}}};
            for (int view : {1, 2}) add(formatted("MainUI/others/flooring{}_{}{}", shorter, longer, view));
            break;
        default:
            break;
    }
    return facings;
}

// ---- marks ----

std::string CTPropPathModule::JudgeTile(int color) const { return formatted("TileMaps/judge{}.png", color); }
std::string CTPropPathModule::JudgeWall(int color) const { return formatted("TileMaps/walljudge{}.png", color); }
std::string CTPropPathModule::JudgeTileNature(int color) const {
    return existing(formatted("TileMaps/judges{}.png", color), "TileMaps/judges3.png");
}

// ---- pieces of the map ----

Ref<Image> CTPropPathModule::CreateFloor(int config_id, int level) const {
    return tappable(mark(floorPath(config_id, level), {0, 0}));
}

Ref<Image> CTPropPathModule::CreateWallTile(int side, int config_id, int level) const {
    auto wall = mark(WallTile(side, config_id, level), {0, 0});
    return config_id ? tappable(wall) : wall;
}

Ref<Image> CTPropPathModule::CreateWallProp(int config_id, int level) const {
    return tappable(config_id ? mark(WallProp(config_id, level)) : make<Image>());
}

Ref<Image> CTPropPathModule::CreateFloorTouch() const { return tappable(mark(JudgeTile(0), {0, 0})); }
Ref<Image> CTPropPathModule::CreateWallJudge() const { return mark(JudgeWall(0)); }

Ref<Image> CTPropPathModule::CreateTileNature() const {
    auto cell = mark(JudgeTileNature(3));
    cell->addChild(number("SS", {255, 198, 216}, {158, 24, 66}, {40, 12}));
    cell->addChild(number("HJ", {178, 246, 146}, {14, 92, 30}, {40, 26}));
    return cell;
}

Ref<Image> CTPropPathModule::CreateFsGird() const { return mark(JudgeTileNature(4)); }
Ref<Image> CTPropPathModule::CreateErrorTip() const { return mark("UI/decoration/error_adorn.png"); }

// ---- under a finger ----

bool CTPropPathModule::isDrawnAt(const std::string& picture, Vec2 place) {
    const auto known = shapes.find(picture);
    const Shape& shape =
        known != shapes.end() ? known->second : shapes.emplace(picture, shapeOf(picture)).first->second;
    if (shape.drawn.empty()) return false;
    const auto pixelAt = [](double share, int count) {
        return std::clamp(static_cast<int>(share * count), 0, count - 1);
    };
    const int column = pixelAt(place.x, shape.width), row = pixelAt(1 - place.y, shape.height);
    return shape.drawn[static_cast<std::size_t>(row * shape.width + column)];
}

CTPropPathModule::Shape CTPropPathModule::shapeOf(const std::string& picture) {
    constexpr int shadow = 64;  // a pixel up to this alpha is shadow, and lets touches through
    const Pixels pixels = decodePicture(files.readIfThere(picture).value_or(""));
    Shape shape{pixels.width, pixels.height, {}};
    shape.drawn.reserve(pixels.bytes.size() / 4);
    for (std::size_t alpha = 3; alpha < pixels.bytes.size(); alpha += 4)
        shape.drawn.push_back(pixels.bytes[alpha] > shadow);
    return shape;
}
