#include "ClientTest.h"
#include "app/CTAdorn/CTPropNode.h"
#include "app/CTXunLu/CTPersonNode.h"
#include "app/DataCenter/A_star.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Define.h"
#include "app/Language.h"
#include "app/public/CTButtonTalk.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"

using namespace engine;

void PrintTo(TilePoint cell, std::ostream* out);  // in map_test.cpp

namespace {

constexpr int floorTile = 1010101, tableFor1 = 1010201, tableFor2 = 1010202, tableFor4 = 1010203;
constexpr int checkout = 1010301, smallStove = 1010401, mediumStove = 1010402;
constexpr int wallpaper = 1010501, window = 1010601, wideWindow = 1020602, plant = 1010703, door = 1010801;

struct AdornNodeTest : ClientTest {
    AdornNodeTest() {
        useGameFiles();
        Language.load();
        ConfigData->init();
        loop.enterScene(map);
        CTTileData->TileMapUI = map;
        CTTileData->Tile_M = CTTileData->Tile_N = 8;
        for (int m = 0; m < 25; ++m) {
            for (int n = 0; n < 25; ++n) CTTileData->buildCell({m, n});
        }
        for (int m = 1; m <= 8; ++m) {
            for (int n = 1; n <= 8; ++n) CTTileData->cell({m, n})->floor_index = 1;
        }
        CTWallData->initWall();
    }
    ~AdornNodeTest() override {
        loop.clear();
        files = Files();
    }

    // A piece that the player owns has an id; one that he only tries out has none.
    Ref<AdornNode> put(int config_id, TilePoint cell, int direction = 1, int id = 0, int level = 1) {
        const int type = ConfigData->st_res_furniture.find(config_id)->furniture_type;
        const auto node = CTAdornCenter->build(
            {.id = id, .config_id = config_id, .level = level, .m = cell.m, .n = cell.n, .direction = direction}, type);
        if (node) map->addChild(node);
        return node;
    }
    Ref<CTPropNode> stand(int config_id, TilePoint cell, int direction = 1, int id = 0) {
        return dynamic_cast<CTPropNode*>(put(config_id, cell, direction, id).get());
    }
    static void drag(AdornNode& node, TilePoint way) {
        node.MoveTouchEvent({way, {}});
        node.EndTouchEvent();
    }
    static bool taken(TilePoint cell) { return CTTileData->cell(cell)->index == 1; }
    static int environment(TilePoint cell) { return CTTileData->cell(cell)->HJ_num; }
    static int comfort(TilePoint cell) { return CTTileData->cell(cell)->SS_num; }
    // Whether each cell is taken and has a floor tile, and the environment and comfort that it gets.
    static std::vector<int> cells() {
        std::vector<int> all;
        for (int m = 1; m <= 8; ++m) {
            for (int n = 1; n <= 8; ++n) {
                const auto& cell = *CTTileData->cell({m, n});
                all.insert(all.end(), {cell.index, cell.floor_index, cell.HJ_num, cell.SS_num});
            }
        }
        return all;
    }

