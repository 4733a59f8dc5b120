#include "app/CTAdorn/CTChangeCircle.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "app/CTAdorn/CTPropNode.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/DoorExchange.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/MapTile/ToolBar.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/FurnitureEvents.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/PlayAway.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "app/public/dialogs/Alert.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/Log.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

// On the screen: its size, how much round a piece and below the bar's tail must be in sight, and what the controls at
// the edges take.
constexpr double ringScale = 0.86, pieceReach = 60, barReach = 160 * ringScale;
constexpr double sideBar = 140, topBar = 84, totals = 100, bottomBar = 136, bareEdge = 24;
constexpr double buttonStep = 104, barPadding = 16;
constexpr double tableHigh = 18;       // the middle of what stands on the floor
constexpr double besideIt = 10;        // between a piece and its buttons
constexpr double switches = 216;       // at the right edge
constexpr double glideRate = 10;       // of the map that brings a piece at the edge under its ring, each second
constexpr double tremble = 5;          // a finger that moves less is not dragging
constexpr int tapsOutsideFrom = 2000;  // of the tutorial, which works with the ring until then

bool isEditing() { return TileMapListener->getTouchListenerOnMain(); }

bool coversACell(const AdornNode& node) {
    return node.type_id == FURNITURE_FLOOR || node.type_id == FURNITURE_WALLPAPER;
}

// How far below its middle its front is; that of a long piece lies higher than its front corner.
double frontOf(const AdornNode& piece, double corner) {
    const auto* standing = dynamic_cast<const StandingAdorn*>(&piece);
    if (!standing) return corner;
    return tableHigh + std::min(standing->Prop_Size.m, standing->Prop_Size.n) * CTTileData->TileSize.height / 2;
}

bool isTouchedAt(const Node& node, Vec2 point) {
    if (!node.isVisible()) return false;
    const auto* widget = dynamic_cast<const Widget*>(&node);
    return (widget && widget->isTouchEnabled() && widget->hits(point)) ||
           std::ranges::any_of(node.children(), [point](const auto& child) { return isTouchedAt(*child, point); });
}

void tellOfChange() {
    QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);
    QvEventCenter->DispichEvent(QvEvent::UpdataThemeUIView);
}

void playFillEffect() {
    const Size screen = Loop::current()->screenSize();
    if (Node* scene = Loop::current()->scene())
        playAway("TX_overspread", *scene, {screen.width / 2, screen.height / 2});
}

}  // namespace

CTChangeCircle::CTChangeCircle()
    : uimap(QVutil->createCellNode("MainUI/Node_preview")), upgradeui(make<UpgradeLayer>()) {
    addChild(uimap.root);
    upgradeui->setVisible(false);
    onTap(*upgradeui, [this] { tappedOutside(); });
    onTap(*upgradeui->descendant("Button_closeSign"), [this] { tappedOutside(); });
    whenLeft([this] { upgradeui->removeFromParent(); });
    setVisible(false);

    onTap(uimap["Button_turn"], [this] { turn(); });
    onTap(uimap["Button_cancel"], [this] { TouchForRemove(); });
    onTap(uimap["Button_sure"], [this] { copy(); });
    onWayOut(uimap["Button_move"], [this] { confirm(); });
    onTap(uimap["Button_uplvl"], [this] { TouchForUpLevel(); });
    onTap(uimap["Button_attribute"], [this] {
        if (CheckOnNotAdorn()) TouchOneForAll();
    });
    uimap.get<CheckBox>("CheckBox_brush").onSelect([](bool on) { CTAdornData->Brush_ON_OFF = on; });

    // Every touch that no button takes. The wheel passes a listener by, and still zooms the map.
    TouchListener listener;
    listener.began = [this](const Touch& touch) { return began(touch); };
    listener.moved = [this](const Touch& touch) { moved(touch); };
    listener.ended = [this](const Touch& touch) { ended(touch); };
    listener.swallows = true;
    Loop::current()->dispatcher.listen(*this, std::move(listener));

    listenTo(*this, QvEvent::updateUpgradeUI, [this] { updateUpgradeUI(); });
    eachFrame([this](double dt) { follow(dt); });
}

CTChangeCircle* CTChangeCircle::current() { return dynamic_cast<CTChangeCircle*>(CTTileData->CircleNode.get()); }

Widget& CTChangeCircle::getButtonUI(int index) const {
    return uimap.widget(index == fillButton     ? "Button_attribute"
                        : index == turnButton   ? "Button_turn"
                        : index == removeButton ? "Button_cancel"
                                                : "Button_uplvl");
}

