#include "app/CTAdorn/CTWallProp.h"

#include <algorithm>

#include "app/CTAdorn/AdornControls.h"
#include "app/CTAdorn/AdornFigure.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

namespace {

constexpr std::int64_t figureZ = 99;

// Whether the wall on this side runs down to the left.
bool isMirrored(int side) { return side == 1 || side == 4; }

// Returns the step from one piece of a wall to the next, from the back of the room toward its front.
TilePoint alongWall(int side) { return isMirrored(side) ? TilePoint{0, 1} : TilePoint{1, 0}; }

}  // namespace

int CTWallProp::widthOf(int prop_id) {
    const auto* row = ConfigData->st_res_furniture.find(prop_id);
    return row ? std::max(1, static_cast<int>(row->furniture_wide)) : 1;
}

bool CTWallProp::fitsOnWall(int prop_id, TilePoint first) {
    const auto* wall = CTWallData->cell(first);
    if (!wall) return false;
    const TilePoint step = alongWall(wall->fix);
    const int further = widthOf(prop_id) - 1;
    const auto* last = CTWallData->cell(first + TilePoint{step.m * further, step.n * further});
    return last && last->fix == wall->fix;
}

CTWallProp::CTWallProp(const AdornRecord& record, int furniture_type)
    : CellAdorn(record, furniture_type), prop_width(widthOf(record.config_id)) {
    CTWallData->Wall_Prop_info.push_back(this);
    Wall_Prop_Image = CTPropPath->CreateWallProp();
    selectOnTap(*this, *Wall_Prop_Image);
    addChild(Wall_Prop_Image, 0);
    initImagePath();
    takeFirstPlace();
}

TilePoint CTWallProp::piece(TilePoint first, int index) const {
    const TilePoint step = alongWall(fix);
    return first + TilePoint{step.m * index, step.n * index};
}

bool CTWallProp::isFree(TilePoint first) const {
    for (int i = 0; i < prop_width; ++i) {
        const auto* wall = CTWallData->cell(piece(first, i));
        if (!wall || wall->prop_index || wall->door_index) return false;
    }
    return true;
}

void CTWallProp::mark(TilePoint first, bool taken) {
    for (int i = 0; i < prop_width; ++i) {
        if (auto* wall = CTWallData->cell(piece(first, i))) wall->prop_index = taken;
    }
}

void CTWallProp::standOn(TilePoint first) {
    const auto& wall = *CTWallData->cell(first);
    fix = wall.fix;
    const Size size = CTWallDataModule::WallSize;
    place = {wall.x + size.width / 2, wall.y + size.height / 2 - 2};
    stopAllActions();
    setPosition(place);
    const bool mirrored = isMirrored(fix);
    const int further = prop_width - 1;
    const double aside = 20 * further - 5;
    Wall_Prop_Image->setPosition(mirrored ? -aside : aside, -9 * further);
    Wall_Prop_Image->setScale(mirrored ? -1 : 1, 1);
    setZ(CTWallData->cell(piece(first, further))->z + 2);
    setVisible(!CTWallData->isFront(first) || CTWallData->Down_Wall_See);
}

void CTWallProp::lift(bool up) {
    if (up) run(moveTo(liftTime, place + Vec2{0, liftHigh}));
}

void CTWallProp::leaveList() { CTWallData->removeWallPropData(*this); }

// Creates a mark for each piece of wall that the ornament takes.
Ref<Node> CTWallProp::createJudge() const {
    const auto judge = make<Node>();
    for (int i = 0; i < prop_width; ++i) {
        const auto mark = CTPropPath->CreateWallJudge();
        mark->setPosition(40 * i, -20 * i);
        judge->addChild(mark);
    }
    return judge;
}

void CTWallProp::paintJudge(Node& judge, int color) const {
    const bool mirrored = isMirrored(fix);
    judge.setPosition(mirrored ? 3 : -3, 0);
    judge.setScale(mirrored ? -1 : 1, 1);
    for (const auto& mark : judge.children()) dynamic_cast<Image&>(*mark).load(CTPropPath->JudgeWall(color));
}

void CTWallProp::MoveTouchEvent(const AdornMove& move) {
    if (move.cell && fitsOnWall(prop_id, *move.cell)) dragTo(*move.cell);
}

// ---- how it looks ----

void CTWallProp::initImagePath() {
    renewNature();
    if (figure) std::exchange(figure, nullptr)->removeFromParent();
    const auto* values = decorations::levelRow(ConfigData->st_res_furniture_level.find(prop_id), level);
    if (values && values->if_animation) figure = adornFigure("wallprop", prop_id, values->model_id, "zheng");
    // The still picture is loaded even if an animation replaces it: its size is where the ornament can be touched.
    Wall_Prop_Image->load(CTPropPath->WallProp(prop_id, level));
    if (!figure) return;
    const Size size = Wall_Prop_Image->size();
    Wall_Prop_Image->load("");
    figure->setPosition(size.width / 2, size.height / 2);
    Wall_Prop_Image->addChild(figure, figureZ);
}