    Ref<Node> map = make<Node>();
};

TEST_F(AdornNodeTest, GivesToItsSurroundingsForAsLongAsItStands) {
    const auto bare = cells();
    const int given = ConfigData->st_res_furniture_level.find(plant).front().attribute1_value;
    const auto table = stand(tableFor1, {1, 1});
    const auto pot = put(plant, {3, 3}, 1, 7);
    EXPECT_EQ(comfort({1, 2}), ConfigData->st_res_furniture_level.find(tableFor1).front().attribute2_value +
                                   ConfigData->st_res_furniture_level.find(tableFor1).front().attribute1_value)
        << "to its own cells";
    EXPECT_EQ(environment({3, 3}), 0) << "to others only";
    EXPECT_EQ(environment({6, 6}), given);
    EXPECT_EQ(environment({7, 3}), 0);

    pot->level = 2;
    pot->initImagePath();
    EXPECT_EQ(environment({6, 6}), ConfigData->st_res_furniture_level.find(plant)[1].attribute1_value);
    pot->MoveTouchEvent({TilePoint{1, 1}, {}});
    EXPECT_EQ(environment({5, 5}), 0) << "not while it is carried";
    pot->MoveTouchEvent({TilePoint{0, 0}, {}});
    pot->EndTouchEvent();
    pot->level = 3;  // turning the piece must leave nothing of the old level's effect behind
    dynamic_cast<CTPropNode&>(*pot).changeMyFix();

    pot->removeProp();
    table->removeProp();
    EXPECT_EQ(cells(), bare);
    EXPECT_TRUE(CTTileData->Prop_info.empty());
    EXPECT_TRUE(map->children().size() == CTWallData->WallMapData.size() + 1)
        << "only the walls and the lintel are left";
    EXPECT_EQ(CTAdornData->getBagsId(plant, 3), std::vector<int>{7});
}

TEST_F(AdornNodeTest, TurnsRedWhereItCantStay) {
    const auto stove = stand(smallStove, {2, 2});
    const auto table = stand(tableFor4, {4, 4}, 2, 5);
    EXPECT_FALSE(stove->outMapState);
    EXPECT_TRUE(taken({2, 4}) && taken({7, 5}) && !taken({8, 5}));
    EXPECT_TRUE(CTAdornData->Local_move_Adorn.empty()) << "what has only been loaded is no change";

    drag(*table, {-2, -2});
    EXPECT_TRUE(table->outMapState);
    EXPECT_EQ(table->Origin_Point, (TilePoint{2, 2}));
    EXPECT_TRUE(taken({2, 4}) && !taken({7, 5}) && !taken({5, 3})) << "the stove keeps its cells";
    EXPECT_EQ(table->z(), TileMap_Zorde::Adorn_Erroy);
    EXPECT_TRUE(CTAdornData->Local_move_Adorn.contains(5));

    stove->removeProp();
    EXPECT_TRUE(table->CheckOnBrushIndex());
    EXPECT_TRUE(taken({5, 3})) << "it has the cells on which it stands now";
    EXPECT_FALSE(table->getWrapToAbs().empty());

    drag(*table, {99, 99});
    EXPECT_EQ(table->Origin_Point, (TilePoint{5, 7})) << "no finger takes it out of the room";
    CTTileData->cell({8, 8})->floor_index = 0;
    table->CheckOnFloorIndex();
    EXPECT_TRUE(table->outMapState && !taken({5, 7}));
}

TEST_F(AdornNodeTest, IsDrawnByItsOwnCellAfterItWasRed) {
    const auto table = stand(tableFor1, {1, 1}), middle = stand(plant, {4, 4}), obstacle = stand(plant, {6, 4});
    drag(*table, {5, 3});
    ASSERT_TRUE(table->outMapState);
    obstacle->removeProp();
    ASSERT_TRUE(table->CheckOnBrushIndex());
    CTTileData->RefreshAllZorder();
    EXPECT_GT(table->z(), middle->z());
}

TEST_F(AdornNodeTest, PeopleWalkOverTheFloorWhereItStood) {
    const auto stove = stand(smallStove, {1, 1}), removed = stand(plant, {4, 4}), carried = stand(plant, {6, 4});
    CTTileData->RefreshAllZorder();
    removed->removeProp();
    drag(*carried, {-5, -3});
    ASSERT_TRUE(carried->outMapState);
    CTTileData->cell({8, 8})->floor_index = 0;
    const std::int64_t floor = put(floorTile, {8, 8})->z();
    EXPECT_GT(CTTileData->cell({4, 4})->z, floor);
    EXPECT_GT(CTTileData->cell({6, 4})->z, floor);
}

TEST_F(AdornNodeTest, WhoStandsWhereATableIsPutIsBehindIt) {
    const auto waiter = make<CTPersonNode>(Employee{6001});
    map->addChild(waiter);
    waiter->standOn({4, 4});
    const auto wall = stand(plant, {1, 1}), table = stand(tableFor4, {6, 4});
    drag(*table, {-3, 0});
    ASSERT_TRUE(taken({4, 4}));
    step();
    EXPECT_LT(waiter->z(), table->z());
    EXPECT_GT(waiter->z(), wall->z());
    drag(*table, {3, 0});
    drag(*wall, {3, 2});
    step();
    EXPECT_GT(waiter->z(), wall->z()) << "he need not walk for it";
}

TEST_F(AdornNodeTest, TheFountainPlays) {
    const auto fountain = put(1010712, {1, 1});
    EXPECT_FALSE(fountain->descendant("Image_table")->isVisible()) << "a figure stands in place of the picture";
}

TEST_F(AdornNodeTest, TurnsToWhereItFits) {
    const auto table = stand(tableFor1, {8, 2});
    table->changeMyFix();
    EXPECT_EQ(table->fix, 3) << "2 would leave the room";
    const auto stove = stand(mediumStove, {1, 1}, 3);
    EXPECT_EQ(stove->fix, 1) << "it has no third direction";
    stove->changeMyFix();
    EXPECT_EQ(stove->Prop_Size, (TilePoint{3, 2}));
    ASSERT_EQ(stove->SitTab.size(), 4u);
    EXPECT_TRUE(stove->SitTab[0].menuUI && stove->pos_node) << "its places turn with it";
    EXPECT_EQ(stove->SitTab[0].menuUI->name(), "pos_menu4");

    const auto blocked = stand(tableFor1, {3, 5});
    put(plant, {4, 5});
    blocked->changeMyFix();
    EXPECT_TRUE(blocked->fix == 2 && blocked->outMapState);
    EXPECT_FALSE(taken({3, 6}));
}

TEST_F(AdornNodeTest, TellsWherePeopleSitAndStand) {
    using Cells = std::vector<TilePoint>;
    const struct {
        int config_id, direction;
        TilePoint cell;
        Cells seats, access;
    } cases[] = {
        {checkout, 1, {3, 3}, {}, {{4, 5}, {3, 5}}},
        {checkout, 2, {3, 3}, {}, {{5, 4}, {5, 3}}},
        {checkout, 3, {3, 3}, {}, {{4, 2}, {3, 2}}},
        {checkout, 4, {3, 3}, {}, {{2, 4}, {2, 3}}},
        {tableFor1, 1, {1, 1}, {{1, 1}}, {{2, 2}, {2, 1}, {1, 3}}},
        {tableFor1, 4, {1, 8}, {{2, 8}}, {{3, 8}, {2, 7}, {1, 7}}},
        {tableFor2, 2, {2, 1}, {{2, 1}, {5, 1}}, {{6, 1}, {5, 2}, {4, 2}, {3, 2}, {2, 2}, {1, 1}}},
        {tableFor4, 1, {7, 5}, {{7, 5}, {8, 5}, {7, 8}, {8, 8}}, {{8, 4}, {7, 4}, {6, 8}, {6, 7}, {6, 6}, {6, 5}}},
        {tableFor4, 2, {5, 7}, {{5, 7}, {5, 8}, {8, 7}, {8, 8}}, {{8, 6}, {7, 6}, {6, 6}, {5, 6}, {4, 8}, {4, 7}}},
    };
    for (const auto& [config_id, direction, cell, seats, access] : cases) {
        const auto node = stand(config_id, cell, direction);
        Cells found;
        for (int seat = 1; const auto place = node->getSitPosToMap(seat); ++seat) found.push_back(*place);
        EXPECT_EQ(found, seats) << config_id << " in direction " << direction;
        EXPECT_EQ(node->getWrapToAbs(), access) << config_id << " in direction " << direction;
        node->removeProp();
    }
}

TEST_F(AdornNodeTest, ARestaurantOpensWhenEverythingCanBeReached) {
    put(door, {});
    put(checkout, {1, 1}, 2);
    put(tableFor1, {4, 1}, 2);
    const auto stove = stand(smallStove, {1, 4});
    EXPECT_TRUE(CTAdornData->GetAdornCheckData());
    EXPECT_EQ(CTAdornData->GetAdornCheckData().stoves.front()->wrap_pos.size(), 5u);

    const auto pot = put(plant, {2, 5});
    for (const TilePoint cell : {TilePoint{1, 3}, {2, 4}, {2, 6}, {1, 7}}) put(plant, cell);
    const auto marks = stove->children().size();
    const auto found = CTAdornData->GetAdornCheckData();
    ASSERT_FALSE(found);
    CTAdornData->tellFault(found);
    ASSERT_EQ(stove->children().size(), marks + 1);
    EXPECT_TRUE(stove->children().back()->isVisible()) << "the one that is walled in is marked";

    drag(*pot, {1, 0});
    const auto blocked = CTAdornData->GetAdornCheckData().fault;
    ASSERT_TRUE(blocked && blocked->cell);
    EXPECT_TRUE(A_star->isWalkable(*blocked->cell) && A_star->distance(*blocked->cell, {2, 5}) == 2)
        << "before what is in the way of the free cell";
}

TEST_F(AdornNodeTest, AnArrowMarksWhatCanBeRaised) {
    RoleData->player_info.ct_level = 2;
    const auto pot = put(plant, {3, 3}, 1, 7);
    const auto shown = [&](AdornNode& node) {
        const Node* arrow = node.descendant("Image_1");
        return arrow && arrow->parent()->isVisible();
    };
    EXPECT_TRUE(shown(*pot));
    EXPECT_FALSE(shown(*put(plant, {5, 5}))) << "not bought yet";
    dynamic_cast<CTPropNode&>(*pot).setErrorTip(true);
    const auto isOver = [&](const Ref<Node>& part) { return part->z() > pot->UpLevel_TipUI->z(); };
    EXPECT_TRUE(std::ranges::any_of(pot->children(), isOver)) << "the mark of a blocked piece lies over it";
    pot->level = 2;
    pot->initImagePath();
    EXPECT_FALSE(shown(*pot)) << "the restaurant is too small for the next level";

    RoleData->player_info.ct_level = 3;
    settings.set("UpLevelKey", false);
    CTButtonTalk->CheckUpdataAdornForMap();
    EXPECT_FALSE(shown(*pot)) << "the player wants none";
    settings.set("UpLevelKey", true);
    CTButtonTalk->CheckUpdataAdornForMap();
    EXPECT_TRUE(shown(*pot));
}

TEST_F(AdornNodeTest, TheBrushLaysACopyOnEveryCellItLeaves) {
    for (int n = 1; n <= 8; ++n) CTTileData->cell({3, n})->floor_index = 0;
    const auto tile = put(floorTile, {3, 3}, 1, 1);
    const auto other = put(floorTile, {3, 5}, 1, 2);
    for (int id = 11; id <= 14; ++id) CTAdornData->addAdornToBag(floorTile, id, id);
    CTAdornData->Brush_ON_OFF = true;
    for (const int way : {1, 2, 3}) tile->MoveTouchEvent({TilePoint{0, way}, {}});
    tile->EndTouchEvent();
    std::vector<std::pair<TilePoint, int>> laid;
    for (const auto& node : CTTileData->floor_info) laid.emplace_back(node->Origin_Point, node->only_id);
    EXPECT_EQ(laid, (std::vector<std::pair<TilePoint, int>>{{{3, 4}, 13}, {{3, 3}, 14}, {{3, 5}, 2}, {{3, 6}, 1}}));
    EXPECT_FALSE(tile->outMapState);

    drag(*tile, {0, -1});
    EXPECT_TRUE(tile->outMapState);
    tile->removeProp();
    EXPECT_EQ(CTTileData->cell({3, 5})->floor_index, 1) << "the floor of the other tile";
    EXPECT_EQ(CTTileData->cell({3, 6})->floor_index, 1) << "a copy lies where it was taken from";

    const auto& row = *ConfigData->st_res_furniture.find(floorTile);
    CTAdornData->OnBag_Adorn_Data.clear();
    CTTileData->floor_info.assign(static_cast<std::size_t>(row.max_num), other);
    drag(*other, {0, 2});
    ASSERT_FALSE(dialogs.empty());
    EXPECT_EQ(dialogs.back().msg, Language->adorn.maxn_nums_floor + std::to_string(row.max_num));
}

TEST_F(AdornNodeTest, WallsHoldWhatFitsOnThem) {
    const auto paper = put(wallpaper, {0, 4}), ivy = put(wideWindow, {0, 3});
    EXPECT_EQ(paper->fix, 1);
    EXPECT_FALSE(ivy->outMapState) << "a window hangs over the wallpaper";
    EXPECT_GT(ivy->z(), paper->z());
    EXPECT_TRUE(put(window, {0, 4})->outMapState) << "but not over another";
    const auto pane = put(window, {0, 6}), under = put(wallpaper, {0, 6}), red = put(wallpaper, {0, 6});
    ASSERT_TRUE(red->outMapState);
    EXPECT_LT(red->z(), pane->z()) << "wallpaper hangs behind windows even where it can't stay";
    drag(*under, {0, 4});
    EXPECT_GT(under->z(), paper->z()) << "the paper in the player's hand hides the other one";

    ivy->MoveTouchEvent({TilePoint{8, 0}, {}});
    EXPECT_EQ(ivy->fix, 1) << "it is never bent round a corner";
    drag(*ivy, {7, 0});
    EXPECT_TRUE(ivy->fix == 2 && !ivy->outMapState && ivy->Origin_Point == (TilePoint{7, 0}));
    EXPECT_TRUE(CTWallData->cell({8, 0})->prop_index == 1 && CTWallData->cell({0, 3})->prop_index == 0);

    CTWallData->SetDownWallLook(CTWallData->Down_Wall_See = true);
    const TilePoint doorway = CTWallData->Door_Point;
    drag(*paper, doorway);
    EXPECT_TRUE(paper->outMapState);
    const auto first = put(door, {}, 4, 3);
    EXPECT_TRUE(first->Origin_Point == doorway && !first->outMapState && first->isVisible());
    EXPECT_TRUE(put(door, {})->outMapState) << "there is room for one";
    first->removeProp();
    EXPECT_EQ(CTWallData->cell(doorway)->door_index, 0);

    EXPECT_FALSE(put(window, {0, 9}, 1, 42)) << "the room has changed";
    EXPECT_EQ(CTAdornData->getBagsId(window, 1), std::vector<int>{42});
}

}  // namespace
