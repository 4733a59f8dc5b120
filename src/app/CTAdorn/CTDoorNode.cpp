#include "app/CTAdorn/CTDoorNode.h"

#include "app/CTAdorn/AdornControls.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/QVutil.h"

using namespace engine;

namespace {
constexpr std::int64_t judgeZ = 10;
constexpr double judgeAt = 6, tipAbove = 30;
}  // namespace

CTDoorNode::CTDoorNode(const AdornRecord& record, int furniture_type) : AdornNode(record, furniture_type) {
    CTWallData->Wall_Prop_info.push_back(this);
    Origin_Point = Move_Point = CTWallData->Door_Point;
    const auto& wall = *CTWallData->cell(Origin_Point);
    fix = wall.fix;
    setPosition(wall.x, wall.y);
    setZ(wall.z + 3);
    Door_UI = QVutil->createSceneNode("MainUI/furnture/Node_door");
    addChild(Door_UI.root, 0);
    selectOnTap(*this, Door_UI.widget("Image_door"));
    initImagePath();
    outMapState = wall.door_index == 1;
    if (outMapState) {
        showJudgeLayer();
    } else {
        setNodeState(true);
    }
    setVisible(CTWallData->Down_Wall_See);
}

void CTDoorNode::setNodeState(bool taken) {
    UpdataGirdNature(taken);
    if (auto* wall = CTWallData->cell(Origin_Point)) wall->door_index = taken;
}

void CTDoorNode::showJudgeLayer() {
    if (!judgeUI) {
        judgeUI = CTPropPath->CreateWallJudge();
        judgeUI->setAnchor({1, 0});
        judgeUI->setScale(-1, 1);
        judgeUI->setPosition(judgeAt, 0);
        addChild(judgeUI, judgeZ);
    }
    judgeUI->load(CTPropPath->JudgeWall(outMapState ? 1 : 0));
    judgeUI->setVisible(true);
}

void CTDoorNode::hideJudgeLayer() {
    if (judgeUI && !outMapState) judgeUI->setVisible(false);
}

bool CTDoorNode::CheckAdornUpLevel() {
    const bool can = canBeRaised();
    const Size frame = Door_UI["Image_door_1"].size();
    setUpLevelTip(*this, can, {frame.width / 2, frame.height / 2 + tipAbove});
    return can;
}

Vec2 CTDoorNode::middle() const { return {CTTileData->TileSize.width / 3, 2 * CTTileData->TileSize.height}; }

void CTDoorNode::initImagePath() {
    renewNature();
    const auto pictures = CTPropPath->doorPath(prop_id, level);
    Door_UI.image("Image_door_1").load(pictures[0]);
    Door_UI.image("Image_door").load(pictures[1]);
    Door_UI.image("Image_door_2").load(pictures[2]);
    CheckAdornUpLevel();
}

void CTDoorNode::removeProp() {
    const Ref<AdornNode> alive(this);
    CTAdornData->RemoveLocalData(*this);
    CTWallData->removeWallPropData(*this);
    if (givesNature()) setNodeState(false);
    leaveMap();
}
