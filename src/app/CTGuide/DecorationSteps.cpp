// The tutorial at restaurant level 2: the player furnishes the larger room, and moves on to the next chapter.
#include <algorithm>

#include "app/CTAdorn/CTChangeCircle.h"
#include "app/CTAdorn/CTDressUpLayer.h"
#include "app/CTAdorn/UpgradeLayer.h"
#include "app/CTGuide/CTGuide.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/Furniture/FurnitureLayer.h"
#include "app/MainUI/MainScene.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MyApp.h"
#include "app/chapter/ChapterLayer.h"
#include "app/public/items/RewardTip.h"
#include "engine/files/Settings.h"
#include "engine/scene/Loop.h"

using namespace engine;

namespace {

constexpr std::int64_t furnitureGold = 188888;  // the server gives it at the checkpoint
constexpr TilePoint floorCell{6, 3}, spareFloorCell{2, 2}, wallCell{0, 4};
enum Table { previewed, forOne, forTwo };  // for CTTileData->CheckGuide()
constexpr double leeway = 0.12, pull = 0.2;
constexpr double tableHeight = 44;

// Returns the floor tile on the usual cell or, if the player has removed that tile, any other.
AdornNode* floorTile() {
    for (const TilePoint cell : {floorCell, spareFloorCell})
        if (AdornNode* tile = CTTileData->getFloorNode(cell)) return tile;
    return CTTileData->floor_info.empty() ? nullptr : CTTileData->floor_info.front().get();
}
AdornNode* wallPiece() {
    if (AdornNode* paper = CTWallData->getWallNode(wallCell)) return paper;
    const auto other = std::ranges::find_if(
        CTWallData->Wall_info, [](const auto& paper) { return !CTWallData->isFront(paper->Origin_Point); });
    return other == CTWallData->Wall_info.end() ? nullptr : other->get();
}
std::function<AdornNode*()> table(Table which) {
    return [which] { return CTTileData->CheckGuide(which); };
}

// Returns where a piece is on the screen. Furniture is measured by the cells on which it stands, so that a table is
// framed with its chairs.
std::optional<Rect> placeOnMap(const AdornNode* piece) {
    const auto* standing = dynamic_cast<const StandingAdorn*>(piece);
    if (!standing || !standing->isShown()) return placeOf(piece);
    const auto middleOf = [](TilePoint cell) { return CTTileData->TileMapPointChangeForTouch(cell); };
    const TilePoint first = standing->Origin_Point, cells = standing->Prop_Size;
    const Vec2 middle = (middleOf(first) + middleOf(first + cells - TilePoint{1, 1})) * 0.5;
    const double width = CTTileData->TileSize.width * (cells.m + cells.n) / 2;
    return standing->parent()->toWorld().apply(
        Rect{middle.x - width / 2, middle.y - width / 4, width, width / 2 + tableHeight});
}

// Returns a target for a piece on the map. Each call of the target also moves the map a little, until the piece is near
// the middle of the screen, where no control hides it.
GuideTarget onMap(std::function<AdornNode*()> find) {
    return [find] {
        const auto piece = placeOnMap(find());
        if (!piece) return piece;
        const Size screen = Loop::current()->screenSize();
        const auto off = [](double middle, double length) {
            const double way = length / 2 - middle;
            return std::abs(way) > length * leeway ? way * pull : 0;
        };
        const Vec2 way{off(piece->x + piece->width / 2, screen.width),
                       off(piece->y + piece->height / 2, screen.height)};
        if (way != Vec2{}) MainMapListener->panBy(way);
        return placeOnMap(find());
    };
}

void centreMap() {
    const int level = RoleData->player_info.ct_level;
    MainMapListener->setMapPos(0, level > 10 ? -230 : level > 3 ? 100 : 180);
}

CTChangeCircle& ring() { return *CTChangeCircle::current(); }

}  // namespace

GuideTarget CTGuide::onRing(int button) {
    return targetOf([button]() -> Node* { return CTChangeCircle::current() ? &ring().getButtonUI(button) : nullptr; });
}

void CTGuide::leadToPiece(FindPiece find, Then next, Pointing how) {
    if (!find() && how.otherwise) return how.otherwise();
    const auto select = [find] {
        if (AdornNode* piece = find()) piece->addCircleNode();
    };
    lead(onMap(find), select, std::move(next), std::move(how));
}

