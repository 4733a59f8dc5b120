#include "app/CTAdorn/CTChangeCircle.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "app/CTAdorn/AdornControls.h"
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
#include "app/MapTile/TileMapListener.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/events/FurnitureEvents.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/MapFrame.h"
#include "app/public/PlayAway.h"
#include "app/public/QvSound.h"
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

constexpr double ringScale = 0.7;
constexpr double tremble = 5;          // a finger that moves less is not dragging
constexpr double brushStep = 10;       // on the map; a piece of wall is 40 wide
constexpr int tapsOutsideFrom = 2000;  // until this step, the tutorial needs the ring, so taps outside don't close it

AdornNode* piece() { return TileMapListener->selection(); }
bool isEditing() { return TileMapListener->getTouchListenerOnMain(); }
bool isDoor(const AdornNode& node) { return node.type_id == FURNITURE_DOOR; }
bool hangsOnWall(const AdornNode& node) {
    return node.type_id == FURNITURE_WALLPAPER || node.type_id == FURNITURE_WALL_ORNAMENT;
}

// Whether the brush has put the piece where it can't stay. Such a piece is taken away when the touch ends.
bool isStray(const AdornNode& node) { return node.isBrush() && node.outMapState; }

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
    setScale(ringScale);
    setVisible(false);

    // Another finger may be dragging the piece, so the piece is put down before a button acts.
    const auto bind = [this](const char* button, void (CTChangeCircle::*act)()) {
        onTap(uimap[button], [this, act] {
            putDown();
            if (piece()) (this->*act)();
        });
    };
    bind("Button_turn", &CTChangeCircle::turn);
    uimap.widget("Button_turn").countEachTap();
    bind("Button_cancel", &CTChangeCircle::TouchForRemove);
    bind("Button_sure", &CTChangeCircle::copy);
    bind("Button_uplvl", &CTChangeCircle::TouchForUpLevel);
    bind("Button_attribute", &CTChangeCircle::fill);
    onWayOut(uimap["Button_move"], [this] { confirm(); });
    uimap.get<CheckBox>("CheckBox_brush").onSelect([this](bool on) {
        putDown();
        CTAdornData->Brush_ON_OFF = on;
    });

    // Takes every touch that no button takes. The mouse wheel ignores this listener, so it still zooms the map.
    TouchListener listener;
    listener.began = [this](const Touch& touch) { return began(touch); };
    listener.moved = [this](const Touch& touch) { moved(touch); };
    listener.ended = [this](const Touch& touch) { ended(touch); };
    listener.cancelled = [this](const Touch& touch) { released(touch); };
    listener.swallows = true;
    Loop::current()->dispatcher.listen(*this, std::move(listener));

    listenTo(*this, QvEvent::updateUpgradeUI, [this] { updateUpgradeUI(); });
    eachFrame([this](double) {
        if (!piece()) return;
        CTTileData->raiseNumbers(piece());
        standRoundPiece();
    });
}

CTChangeCircle* CTChangeCircle::current() { return dynamic_cast<CTChangeCircle*>(CTTileData->CircleNode.get()); }

Widget& CTChangeCircle::getButtonUI(int index) const {
    return uimap.widget(index == fillButton     ? "Button_attribute"
                        : index == turnButton   ? "Button_turn"
                        : index == removeButton ? "Button_cancel"
                                                : "Button_uplvl");
}

void CTChangeCircle::showUpgradeButton(bool always) {
    uimap["Button_uplvl"].setVisible(always || (piece() && piece()->only_id != 0));
}

// ---- opening and closing ----

void CTChangeCircle::SetAdornCircle(AdornNode& node) {
    if (CTTileData->CirclePerson) CTTileData->CirclePerson->Clean();
    if (node.art()) spotlight->raise(node);
    uimap.root->setVisible(true);
    for (const char* edits : {"Button_attribute", "Button_turn", "Button_cancel", "Button_sure"})
        uimap.widget(edits).setBright(isEditing());
    uimap["Button_turn"].setVisible(node.canTurn());
    uimap["Button_sure"].setVisible(!isDoor(node));
    uimap["Button_attribute"].setVisible(node.coversGround());
    uimap["CheckBox_brush"].setVisible(node.coversGround());
    uimap.get<CheckBox>("CheckBox_brush").setSelected(CTAdornData->Brush_ON_OFF);
    setVisible(true);
    showUpLevelTips(false);
    setCirclePos();
}

