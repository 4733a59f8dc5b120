// Whatever a player does, the map, the warehouse and the server agree.
#include <random>

#include "Arranging.h"
#include "app/CTAdorn/CTChangeCircle.h"
#include "app/DataCenter/FurnitureData.h"
#include "app/texts/FurnitureTexts.h"
#include "shop.pb.h"

using namespace engine;
using testing::Contains;

namespace {

int fromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

struct Whimsical : Arranging {
    int below(int bound) { return static_cast<int>(random() % static_cast<unsigned>(bound)); }
    TilePoint anyCell() { return {below(CTTileData->Tile_M + 1), below(CTTileData->Tile_N + 1)}; }
    // A point of the map that no control covers: on a cell, or on a piece that rises above it.
    Vec2 anyPoint() {
        for (;;) {
            const Vec2 point = onScreen(anyCell()) + Vec2{0, below(3) ? 0.0 : 90.0};
            if (Rect{40, 120, 1000, 580}.contains(point)) return point;
            lookAt(*onMap().front());
        }
    }
    bool tapIfThere(const Target& target) {
        if (!canTap(target)) return false;
        tap(target);
        return true;
    }
    // Waits, and closes what pops up, until nothing keeps the player from arranging.
    void calmDown() {
        do {
            settle();
            awaitMap();
            pass(0.5);
        } while (tapIfThere("Button_OK") || tapIfThere("Button_NO") || Alert->isUp());
    }

    void arrangeAgain() {
        while (!canTap("Button_arrange")) calmDown();  // a new level may be celebrated at any moment
        arrange();
    }

