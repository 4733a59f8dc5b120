#include "app/CTAdorn/CTPropNode.h"

#include <algorithm>

#include "app/CTAdorn/AdornControls.h"
#include "app/CTAdorn/AdornFigure.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "engine/Log.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

namespace {

constexpr std::int64_t newZ = 555, errorZ = 9;  // for a new piece until all are put in order; for the mark of a fault
constexpr double tipHigh = 16;
constexpr int flowerFence = 1010709, fountain = 1010712, waterWheel = 1030711, plumTree = 1030712;

// Takes touches only where its parent's picture shows something, not on the rest of the rectangle.
class Silhouette : public Widget {
    bool hits(Vec2 point) const override {
        const auto& picture = dynamic_cast<const Image&>(*parent());
        if (!picture.hits(point)) return false;
        const Vec2 place = picture.fromWorld(point);
        return CTPropPath->isDrawnAt(picture.path(), {place.x / picture.size().width, place.y / picture.size().height});
    }
};

bool fitsIntoRoom(TilePoint cell, TilePoint size) {
    return CTTileData->checkOnTileMap(cell) && CTTileData->checkOnTileMap(cell + size - TilePoint{1, 1});
}

template <class Visit>
void eachCell(TilePoint first, TilePoint size, Visit&& visit) {
    for (int m = first.m; m < first.m + size.m; ++m) {
        for (int n = first.n; n < first.n + size.n; ++n) visit(TilePoint{m, n});
    }
}

void show(Image& image, const std::string& picture) {
    image.setOwnSize(true);
    image.load(picture);
}

}  // namespace

CTPropNode::CTPropNode(const AdornRecord& record, int furniture_type)
    : StandingAdorn(record, furniture_type), Node_Fix_Array(CTPropPath->CreateProp(record.config_id)) {
    setZ(newZ);
    setPropNodeFix(Origin_Point, fix);
    CTTileData->AddPropNode(*this);
}

// ---- a place and a direction ----

void CTPropNode::setPropNodeFix(TilePoint cell, int direction) {
    if (uimap) uimap.root->removeFromParent();
    figure = nullptr;
    fix = direction >= 1 && direction <= std::ssize(Node_Fix_Array) ? direction : 1;
    const AdornFacing& facing = Node_Fix_Array.at(static_cast<std::size_t>(fix - 1));
    uimap = QVutil->createSceneNode(facing.layout);
    addChild(uimap.root);
    OverTurn = facing.OverTurn;
    Prop_Size = facing.size;
    for (const char* layer : {"prop_layer", "judge_layer"}) uimap[layer].setScale(OverTurn, 1);
    // A tap on the back of a chair or the crown of a plant selects the chair or the plant, not what is behind it.
    for (const char* layer : {"prop_layer", "judge_layer"}) {
        for (const auto& part : uimap[layer].children()) {
            if (!dynamic_cast<Image*>(part.get())) continue;
            const auto shape = make<Silhouette>();
            part->addChild(shape);
            selectOnTap(*this, *shape);
        }
    }

    judgeVis = false;
    Origin_Point = Move_Point = cell;
    OutLayer_Key = Drag::none;
    const bool free = getRectAndWrap(cell);
    standOn(cell);
    if (free) {
        settle();
    } else {
        turnRed();
    }
    initImagePath();
    getSitDownPos();
}

void CTPropNode::settle() {
    outMapState = false;
    OutLayer_Key = Drag::none;
    lift(false);
    hideJudgeLayer();
    setNodeState(true);
}

void CTPropNode::turnRed() {
    outMapState = true;
    setZ(TileMap_Zorde::Adorn_Erroy);
    lift(true);
}

void CTPropNode::standOn(TilePoint cell) {
    setPosition(CTTileData->TileMapPointChangeForTouch(cell) + Vec2{0, CTTileData->TileSize.height / 2});
}

void CTPropNode::lift(bool up) {
    Node& art = uimap["prop_layer"];
    art.stopAllActions();
    art.setPosition(art.position().x, 0);
    if (up) art.run(moveTo(liftTime, {art.position().x, liftHigh}));
}

void CTPropNode::setNodeState(bool taken) {
    eachCell(Origin_Point, Prop_Size, [&](TilePoint place) {
        if (auto* cell = CTTileData->cell(place)) cell->index = taken;
    });
    UpdataGirdNature(taken);
    UpdateFsGird(taken && !judgeVis);
}