void CTGuide::decorationStep(int step) {
    // The room couldn't be saved like this, so it goes back to what it was before.
    if (step >= 1090 && CTAdornData->isChanged()) {
        FurnitureData->clearShopCarData();
        CTAdornData->CancelPreviewData();
        return checkGuide();
    }
    const auto fill = [] { ring().TouchOneForAll(); };
    const Then praise = [this] { stage.talk(61, to(1060)); };
    switch (step) {
        case 800:
            closeScreens();
            return stage.talk(60, to(810));
        case 810:
            return stage.talk(63, [this] {
                RewardTip->addToShow(RW_PROP, PROP_GOLD_ID, furnitureGold);
                checkpoint(1000)();
            });
        case 1000:
        case 1010:
            return openArranging(taught::table, to(1020));
        case 1020:
            return leadToPiece(floorTile, to(1030), {.delay = 0.5, .otherwise = to(1040)});
        case 1030:
            return lead(onRing(CTChangeCircle::fillButton), fill, to(1040), {.otherwise = to(1040)});
        case 1040:
            return leadToPiece(wallPiece, to(1050), {.delay = 0.3, .unseen = 0.3, .otherwise = to(1060)});
        case 1050:
            return lead(onRing(CTChangeCircle::fillButton), fill, praise, {.otherwise = praise});
        case 1060:
            return lead(arranging["Button_furniture"], [this] { arranging->TouchOpenZxLayer(); }, to(1070));
        case 1070:
            return previewTable();
        case 1080:
            return stage.hand(arranging["Button_3"], [this] {
                saving = true;
                arranging->CheckGuide();
                // The shop may ask the player something before it saves.
                if (saving) stage.wait([] { return MyApp->isFinshClose; }, to(1080));
            });
        case 1090:
            return stage.talk(62, to(1100));
        case 1100:
            return openUpgrade(floorTile, 1120);
        case 1130:
            return openUpgrade(table(forOne), 1140);
        case 1150:
            return openUpgrade(table(forTwo), 1160);
        case 1120:
        case 1140:
        case 1160:
            return lead(targetOf([] {
                            return CTChangeCircle::current() ? ring().CheckGuide().CheckGuide().find("Button_buy")
                                                             : nullptr;
                        }),
                        [] {
                            ring().CheckGuide().TouchUpLevelForGuide();
                            ring().Clean();
                        },
                        checkpoint(step + 10), {.otherwise = withoutUpgrade(step + 10)});
        case 1170:
            return stage.talk(70, [this] {
                report(value() = 2000);
                centreMap();
                lead(arranging["Button_guanbi"], [this] { arranging->CloseLayer(); }, to(2000));
            });
    }
}

void CTGuide::openArranging(int furniture_id, Then next) {
    const auto open = [this, furniture_id] {
        centreMap();
        home->TouchOpenAdorn(furniture_id);
    };
    leadIntoRow("Button_arrange", open, next);
}

void CTGuide::previewTable() {
    Preview_Guide = value();
    const auto card = [this] { return shop ? shop->CheckGuide() : std::nullopt; };
    const auto leaveShop = [this] {
        if (shop) shop->enterPreViewState();
        if (CTChangeCircle::current()) ring().Clean();
    };
    const auto look = [card, leaveShop] { card()->TouchLookFunc(), leaveShop(); };
    const auto showTable = [this] {
        stage.hand(onMap(table(previewed)), to(1080), {.delay = 0.6, .tapsAnywhere = true, .otherwise = to(1080)});
    };
    lead(targetOf([card] { return card() ? card()->uimap.find("Image_quality") : nullptr; }), look, showTable,
         {.delay = 0.5, .otherwise = [this, leaveShop] { leaveShop(), to(1080)(); }});
}

void CTGuide::CheckSaveGuide(int verdict) {
    if (value() == Finished && verdict <= FurnitureDataModule::nothingToPay)
        settings.set(hasDecoratedKey, RoleData->player_info.player_id);
    if (!std::exchange(saving, false)) return;
    if (verdict > FurnitureDataModule::nothingToPay) return finish(Finished);
    checkpoint(1090)();
}

void CTGuide::openUpgrade(FindPiece find, int next) {
    const auto upgrade = [this, next] {
        lead(onRing(CTChangeCircle::upgradeButton), [] { ring().TouchForUpLevel(); }, to(next),
             {.otherwise = withoutUpgrade(next + 10)});
    };
    leadToPiece(std::move(find), upgrade, {.delay = 0.4, .unseen = 0.3, .otherwise = withoutUpgrade(next + 10)});
}

CTGuide::Then CTGuide::withoutUpgrade(int next) {
    return [this, next] {
        if (CTChangeCircle::current()) ring().Clean();
        checkpoint(next)();
    };
}

void CTGuide::chapterStep(int step) {
    switch (step) {
        case 2000:
            return stage.talk(80, to(2010));
        case 2010:
            return lead(home["Button_run"], [this] { home->TouchOpenChapter(); }, to(2020));
        case 2020:
            return lead(targetOf([this] { return chapters ? chapters->CheckGuide().find("Image_chapter") : nullptr; }),
                        [this] {
                            chapters->OpenChapterFunc(2, true);
                            chapters->CloseLayer();
                        },
                        checkpoint(2030), {.delay = 0.5});
        case 2030:
            return stage.talk(90, [this] {
                finish(edition().hasLessons ? TwoLevel_Guide : Finished);
                checkGuide();
                checkRuanGuide();
            });
        case TwoLevel_Guide:
            if (settings.getInteger("petGuide") >= Finished || pets) return;
            return leadIntoRow("Button_employee", [this] { home->TouchOpenPetScene(); }, [] {});
    }
}
