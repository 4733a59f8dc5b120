#include "app/CTAdorn/CellAdorn.h"

#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/FillAll.h"
#include "app/QvEventCenter/QvEvent.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/FurnitureEvents.h"
#include "app/texts/FurnitureTexts.h"

using namespace engine;

namespace {
constexpr std::int64_t judgeZ = 10;
}

void CellAdorn::takeFirstPlace() {
    standOn(Origin_Point);
    outMapState = !isFree(Origin_Point);
    if (!outMapState) return setNodeState(true);
    lift(true);
    showJudgeLayer();
}

void CellAdorn::setNodeState(bool taken) {
    mark(Origin_Point, taken);
    UpdataGirdNature(taken);
}

// ---- its mark ----

void CellAdorn::showJudgeLayer() {
    if (!judgeUI) addChild(judgeUI = createJudge(), judgeZ);
    paintJudge(*judgeUI, outMapState ? 1 : 0);
    judgeUI->setVisible(true);
}

void CellAdorn::hideJudgeLayer() {
    if (judgeUI && !outMapState) judgeUI->setVisible(false);
}

// ---- dragging ----

void CellAdorn::dragTo(TilePoint cell) {
    if (cell == Move_Point) return;
    if (only_id) CTAdornData->AddLocalData(*this);
    MoveOnMapPos(cell, false);
}

void CellAdorn::MoveOnMapPos(TilePoint cell, bool settle) {
    if (givesNature()) setNodeState(false);
    MoveAddFloor(std::exchange(Move_Point, cell));
    standOn(cell);
    outMapState = !isFree(cell);
    OutLayer_Key = outMapState ? Drag::taken : Drag::free;
    lift(outMapState);
    showJudgeLayer();
    if (settle) EndTouchEvent();
}

void CellAdorn::EndTouchEvent() {
    if (std::exchange(OutLayer_Key, Drag::none) == Drag::none) return;
    Origin_Point = Move_Point;
    if (!outMapState) setNodeState(true);
}

bool CellAdorn::CheckOnBrushIndex() {
    if (!outMapState || OutLayer_Key != Drag::none || !isFree(Origin_Point)) return false;
    outMapState = false;
    standOn(Origin_Point);
    lift(false);
    setNodeState(true);
    hideJudgeLayer();
    return true;
}

void CellAdorn::MoveAddFloor(TilePoint cell) const {
    if (!isBrush() || !isFree(cell)) return;
    fillAll({{cell, fix}}, type_id, prop_id, nullptr,
            [](const FurnitureRow& row) { return Language->adorn.maxn_nums_floor + std::to_string(row.max_num); });
    QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);  // the copy may have cost something
}

void CellAdorn::removeProp() {
    const Ref<AdornNode> alive(this);
    CTAdornData->RemoveLocalData(*this);
    leaveList();
    if (givesNature()) setNodeState(false);
    leaveMap();
}