void CTChangeCircle::Clean() {
    putDown();
    finger.reset();
    if (upgradeui->isVisible()) {
        upgradeui->setVisible(false);
        upgradeui->removeFromParent();
        if (isEditing()) TileMapListener->setTouchListener(true);
    }
    setVisible(false);
    if (piece()) {
        piece()->hideJudgeLayer();
        showUpLevelTips(true);
        MapFrame->comeBack();
    }
    TileMapListener->CleanTouchNode();
    spotlight->switchOff();
    CTTileData->raiseNumbers();
}

void CTChangeCircle::setCirclePos() {
    if (!piece()) return;
    showUpgradeButton();
    standRoundPiece();
    piece()->showJudgeLayer();
}

// Moves the ring to its piece. Called in each frame, as the map may be zoomed or the controls around it may change.
void CTChangeCircle::standRoundPiece() {
    if (!isVisible() || upgradeui->isVisible()) return;
    const Vec2 middle = piece()->position() + piece()->middle();
    setPosition(middle + MapFrame->inward(*this, *uimap.root, middle));
}

// ---- the buttons ----

// Whether the player is arranging the restaurant. If not, he is asked whether he wants to.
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
    if (!CheckOnNotAdorn()) return;
    piece()->changeMyFix();
    CTTileData->retestPieces();
    setCirclePos();
    audio.playEffect(QvSound->sounds.sound_turn);
}

void CTChangeCircle::TouchForRemove() {
    if (!piece() || !CheckOnNotAdorn()) return;
    takeOffMap();
    audio.playEffect(QvSound->sounds.sound_delete_adorn);
}

void CTChangeCircle::takeOffMap() {
    const bool wasTried = isDoor(*piece()) && !CTAdornData->OnMap_Adorn_Data.contains(piece()->only_id);
    CTAdornData->takeOffMap(*piece());
    CTTileData->retestPieces();  // the piece may have been the floor of others
    if (wasTried) bringBackDoor();
    tellOfChange();
}

void CTChangeCircle::copy() {
    if (!CheckOnNotAdorn()) return;
    if (piece()->outMapState) return MoveMessage->show(Language->adorn.put_true_position);
    AddOnLastAdorn();
    audio.playEffect(QvSound->sounds.sound_copy);
    QvEventCenter->DispichEvent(QvEvent::UpdataDressUpLayer);
}

// Adds a copy of the piece on the same cells. The copy is marked red until the player drags it away.
void CTChangeCircle::AddOnLastAdorn() {
    if (!piece() || isDoor(*piece())) return;
    const int type = piece()->type_id;
    const auto& texts = Language->adorn;
    const auto tellLimit = [&](const FurnitureRow& row) {
        return row.furniture_name + texts.maxn_nums +
               (edition().countsInPieces ? texts.maxn_num_message(row.max_num) : std::to_string(row.max_num));
    };
    auto record = CTAdornData->takeCopy(type, piece()->prop_id, tellLimit);
    if (!record) return;
    record->m = piece()->Origin_Point.m;
    record->n = piece()->Origin_Point.n;
    record->direction = piece()->fix;
    Clean();
    const auto copy = CTAdornCenter->build(*record, type);
    if (!copy) return;
    parent()->addChild(copy);
    CTAdornData->AddLocalData(*copy);
    copy->addCircleNode();
}

void CTChangeCircle::fill() {
    if (CheckOnNotAdorn()) TouchOneForAll();
}

void CTChangeCircle::TouchOneForAll() {
    if (!piece()) return Clean();
    if (piece()->coversGround()) {
        piece()->layEverywhere();
    } else {
        Alert->show(formatted("{}{} type_id:{} level:{}", Language->adorn.only_floor_wall, piece()->prop_id,
                              piece()->type_id, piece()->level));
    }
    Clean();
    tellOfChange();
    playFillEffect();
    audio.playEffect(QvSound->sounds.sound_full);
}

void CTChangeCircle::TouchForUpLevel() {
    if (!piece() || !piece()->only_id) return MoveMessage->show(Language->adorn.not_have_adorn);
    finger.reset();  // the piece can't be dragged while this screen is open
    if (isEditing()) TileMapListener->setTouchListener(false);
    uimap.root->setVisible(false);
    spotlight->switchOff();
    upgradeui->HideTx();
    upgradeui->setVisible(true);
    if (!upgradeui->parent()) Loop::current()->scene()->addChild(upgradeui);  // over the controls round the map
    updateUpgradeUI();
}

void CTChangeCircle::updateUpgradeUI() {
    if (piece() && upgradeui->isVisible()) upgradeui->updateUpgradeUI(*piece());
}