void CTChangeCircle::showUpgradeButton(bool always) {
    uimap["Button_uplvl"].setVisible(always || (piece && piece->only_id != 0));
    spreadButtons();
}

// ---- opening and closing ----

void CTChangeCircle::SetAdornCircle(AdornNode& node) {
    if (!node.isRunning()) return log("no ring for decoration {}: it has left the map", node.prop_id);
    piece = &node;
    const bool onFloor = node.type_id == FURNITURE_FLOOR || dynamic_cast<CTPropNode*>(&node);
    onFloor ? spotlight->raise(node) : spotlight->shineOn(node);
    uimap.root->setVisible(true);
    for (const char* edits : {"Button_attribute", "Button_turn", "Button_cancel", "Button_sure"})
        uimap.widget(edits).setBright(isEditing());
    uimap["Button_turn"].setVisible(dynamic_cast<CTPropNode*>(&node));
    uimap["Button_sure"].setVisible(node.type_id != FURNITURE_DOOR);
    uimap["Button_attribute"].setVisible(coversACell(node));
    uimap["CheckBox_brush"].setVisible(coversACell(node));
    setVisible(true);
    setCirclePos();
}

void CTChangeCircle::Clean() {
    if (upgradeui->isVisible()) {
        upgradeui->setVisible(false);
        upgradeui->removeFromParent();
        if (isEditing()) TileMapListener->setTouchListener(true);
    }
    setVisible(false);
    if (piece) {
        if (finger) piece->EndTouchEvent();  // it stays where the finger has brought it
        piece->hideJudgeLayer();
    }
    finger.reset();
    piece = {};
    spotlight->switchOff();
    CTTileData->raiseNumbers();
    TileMapListener->CleanTouchNode();
}

// ---- its place ----

void CTChangeCircle::setCirclePos() {
    if (!piece) return;
    uimap.get<CheckBox>("CheckBox_brush").setSelected(CTAdornData->Brush_ON_OFF);
    showUpgradeButton();
    keepInSight();
    piece->showJudgeLayer();
}

// Side by side, in a bar that is as long as they need.
void CTChangeCircle::spreadButtons() {
    std::vector<Node*> shown;
    for (const char* name : {"Button_cancel", "Button_sure", "Button_turn", "CheckBox_brush", "Button_attribute",
                             "Button_uplvl", "Button_move"}) {
        if (uimap[name].isVisible()) shown.push_back(&uimap[name]);
    }
    const double wide = buttonStep * double(shown.size());
    for (std::size_t i = 0; i < shown.size(); ++i)
        shown[i]->setPosition((double(i) + 0.5) * buttonStep - wide / 2, shown[i]->position().y);
    Node& bar = uimap["Image_bar"];
    bar.setSize({wide + 2 * barPadding, bar.size().height});
}

Vec2 CTChangeCircle::centreOfPiece() const {
    const Size tile = CTTileData->TileSize;
    const Vec2 place = piece->position();
    if (const auto* standing = dynamic_cast<const StandingAdorn*>(piece.get())) {
        const TilePoint size = standing->Prop_Size;
        return place + Vec2{(size.m - size.n) * tile.width / 4, tableHigh - (size.m + size.n) * tile.height / 4};
    }
    switch (piece->type_id) {
        case FURNITURE_DOOR:
            return place + Vec2{tile.width / 3, 2 * tile.height};
        case FURNITURE_WALLPAPER:
            return place + Vec2{CTWallData->WallSize.width / 2, CTWallData->WallSize.height / 2};
        case FURNITURE_FLOOR:
            return place + Vec2{tile.width / 2, tile.height / 2};
        default:
            return place;
    }
}

// From its middle to its front corner or lower edge, on the map.
double CTChangeCircle::depthOfPiece() const {
    const Size tile = CTTileData->TileSize;
    if (const auto* standing = dynamic_cast<const StandingAdorn*>(piece.get()))
        return tableHigh + (standing->Prop_Size.m + standing->Prop_Size.n) * tile.height / 4;
    return piece->type_id == FURNITURE_FLOOR ? tile.height * 0.7 : CTWallData->WallSize.height / 2;
}