// Marks each of the cells that the piece would cover, green or red. True if it can stand there.
bool CTPropNode::getRectAndWrap(TilePoint origin) {
    if (!fitsIntoRoom(origin, Prop_Size)) {
        for (const auto& mark : uimap["judge_layer"].children())
            dynamic_cast<Image&>(*mark).load(CTPropPath->JudgeTile(1));
        return false;
    }
    CleanLastNature();
    bool free = true;
    std::vector<TilePoint> places;  // where people sit or stand
    eachCell(origin, Prop_Size, [&](TilePoint place) {
        const TileCellData* cell = CTTileData->cell(place);
        const bool holds = cell && cell->index == 0 && cell->floor_index == 1;
        free = free && holds;
        const TilePoint own = place - origin + TilePoint{1, 1};
        Node* mark = uimap["judge_layer"].child(OverTurn < 0 ? formatted("judge_{}_{}", own.n, own.m)
                                                             : formatted("judge_{}_{}", own.m, own.n));
        if (!mark) return;
        dynamic_cast<Image&>(*mark).load(CTPropPath->JudgeTile(holds ? 0 : 1));
        Node *environment = mark->child("Text_hj"), *comfort = mark->child("Text_ss");
        if (!environment || !comfort) return;
        for (Node* number : {environment, comfort}) number->setVisible(false);  // the cells have numbers of their own
        places.push_back(place);
    });
    if (!free) return false;
    for (const TilePoint place : Nature_Tab = std::move(places)) {
        CTTileData->showNature(place, Nature::environment, CTTileData->Hj_Look_Key);
        CTTileData->showNature(place, Nature::comfort, CTTileData->Ss_Look_Key);
    }
    return true;
}

void CTPropNode::CleanLastNature() {
    for (const TilePoint cell : std::exchange(Nature_Tab, {})) {
        CTTileData->showReach(cell, false);
        CTTileData->showNature(cell, Nature::environment, false);
        CTTileData->showNature(cell, Nature::comfort, false);
    }
}

// ---- marks ----

void CTPropNode::showJudgeLayer() {
    if (!std::exchange(judgeVis, false)) return;
    UpdateFsGird(givesNature());
    for (const auto& mark : uimap["judge_layer"].children()) {
        dynamic_cast<Image&>(*mark).load(CTPropPath->JudgeTile(outMapState ? 1 : 0));
        mark->setOpacity(255);
    }
}

void CTPropNode::hideJudgeLayer() {
    if (outMapState || std::exchange(judgeVis, true)) return;
    UpdateFsGird(false);
    for (const auto& mark : uimap["judge_layer"].children()) mark->setOpacity(0);
}

// Shows or hides the marks on the cells that the piece's attributes reach. Only Korea's edition has them.
void CTPropNode::UpdateFsGird(bool shown) const {
    if (!edition().showsReach) return;
    const auto* row = decorations::levelRow(ConfigData->st_res_furniture_level.find(prop_id), level);
    if (!row) return;
    const int range = decorations::reachOf(*row);
    if (range == 0) return;
    decorations::eachReachedCell({Origin_Point.m, Origin_Point.n, Prop_Size.m, Prop_Size.n}, range,
                                 {1, 1, CTTileData->Tile_M, CTTileData->Tile_N},
                                 [&](int m, int n) { CTTileData->showReach({m, n}, shown); });
}

Vec2 CTPropNode::middle() const {
    const Size tile = CTTileData->TileSize;
    return {(Prop_Size.m - Prop_Size.n) * tile.width / 4, -(Prop_Size.m + Prop_Size.n) * tile.height / 4};
}

bool CTPropNode::CheckAdornUpLevel() {
    const bool can = canBeRaised();
    setUpLevelTip(*this, can, middle() + Vec2{0, tipHigh});  // low on the piece, where nobody's face is
    return can;
}

void CTPropNode::setErrorTip(bool shown) {
    if (!ErrorTip) {
        if (!shown) return;
        ErrorTip = CTPropPath->CreateErrorTip();
        ErrorTip->setTouchEnabled(true);
        onTap(*ErrorTip, [this] { addCircleNode(); });
        addChild(ErrorTip, errorZ);
    }
    ErrorTip->setPosition(middle().x, -middle().y / 2);
    ErrorTip->setVisible(shown);
}

// ---- dragging ----