// ---- fingers ----

bool CTChangeCircle::began(const Touch& touch) {
    if (finger) return true;
    if (grabs(touch.position)) {
        finger = touch.finger;
    } else {
        tappedOutside();
        // A quick second tap may select a piece that is there, but never a floor tile or wallpaper.
        if (nextAt(touch.position)) MapFrame->closedByTapAt(touch.position);
    }
    return true;
}

void CTChangeCircle::tappedOutside() {
    if (RoleData->player_info.guide >= tapsOutsideFrom) confirm();
}

// Whether a finger at `point` drags the piece. It does on the disc of the ring, and where a large piece sticks out of
// the disc.
bool CTChangeCircle::grabs(Vec2 point) const {
    if (!piece() || upgradeui->isVisible()) return false;
    if (uimap.widget("Image_1").hits(point)) return true;
    const TilePoint cell = *TileMapListener->TouchPointChangeForTileMap(point).cell;
    return piece()->ground().contains({double(cell.m), double(cell.n)});
}

// Returns the piece that a tap at `point` selects: the front one or, if a piece there is selected already, the next one
// behind it. After the last piece comes the first again. Floor and wallpaper lie behind them all, and can only be
// selected where they are bare.
AdornNode* CTChangeCircle::nextAt(Vec2 point) const {
    std::vector<AdornNode*> pieces;
    for (Node* node : parent()->inDrawingOrder() | std::views::reverse) {
        auto* other = dynamic_cast<AdornNode*>(node);
        if (other && !other->coversGround() && isTouchedAt(*other, point)) pieces.push_back(other);
    }
    if (pieces.empty()) return nullptr;
    const auto own = std::ranges::find(pieces, piece());
    AdornNode* next = own == pieces.end() || own + 1 == pieces.end() ? pieces.front() : own[1];
    return next == piece() ? nullptr : next;
}

void CTChangeCircle::moved(const Touch& touch) {
    if (finger != touch.finger || !piece() || !TileMapListener->canDrag()) return;
    if (!isVisible()) return drag(touch.previous, touch.position);
    if ((touch.position - touch.start).length() < tremble) return;
    pickUp(touch.start);
    drag(touch.start, touch.position);
}

void CTChangeCircle::pickUp(Vec2 point) {
    fromFinger = piece()->parent()->toWorld(piece()->position() + piece()->middle()) - worldPosition();
    anchor = *TileMapListener->TouchPointChangeForTileMap(point + fromFinger).cell;
    setVisible(false);
}

// With the brush on, the piece passes every cell on its way, however far the finger has come since the last frame.
void CTChangeCircle::drag(Vec2 from, Vec2 to) const {
    const auto onMap = [](Vec2 point) { return TileMapListener->TouchPointChangeForTileMap(point).place; };
    const int steps = piece()->isBrush() ? static_cast<int>((onMap(to) - onMap(from)).length() / brushStep) : 0;
    for (int step = 1; step < steps; ++step) movePiece(from + (to - from) * (static_cast<double>(step) / steps));
    movePiece(to);
}

void CTChangeCircle::movePiece(Vec2 point) const {
    point += fromFinger;
    if (hangsOnWall(*piece())) return piece()->MoveTouchEvent(TileMapListener->TouchPointChangeForWallPos(point));
    AdornMove move = TileMapListener->TouchPointChangeForTileMap(point);
    *move.cell = *move.cell - anchor;
    piece()->MoveTouchEvent(move);
}

void CTChangeCircle::ended(const Touch& touch) {
    const bool isTap = finger == touch.finger && piece() && isVisible() && isEditing();
    if (isTap && isStray(*piece())) return takeOffMap();
    if (AdornNode* next = isTap ? nextAt(touch.position) : nullptr) {
        Clean();
        return next->addCircleNode();
    }
    released(touch);
}

void CTChangeCircle::released(const Touch& touch) {
    if (finger != touch.finger) return;
    finger.reset();
    putDown();
}

// Ends a drag: the piece stays where the finger has brought it.
void CTChangeCircle::putDown() {
    const bool inHand = piece() && !isVisible();
    if (!inHand || !isRunning()) return;  // not running: the map is being rebuilt
    finger.reset();
    setVisible(true);
    piece()->EndTouchEvent();
    CTTileData->retestPieces();
    if (isStray(*piece())) return takeOffMap();
    MapFrame->comeBack();  // at the new place, other controls may be in the way
    setCirclePos();
}