Vec2 CTChangeCircle::keepInSight() {
    const Size screen = Loop::current()->screenSize();
    const Vec2 own = parent()->toWorld(centreOfPiece());
    const double zoom = MainMapListener->getMapScale();
    const double depth = (depthOfPiece() + besideIt) * zoom, highest = screen.height - topBar - pieceReach;
    const auto above = [&](double lowest) {
        return Vec2{std::clamp(own.x, sideBar + pieceReach, screen.width - sideBar - pieceReach),
                    std::clamp(own.y, std::min(lowest, highest), highest)};
    };
    Vec2 shown = above((isEditing() ? totals : bareEdge) + depthOfPiece() * zoom);
    // Where the room fills the screen the bar may have no place but over the piece, which then moves up.
    const Vec2 bar = placeOfBar(shown - own);
    const double beside = std::abs(bar.x - shown.x) - uimap["Image_bar"].size().width / 2 * ringScale;
    const double front = frontOf(*piece, depthOfPiece()) * zoom;
    if (bar.y > shown.y - front + std::max(0.0, beside) / 2) shown = above(lowestBar() + depth);
    setPosition(parent()->fromWorld(shown));
    setScale(ringScale / zoom);
    placeToolBar(uimap, uimap.root->fromWorld(placeOfBar(shown - own)), front / ringScale);
    return shown - own;
}

double CTChangeCircle::lowestBar() const { return (isEditing() ? bottomBar : bareEdge) + barReach; }

// `ahead` is how far the map has still to go. A turn leaves the bar where it is: who taps twice hits the same button.
Vec2 CTChangeCircle::placeOfBar(Vec2 ahead) const {
    const double half = uimap["Image_bar"].size().width / 2 * ringScale;
    const Size screen = Loop::current()->screenSize();
    const double left = std::max(bareEdge, cameraRoom(screen));
    const double right = screen.width - left - (isEditing() ? switches - bareEdge : 0);
    return placeBeforeRoom(parent()->toWorld(piece->position()), ahead, half, {left, right, lowestBar()});
}

void CTChangeCircle::follow(double dt) {
    if (!piece) return;
    CTTileData->raiseNumbers(piece.get());
    if (finger) return;
    const Vec2 away = keepInSight();
    if (away.length() < 1 || upgradeui->isVisible()) return;
    MainMapListener->panBy(away * std::min(1.0, glideRate * dt));
    keepInSight();
}

// ---- the buttons ----

// Outside an editing the player is asked whether he wants to begin one.
bool CTChangeCircle::CheckOnNotAdorn() {
    if (isEditing()) return true;
    Alert->show(Language->adorn.go_to_set, AlertModule::TYPE_YES_NO, [ring = Weak<CTChangeCircle>(this)](bool yes) {
        if (!yes) return;
        if (ring) ring->Clean();
        FastSkipHelper->skipView(FastSkipHelperModule::UI_ID_CHAPTER);
    });
    return false;
}

void CTChangeCircle::confirm() {
    Clean();
    audio.playEffect(QvSound->sounds.sound_putdown);
}

void CTChangeCircle::turn() {
    auto* standing = dynamic_cast<CTPropNode*>(piece.get());
    if (!standing || !CheckOnNotAdorn()) return;
    standing->changeMyFix();
    setCirclePos();
    audio.playEffect(QvSound->sounds.sound_turn);
}

void CTChangeCircle::TouchForRemove() {
    if (!piece || !CheckOnNotAdorn()) return;
    takeOffMap();
    audio.playEffect(QvSound->sounds.sound_delete_adorn);
}

void CTChangeCircle::takeOffMap() {
    const bool wasTried = piece->type_id == FURNITURE_DOOR && !CTAdornData->OnMap_Adorn_Data.contains(piece->only_id);
    CTAdornData->takeOffMap(*piece);
    CTTileData->retestPieces();  // it may have been their floor
    if (wasTried) bringBackDoor();
    tellOfChange();
}

void CTChangeCircle::copy() {
    if (!piece || !CheckOnNotAdorn()) return;
    if (piece->outMapState) return MoveMessage->show(Language->adorn.put_true_position);
    AddOnLastAdorn();
    audio.playEffect(QvSound->sounds.sound_copy);
    QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);
}

// The copy stands red on the same cells, until the player drags it away.
void CTChangeCircle::AddOnLastAdorn() {
    if (!piece || piece->type_id == FURNITURE_DOOR) return;
    const int type = piece->type_id;
    const auto& texts = Language->adorn;
    const auto tellLimit = [&](const FurnitureRow& row) {
        return row.furniture_name + texts.maxn_nums +
               (edition().drawnForJapan ? texts.maxn_num_message(row.max_num) : std::to_string(row.max_num));
    };
    auto record = CTAdornData->takeCopy(type, piece->prop_id, tellLimit);
    if (!record) return;
    record->m = piece->Origin_Point.m;
    record->n = piece->Origin_Point.n;
    record->direction = piece->fix;
    Clean();
    const auto copy = CTAdornCenter->build(*record, type);
    if (!copy) return;
    parent()->addChild(copy);
    CTAdornData->AddLocalData(*copy);
    copy->addCircleNode();
}