    void useRing() {
        if (below(2)) {
            const Vec2 from = CTChangeCircle::current()->worldPosition();
            const Vec2 to = from + onScreen(anyCell()) - onScreen(selected()->Origin_Point);
            return below(3) ? dragAt(from, to) : dragWithTwoFingers(from, to);
        }
        const char* buttons[] = {"Button_turn", "Button_sure",      "Button_cancel",  "Button_move",
                                 "Button_move", "Button_attribute", "CheckBox_brush", "Button_uplvl"};
        tapIfThere(buttons[below(8)]);
        if (tapIfThere("Button_buy")) calmDown();
    }
    // Drags with one finger, while the other one rests on something, presses it, or drags as well.
    void dragWithTwoFingers(Vec2 from, Vec2 to) {
        const char* controls[] = {"Image_showwall", "Image_showcomfort", "Button_turn", "Button_cancel"};
        const char* control = controls[below(4)];
        const Vec2 other = below(2) && canTap(control) ? middleOf(control) : anyPoint();
        const bool isFirst = below(2), drags = below(2);
        Dispatcher& touch = Loop::current()->dispatcher;
        touch.fingerDown(isFirst, from);
        touch.fingerDown(!isFirst, other);
        step();
        for (const double share : {0.3, 0.7, 1.0}) {
            touch.fingerMoved(isFirst, from + (to - from) * share);
            if (drags) touch.fingerMoved(!isFirst, other + Vec2{200, 100} * share);
            if (share > 0.5 && below(3) == 0) touch.fingerUp(!isFirst);
            step();
        }
        const bool liftsFirst = below(2);
        touch.fingerUp(liftsFirst);
        step();
        touch.fingerUp(!liftsFirst);
    }
    void useShop() {
        const char *tabs[] = {"goumai", "goumai", "cangku", "gouwuche"},
                   *categories[] = {"diban", "zhuoyi", "qiang", "qiangshi", "dishi"};
        const int tab = below(4);
        toShop(tabs[tab], tab < 3 ? categories[below(5)] : "");
        pass(0.5);
        if (!shows("Node_empty")) {
            const char* controls[] = {"Button_buy", "Button_buy", "Button_lvlup", "Button_sellout"};
            tap(below(2) ? "Image_furniture" : controls[tab]);
            pass(0.6);
            tapIfThere("Button_YES");
            calmDown();
        }
        tapIfThere("Button_down");
        waitFor("Button_furniture");
    }
    // Saves as a player would: he first removes the red pieces.
    void saveSomehow() {
        for (AdornNode* node : onMap()) {
            if (!node->outMapState) continue;
            CTChangeCircle::current()->Clean();
            lookAt(*node);
            node->addCircleNode();
            if (selected()) tap("Button_cancel");
        }
        const int trouble = below(6);
        network.holdsReplies = trouble < 3;
        if (trouble == 0 && RoleData->player_info.ct_level < 5) grow();
        const auto told = std::ranges::count(toasts, Language->adorn.save_succeed);
        confirm("Button_3");
        if (trouble == 1) cutConnection();
        if (trouble == 2) return comeBack();
        network.holdsReplies = false;
        calmDown();
        const bool saved = std::ranges::count(toasts, Language->adorn.save_succeed) > told;
        if (!saved || CTAdornData->roomWaits) return giveUp();  // a larger room waits to be built
        expectAgreement();
    }
    // Ends the game, whatever is under way, and starts it again.
    void comeBack() {
        endClient();
        network.holdsReplies = false;
        startClient();
        enter();
        calmDown();
        expectAgreement();
        const auto found = CTAdornData->GetAdornCheckData();
        EXPECT_TRUE(found) << found.fault->text;
        for (const AdornNode* node : onMap()) EXPECT_FALSE(node->outMapState) << node->prop_id;
        arrangeAgain();
    }
    void giveUp() {
        leave();
        calmDown();
        expectAgreement();
        arrangeAgain();
    }
    void playOnce() {
        if (shows("Button_closeSign")) tapAt({100, 400});  // outside the upgrade window, which closes it
        const int whim = below(100);
        const bool ringIsInTheWay = !shows("Button_furniture") || !shows("Image_showwall");
        if (whim < 30 && ringIsInTheWay) CTTileData->closeRing();
        if (whim < 7) return saveSomehow();
        if (whim < 9) return giveUp();
        if (whim == 9 && below(3) == 0) return comeBack();
        if (whim < 10) return confirm(below(2) ? "Image_clearwall" : "Image_clearfloor");
        if (whim < 12) return cutConnection();
        if (whim < 13 && RoleData->player_info.ct_level < 5) return grow();
        if (whim < 15) return tap("Image_showwall");
        if (whim < 17) return give(PROP_GOLD_ID, 50'000);
        if (whim < 30) return useShop();
        if (selected()) return lookAt(*selected()), useRing();
        tapAt(anyPoint());
    }

    std::mt19937 random{static_cast<unsigned>(fromEnvironment("MONKEY_SEED", 16))};
};

// MONKEY_STEPS=10000 lets him play longer, MONKEY_SEED=7 plays another game.
TEST_F(Whimsical, MapWarehouseGoldAndServerAgreeAfterThousandsOfSteps) {
    const auto idsOf = [](const Pieces& pieces) {
        std::vector<int> ids;
        for (const auto& [id, piece] : pieces) ids.push_back(id);
        return ids;
    };
    arrange();
    for (int step = 1; step <= fromEnvironment("MONKEY_STEPS", 2000) && !HasFailure(); ++step) {
        SCOPED_TRACE(step);
        playOnce();
        calmDown();
        EXPECT_EQ(idsOf(onClient()), idsOf(onServer())) << "each piece is somewhere, and once";
        for (const AdornNode* node : onMap()) {
            if (node->only_id) continue;
            EXPECT_GE(FurnitureData->getShopCarNumber(node->prop_id), CTAdornData->getShopAdornNums(node->prop_id));
            EXPECT_THAT(CTAdornData->Local_Add_Adorn, Contains(node));
        }
    }
    leave();
    expectAgreement();
    restartClient();
    expectAgreement();
    EXPECT_GT(RoleData->player_info.ct_level, 2);
    for (const auto count : {sent<wire::CShopping>().size(), sent<wire::CSetAdorns>().size(),
                             sent<wire::CSaleAdorn>().size(), sent<wire::CAdornLevelUp>().size()})
        EXPECT_GE(count, 3u) << "his whims have tried everything";
}

}  // namespace