void CTPropNode::MoveTouchEvent(const AdornMove& move) {
    if (!move.cell) return;
    const auto clamped = [](int place, int size, int room) {
        return place + size - 1 > room ? room - size + 1 : std::max(place, 1);
    };
    const TilePoint wanted = Origin_Point + *move.cell;
    const TilePoint target{clamped(wanted.m, Prop_Size.m, CTTileData->Tile_M),
                           clamped(wanted.n, Prop_Size.n, CTTileData->Tile_N)};
    if (target == Move_Point) return;
    if (only_id) CTAdornData->AddLocalData(*this);
    ChangeNodeRect(target);
    setErrorTip(false);
}

void CTPropNode::ChangeNodeRect(TilePoint cell) {
    if (givesNature()) setNodeState(false);
    const bool free = getRectAndWrap(cell);
    OutLayer_Key = free ? Drag::free : Drag::taken;
    Move_Point = cell;
    standOn(cell);
    if (!free) setZ(TileMap_Zorde::Adorn_Erroy);
    lift(!free);
}

void CTPropNode::EndTouchEvent() {
    const Drag drag = std::exchange(OutLayer_Key, Drag::none);
    if (drag == Drag::none) return;
    Origin_Point = Move_Point;
    const bool leftItsPlace = !std::exchange(outMapState, drag == Drag::taken);
    if (outMapState) {
        if (leftItsPlace) CTTileData->RefreshCellZorder();
        Z_Order = TileMap_Zorde::Adorn_Erroy;
    } else {
        setNodeState(true);
        CTTileData->RefreshAllZorder(this);
    }
}

// ---- turning, and checking the place again ----

void CTPropNode::changeMyFix() {
    const int directions = static_cast<int>(Node_Fix_Array.size());
    for (int step = 0, next = fix % directions + 1; step < directions; ++step, next = next % directions + 1) {
        if (!fitsIntoRoom(Origin_Point, Node_Fix_Array[static_cast<std::size_t>(next - 1)].size)) continue;
        if (givesNature()) setNodeState(false);
        setPropNodeFix(Origin_Point, next);
        if (only_id) CTAdornData->AddLocalData(*this);
        return CTTileData->RefreshAllZorder(this);
    }
}

bool CTPropNode::CheckOnBrushIndex() {
    if (!outMapState || OutLayer_Key == Drag::free) return false;
    ChangeNodeRect(Origin_Point);
    if (std::exchange(OutLayer_Key, Drag::none) == Drag::taken) return false;
    settle();
    return true;
}

void CTPropNode::CheckOnFloorIndex() {
    bool floored = true;
    eachCell(Origin_Point, Prop_Size, [&](TilePoint place) {
        const auto* cell = CTTileData->cell(place);
        floored = floored && cell && cell->floor_index == 1;
    });
    if (floored || outMapState) return;
    setNodeState(false);
    turnRed();
    showJudgeLayer();
}

void CTPropNode::removeProp() {
    const Ref<AdornNode> alive(this);
    CleanLastNature();
    CTAdornData->RemoveLocalData(*this);
    if (givesNature()) setNodeState(false);  // first: the next call updates the depth of people on free cells
    CTTileData->removePropData(*this);
    leaveMap();
}

// ---- for guests and staff ----

void CTPropNode::getSitDownPos() {
    const auto* row = ConfigData->st_res_furniture.find(prop_id);
    size_type = row && type_id != FURNITURE_FLOOR_ORNAMENT ? row->table_num : 0;
    SitTab.clear();
    pos_node = {};
    if (type_id == FURNITURE_TABLE) {
        for (int seat = 1; seat <= size_type; ++seat)
            SitTab.push_back({.nodeUI = uimap.find(formatted("pos_node{}", seat)),
                              .menuUI = uimap.find(formatted("pos_menu{}", seat))});
    } else if (type_id == FURNITURE_STOVE) {
        for (int place = decorations::stovePlaces(size_type); place >= 1; --place)
            SitTab.push_back({.menuUI = uimap.find(formatted("pos_menu{}", place))});
        pos_node = uimap.find("pos_node");
    } else if (type_id == FURNITURE_CHECKOUT) {
        pos_node = uimap.find("cash_pos");
    }
}

// The first half of the seats is behind the table, the other half in front of it.
std::optional<TilePoint> CTPropNode::getSitPosToMap(int seat) const {
    if (type_id != FURNITURE_TABLE || seat < 1 || seat > size_type) return std::nullopt;
    if (size_type == 1) return fix <= 2 ? Origin_Point : farCorner();
    const int row = size_type / 2;
    const bool behind = seat <= row;
    const int along = behind ? seat - 1 : seat - size_type;  // from the near end of the row
    return (behind ? Origin_Point : farCorner()) + (fix == 1 ? TilePoint{along, 0} : TilePoint{0, along});
}