void CTChangeCircle::TouchOneForAll() {
    if (!piece) return Clean();
    if (piece->type_id == FURNITURE_FLOOR) {
        CTTileData->OneForAllTitle(piece->prop_id, piece.get());
    } else if (piece->type_id == FURNITURE_WALLPAPER) {
        CTWallData->OneForAllWall(piece->prop_id, piece.get());
    } else {
        Alert->show(formatted("{}{} type_id:{} level:{}", Language->adorn.only_floor_wall, piece->prop_id,
                              piece->type_id, piece->level));
    }
    Clean();
    tellOfChange();
    playFillEffect();
    audio.playEffect(QvSound->sounds.sound_full);
}

void CTChangeCircle::TouchForUpLevel() {
    if (!piece || !piece->only_id) return MoveMessage->show(Language->adorn.not_have_adorn);
    if (isEditing()) TileMapListener->setTouchListener(false);
    uimap.root->setVisible(false);
    spotlight->switchOff();
    upgradeui->HideTx();
    upgradeui->setVisible(true);
    if (!upgradeui->parent()) Loop::current()->scene()->addChild(upgradeui);  // over the controls round the map
    updateUpgradeUI();
}

void CTChangeCircle::updateUpgradeUI() {
    if (piece && upgradeui->isVisible()) upgradeui->updateUpgradeUI(*piece);
}

// ---- fingers; the map hears of each phase first ----

bool CTChangeCircle::began(const Touch& touch) {
    if (finger) return true;
    if (grabs(touch.position)) {
        finger = touch.finger;
    } else {
        tappedOutside();
    }
    return true;
}

void CTChangeCircle::tappedOutside() {
    if (RoleData->player_info.guide >= tapsOutsideFrom) confirm();
}

// A large piece can also be taken where it sticks out of the disc.
bool CTChangeCircle::grabs(Vec2 point) const {
    if (!piece || upgradeui->isVisible()) return false;
    if (uimap.widget("Image_1").hits(point)) return true;
    const auto* standing = dynamic_cast<const StandingAdorn*>(piece.get());
    if (!standing) return false;
    const TilePoint within = *TileMapListener->TouchPointChangeForTileMap(point).cell - standing->Origin_Point;
    return within.m >= 0 && within.n >= 0 && within.m < standing->Prop_Size.m && within.n < standing->Prop_Size.n;
}

// A tap takes the front piece; who taps there again means the next one behind it, and after the last the first. What
// covers floor and walls lies below them all, and is taken where it is bare.
AdornNode* CTChangeCircle::nextAt(Vec2 point) const {
    std::vector<AdornNode*> pieces;
    for (Node* node : parent()->inDrawingOrder() | std::views::reverse) {
        auto* other = dynamic_cast<AdornNode*>(node);
        if (other && !coversACell(*other) && isTouchedAt(*other, point)) pieces.push_back(other);
    }
    if (pieces.empty()) return nullptr;
    const auto own = std::ranges::find(pieces, piece.get());
    AdornNode* next = own == pieces.end() || own + 1 == pieces.end() ? pieces.front() : own[1];
    return next == piece.get() ? nullptr : next;
}

// While the ring is hidden the map moves the piece.
void CTChangeCircle::moved(const Touch& touch) {
    if (finger != touch.finger || !isVisible() || !isEditing()) return;
    if ((touch.position - touch.start).length() < tremble) return;
    setVisible(false);
    TileMapListener->dragTo(touch.position);
}

void CTChangeCircle::ended(const Touch& touch) {
    if (finger != touch.finger) return;
    finger.reset();
    if (!piece) return Clean();
    const bool hasDragged = !isVisible();
    if (AdornNode* next = isEditing() && !hasDragged ? nextAt(touch.position) : nullptr) {
        Clean();
        return next->addCircleNode();
    }
    setVisible(true);
    if (TileMapListener->Touch_Key) {
        if (piece->type_id == FURNITURE_FLOOR || dynamic_cast<StandingAdorn*>(piece.get())) CTTileData->retestPieces();
        // A stroke of the brush that ends on a covered cell leaves nothing behind there.
        if (CTAdornData->Brush_ON_OFF && coversACell(*piece) && piece->outMapState) return takeOffMap();
    }
    setCirclePos();
}