std::vector<TilePoint> CTPropNode::getWrapToAbs() const {
    const TilePoint first = Origin_Point - TilePoint{1, 1}, last = farCorner() + TilePoint{1, 1};
    std::vector<TilePoint> free;
    for (int m = last.m; m >= first.m; --m) {
        for (int n = last.n; n >= first.n; --n) {
            const bool besideM = m == first.m || m == last.m, besideN = n == first.n || n == last.n;
            if (besideM == besideN) continue;  // a corner, or its own cell
            if (type_id == FURNITURE_CHECKOUT) {
                const bool before[] = {n == last.n, m == last.m, n == first.n, m == first.m};
                if (!before[fix - 1]) continue;
            }
            const auto* cell = CTTileData->cell({m, n});
            if (CTTileData->checkOnTileMap({m, n}) && cell && cell->index == 0) free.push_back({m, n});
        }
    }
    return free;
}

// ---- how it looks ----

void CTPropNode::initImagePath() {
    renewNature();
    CheckAdornUpLevel();
    switch (type_id) {
        case FURNITURE_TABLE:
            return showTable();
        case FURNITURE_STOVE:
            return showStove();
        case FURNITURE_CHECKOUT:
            show(uimap.image("Image_table"), CTPropPath->CashProp(fix, prop_id, level));
            return uimap["Image_table"].setScale(1);
        default:
            return showOrnament();
    }
}

void CTPropNode::showTable() {
    const auto pictures = CTPropPath->TableProp(prop_id, level);
    if (pictures.empty()) return;
    const auto* row = ConfigData->st_res_furniture.find(prop_id);
    uimap.image("Image_table").load(pictures[0]);
    for (int seat = 1; seat <= row->table_num; ++seat) {
        const bool behind = row->table_num == 1 ? fix <= 2 : seat <= row->table_num / 2;
        Image& chair = uimap.image(formatted("Image_chair{}_1", seat));
        Image& front = uimap.image(formatted("Image_chair{}_2", seat));
        const bool armrest = pictures.size() > 4;
        show(chair, pictures[behind ? 3 : 1]);
        if (!behind || armrest) show(front, pictures[behind ? 4 : 2]);
        front.setVisible(!behind || armrest);
    }
}

void CTPropNode::showStove() {
    const auto pictures = CTPropPath->CookProp(prop_id, level);
    if (pictures.empty()) return;
    show(uimap.image("Image_table"), pictures[0]);
    show(uimap.image("Image_chair1"), pictures[1]);
}

void CTPropNode::showOrnament() {
    const auto* row = ConfigData->st_res_furniture.find(prop_id);
    const auto* values = decorations::levelRow(ConfigData->st_res_furniture_level.find(prop_id), level);
    Image& picture = uimap.image("Image_table");
    picture.setVisible(false);
    if (figure) std::exchange(figure, nullptr)->removeFromParent();
    if (values && values->if_animation) {
        const char* movement = prop_id == waterWheel                      ? "shuiche"
                               : prop_id == plumTree                      ? "103071201"
                               : row && decorations::showsBack(*row, fix) ? "fan"
                                                                          : "zheng";
        figure = adornFigure("flooring", values->model_id, values->model_id, movement);
        if (figure) {
            const double above = prop_id == fountain ? 132 : prop_id == waterWheel ? 114 : 0;
            figure->setPosition(picture.position() + Vec2{0, above});
            return uimap["prop_layer"].addChild(figure, 1);
        }
    }
    const std::string path = CTPropPath->SevenProp(fix, prop_id, level);
    for (const char* part : {"Image_1", "Image_2", "Image_3"}) {
        if (Node* image = uimap.find(part)) image->setVisible(false);
    }
    if (prop_id == flowerFence && uimap.find("Image_1") && uimap.find("Image_2")) {
        for (const char* part : {"Image_1", "Image_2"}) {
            Image& image = uimap.image(part);
            show(image, path);
            image.setVisible(true);
            image.setScale(fix == 2 || fix == 3 ? -1 : 1, 1);
        }
        return;
    }
    show(picture, path);
    picture.setVisible(true);
    if (row && decorations::ornamentPicture(*row, fix).mirrored) picture.setScale(-1, 1);
}
