#include <cmath>
#include <functional>
#include <set>

#include "ClientTest.h"
#include "adorn.pb.h"
#include "app/CTAdorn/CTPropPath.h"
#include "app/DataCenter/A_star.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/Define.h"
#include "app/QVutil.h"
#include "app/events/FurnitureEvents.h"
#include "app/events/RestaurantEvents.h"
#include "app/texts/FurnitureTexts.h"
#include "engine/files/Files.h"
#include "rules/formulas/Decorations.h"

using namespace engine;

void PrintTo(TilePoint cell, std::ostream* out);  // in map_test.cpp

namespace {

constexpr int tile = 1010101, tableFor1 = 1010201, tableFor2 = 1010202, tableFor4 = 1010203, tableFor8 = 1010204;
constexpr int checkout = 1010301, smallStove = 1010401, mediumStove = 1010402, largeStove = 1010403;
constexpr int fence = 1010709, statue = 1020702, swing = 1020703, door = 1010801;

struct DecorationTest : ClientTest {
    DecorationTest() {
        useGameFiles();
        Language.load();
        ConfigData->init();
    }
    ~DecorationTest() override {
        loop.clear();
        files = Files();
    }
};

// ---- templates ----

// A template in one direction, as it stands on the map with its first cell at (0, 0).
struct Standing {
    explicit Standing(const AdornFacing& facing) : facing(facing), uimap(QVutil->createSceneNode(facing.layout)) {
        for (const auto* layer : {"prop_layer", "judge_layer"}) uimap[layer].setScale(facing.OverTurn, 1);
        uimap["prop_layer"].setPosition(uimap["prop_layer"].position().x, 0);
    }
    static TilePoint cellAt(Vec2 place) {
        const double across = place.x / 40, down = -place.y / 20;
        return {int(std::floor((down + across) / 2)), int(std::floor((down - across) / 2))};
    }
    // The cell below a part of the template that hangs `height` above the floor.
    TilePoint below(const std::string& name, double height = 0) const {
        return cellAt(uimap[name].toWorld(Vec2{0, -height}));
    }
    // The cells that the template's marks lie on; with `people`, only those where somebody sits or stands.
    std::set<TilePoint> cells(bool people = false) const {
        std::set<TilePoint> found;
        for (const auto& mark : uimap["judge_layer"].children()) {
            const bool counts = mark->child("Text_hj") && mark->child("Text_ss");
            if (counts || !people) found.insert(cellAt(mark->toWorld(Vec2{40, 20})));
        }
        return found;
    }

    AdornFacing facing;
    LayoutMap uimap;
};

TEST_F(DecorationTest, EverythingThatIsSoldCoversItsCellsInEachDirection) {
    int directions = 0;
    for (const auto& row : ConfigData->st_res_furniture) {
        for (const auto& facing : CTPropPath->CreateProp(row.furniture_id)) {
            SCOPED_TRACE(facing.layout + (facing.OverTurn < 0 ? " mirrored" : ""));
            ++directions;
            std::set<TilePoint> covered;
            for (int m = 0; m < facing.size.m; ++m) {
                for (int n = 0; n < facing.size.n; ++n) covered.insert({m, n});
            }
            EXPECT_EQ(Standing(facing).cells(), covered);
        }
    }
    EXPECT_EQ(directions, 2 * (4 + 3 * 2 + 4 + 3 * 2) + 10 * 4);
    EXPECT_TRUE(CTPropPath->CreateProp(tile).empty());
}

TEST_F(DecorationTest, OnlyShapesThatHaveATemplateAreKnown) {
    for (const int config_id : {tableFor1, tableFor8, checkout, smallStove, statue}) {
        FurnitureRow row = *ConfigData->st_res_furniture.find(config_id);
        std::swap(row.furniture_wide, row.furniture_long);
        EXPECT_TRUE(decorations::hasKnownShape(row)) << config_id;
        row.furniture_long = 6;
        EXPECT_FALSE(decorations::hasKnownShape(row)) << config_id;
    }
    FurnitureRow row = *ConfigData->st_res_furniture.find(tableFor4);
    row.table_num = 3;
    EXPECT_FALSE(decorations::hasKnownShape(row));
}

TEST_F(DecorationTest, ATableWithAnUnknownShapeIsRefusedWhenItIsLoaded) {
    const auto source = [](const std::string& file) {
        std::string content = engine::files.read("res/data/" + file);
        constexpr std::string_view fourSeats = R"("table_num": 4)";
        if (const auto at = content.find(fourSeats); at != content.npos) content[at + fourSeats.size() - 1] = '3';
        return content;
    };
    EXPECT_THAT([&] { std::make_unique<GameTables>()->load(source); },
                testing::ThrowsMessage<std::exception>(testing::HasSubstr(std::to_string(tableFor4))));
}

TEST_F(DecorationTest, PeopleSitAndStandOnTheirCellsInEachDirection) {
    using Cells = std::vector<TilePoint>;
    const struct {
        int config_id;
        std::vector<Cells> directions;
    } cases[] = {
        {tableFor1, {{{0, 0}}, {{0, 0}}, {{0, 1}}, {{1, 0}}}},
        {tableFor2, {{{0, 0}, {0, 3}}, {{0, 0}, {3, 0}}}},
        {tableFor4, {{{0, 0}, {1, 0}, {0, 3}, {1, 3}}, {{0, 0}, {0, 1}, {3, 0}, {3, 1}}}},
        {tableFor8,
         {{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {0, 3}, {1, 3}, {2, 3}, {3, 3}},
          {{0, 0}, {0, 1}, {0, 2}, {0, 3}, {3, 0}, {3, 1}, {3, 2}, {3, 3}}}},
        {checkout, {{{0, 0}}, {{0, 0}}, {{0, 1}}, {{1, 0}}}},
        {smallStove, {{{0, 1}}, {{1, 0}}}},
        {mediumStove, {{{1, 1}}, {{1, 1}}}},
        {largeStove, {{{1, 1}}, {{1, 1}}}},
    };
    for (const auto& [config_id, directions] : cases) {
        const auto facings = CTPropPath->CreateProp(config_id);
        ASSERT_EQ(facings.size(), directions.size()) << config_id;
        const auto& row = *ConfigData->st_res_furniture.find(config_id);
        for (std::size_t i = 0; i < facings.size(); ++i) {
            SCOPED_TRACE(formatted("{} in direction {}", config_id, i + 1));
            const Standing item(facings[i]);
            EXPECT_EQ(item.cells(true), std::set(directions[i].begin(), directions[i].end()));
            if (row.furniture_type != FURNITURE_TABLE) {
                const char* place = row.furniture_type == FURNITURE_STOVE ? "pos_node" : "cash_pos";
                EXPECT_EQ(item.below(place), directions[i].front());
                EXPECT_EQ(item.uimap[place].parent()->name(), "prop_layer");
                continue;
            }
            for (int seat = 1; seat <= row.table_num; ++seat) {
                const TilePoint cell = directions[i][seat - 1];
                EXPECT_EQ(item.below(formatted("pos_node{}", seat)), cell);
                // The dish lies on the table, in front of its guest.
                const bool behind = row.table_num > 1 ? seat <= row.table_num / 2 : i < 2;
                const TilePoint forward = facings[i].OverTurn > 0 ? TilePoint{0, 1} : TilePoint{1, 0};
                EXPECT_EQ(item.below(formatted("pos_menu{}", seat), 27), behind ? cell + forward : cell - forward);
            }
        }
    }
}

TEST_F(DecorationTest, PicturesFollowLevelAndDirection) {
    const auto& paths = *CTPropPath;
    const std::string root = "UI/decoration/";
    EXPECT_EQ(paths.WallTile(1), root + "wall/walldown/walldown-2.png");
    EXPECT_EQ(paths.WallTile(3, 1010501), root + "wall/101050101/101050101-1.png") << "without a level";
    EXPECT_EQ(paths.CashProp(3, checkout, 99), root + "checkout/101030103/101030103-1.png") << "the best there is";
    EXPECT_EQ(paths.SevenProp(4, statue, 1), root + "flooring/102070201/102070201-4.png");
    EXPECT_EQ(paths.SevenProp(3, swing, 1), root + "flooring/102070301/102070301-1.png");
    EXPECT_EQ(paths.SevenProp(3, fence, 1), root + "flooring/101070901/101070901-2.png");
    EXPECT_EQ(paths.SevenProp(1, fence), root + "flooring/101071101-1.png");
    EXPECT_EQ(paths.TableProp(tableFor4, 1).size(), 4u) << "without armrests";
    EXPECT_TRUE(paths.TableProp(tableFor4, 0).empty());
    EXPECT_EQ(paths.doorPath(), paths.doorPath(door, 1));
    EXPECT_EQ(paths.JudgeTileNature(9), "TileMaps/judges3.png");
    // Every level of everything has pictures of its own.
    for (const auto& row : ConfigData->st_res_furniture_level) {
        const int id = row.furniture_id, level = row.furniture_lvl;
        const std::string picture = std::to_string(row.pic_id);
        switch (ConfigData->st_res_furniture.find(id)->furniture_type) {
            case FURNITURE_FLOOR:
                EXPECT_THAT(paths.floorPath(id, level), testing::HasSubstr(picture));
                break;
            case FURNITURE_TABLE:
                EXPECT_FALSE(paths.TableProp(id, level).empty()) << picture;
                break;
            case FURNITURE_STOVE:
                EXPECT_FALSE(paths.CookProp(id, level).empty()) << picture;
                break;
            case FURNITURE_WALL_ORNAMENT:
                EXPECT_THAT(paths.WallProp(id, level), testing::HasSubstr(picture));
                break;
            case FURNITURE_DOOR:
                EXPECT_THAT(paths.doorPath(id, level)[1], testing::HasSubstr(picture));
                break;
            default:
                for (int direction = 1; direction <= 4; ++direction) {
                    const int type = ConfigData->st_res_furniture.find(id)->furniture_type;
                    EXPECT_THAT(type == FURNITURE_CHECKOUT    ? paths.CashProp(direction, id, level)
                                : type == FURNITURE_WALLPAPER ? paths.WallTile(direction, id, level)
                                                              : paths.SevenProp(direction, id, level),
                                testing::HasSubstr(picture));
                }
        }
    }
}

// ---- what the player owns ----

// A piece that is on the map as soon as it is made, until removeProp().
struct Item : StandingAdorn {
    Item(int config_id, int id, TilePoint cell, TilePoint size = {1, 1}) {
        type_id = ConfigData->st_res_furniture.find(config_id)->furniture_type;
        prop_id = config_id;
        only_id = id;
        Origin_Point = cell;
        Prop_Size = size;
        CTTileData->AddPropNode(*this);
        eachCell([](TileCellData& data) { data.index = 1; });
    }
    void eachCell(const std::function<void(TileCellData&)>& visit) {
        for (int m = 0; m < Prop_Size.m; ++m) {
            for (int n = 0; n < Prop_Size.n; ++n) {
                if (auto* data = CTTileData->cell(Origin_Point + TilePoint{m, n})) visit(*data);
            }
        }
    }
    void showJudgeLayer() override {}
    void hideJudgeLayer() override {}
    void addCircleNode() override {}
    bool CheckOnBrushIndex() override { return false; }
    void setErrorTip(bool shown) override { unreachable = shown; }
    void initImagePath() override { ++drawn; }
    void removeProp() override {
        CTAdornData->RemoveLocalData(*this);
        CTTileData->removePropData(*this);
    }
    std::vector<TilePoint> getWrapToAbs() const override {
        std::vector<TilePoint> free;
        const auto add = [&](TilePoint cell) {
            if (CTTileData->checkOnTileMap(cell) && !CTTileData->cell(cell)->index) free.push_back(cell);
        };
        for (int m = 0; m < Prop_Size.m; ++m)
            for (int n : {-1, Prop_Size.n}) add(Origin_Point + TilePoint{m, n});
        for (int n = 0; n < Prop_Size.n; ++n)
            for (int m : {-1, Prop_Size.m}) add(Origin_Point + TilePoint{m, n});
        return free;
    }

    bool unreachable = false;
    int drawn = 0;
};

wire::AdornData record(int id, int config_id, int level, TilePoint cell) {
    wire::AdornData data;
    data.set_id(id);
    data.set_config_id(config_id);
    data.set_level(level);
    data.set_state(cell.m ? 1 : 2);
    data.set_m(cell.m);
    data.set_n(cell.n);
    return data;
}

struct OwnedTest : DecorationTest {
    OwnedTest() { logIn(); }
    void stored(int config_id, int level, std::initializer_list<int> ids) {
        wire::SGetAllAdorn all;
        auto& group = *all.add_adorn_datas();
        group.set_config_id(config_id);
        group.set_level(level);
        for (const int id : ids) group.add_id(id);
        receive(all);
    }
    void gained(std::initializer_list<wire::AdornData> records) {
        wire::SNewAdorn news;
        for (const auto& data : records) *news.add_adorn_datas() = data;
        receive(news);
    }
    CTAdornDataModule& data = *CTAdornData;
};

TEST_F(OwnedTest, CopiesMoveBetweenMapAndWarehouse) {
    stored(tableFor1, 3, {31, 32});
    stored(tableFor1, 7, {71});
    stored(tableFor1, 3, {32});
    EXPECT_EQ(data.getAdornNumForType(tableFor1, FURNITURE_TABLE), 3) << "each once";
    EXPECT_EQ(data.getRemoveBagId(tableFor1, 5), std::nullopt);
    EXPECT_EQ(data.getBagsId(tableFor1, 3, 1), std::vector{31});

    const auto best = data.getBagAdornData(tableFor1);
    ASSERT_TRUE(best && best->id == 71 && best->level == 7);
    const auto node = make<Item>(tableFor1, 71, TilePoint{2, 2});
    data.AddLocalData(*node);
    EXPECT_TRUE(data.Local_move_Adorn.contains(71));
    EXPECT_EQ(data.getAdornNumForType(tableFor1, FURNITURE_TABLE), 3);

    // A piece that is taken off and put down again before the player saves counts as moved.
    node->level = 7;
    node->removeProp();
    EXPECT_TRUE(data.Local_remove_Adorn.contains(71) && !data.Local_move_Adorn.contains(71));
    EXPECT_EQ(data.getRemoveBagId(tableFor1, 7), 71);
    data.AddLocalData(*node);
    EXPECT_TRUE(!data.Local_remove_Adorn.contains(71) && data.Local_move_Adorn.contains(71));
    EXPECT_EQ(data.getSortAdornData(FURNITURE_TABLE).at(tableFor1), (CTAdornDataModule::Copies{{3, {31, 32}}}));

    data.sellAdornData({31, 32});
    EXPECT_TRUE(data.getSortAdornData(FURNITURE_TABLE).empty());
}

TEST_F(OwnedTest, WhatWasBoughtGetsItsIdByItsCell) {
    const auto left = make<Item>(fence, 0, TilePoint{2, 2}), right = make<Item>(fence, 0, TilePoint{5, 2});
    const auto gone = make<Item>(fence, 0, TilePoint{8, 2});
    data.Local_New_Adorn = {left, right, gone};
    gone->removeProp();
    gained({record(1, smallStove, 1, {0, 0})});  // a present arrives first
    gained({record(2, fence, 4, {5, 2})});       // and the purchase in two parts
    gained({record(3, fence, 1, {2, 2}), record(4, fence, 1, {8, 2})});
    EXPECT_EQ(std::tuple(left->only_id, right->only_id, right->level, gone->only_id), std::tuple(3, 2, 4, 0));
    EXPECT_EQ(data.OnMap_Adorn_Data.size(), 3u);

    data.Local_New_Adorn = {gone};
    gained({record(2, fence, 4, {0, 0})});
    EXPECT_EQ(data.OnMap_Adorn_Data.count(2), 0u) << "stored now";
    EXPECT_EQ(data.Local_New_Adorn.size(), 1u);
    gained({});
    EXPECT_TRUE(data.Local_New_Adorn.empty());
}

TEST_F(OwnedTest, PreviewsAreTakenOutOfTheCartLatestFirst) {
    std::vector<Ref<Item>> fences;
    for (int m = 1; m <= 3; ++m) fences.push_back(make<Item>(fence, 0, TilePoint{m, 1}));
    const auto other = make<Item>(statue, 0, TilePoint{5, 5});
    for (const auto& node : fences) data.AddLocalData(*node);
    data.AddLocalData(*other);
    data.AddLocalData(*fences[0]);  // the first fence is turned
    EXPECT_EQ(data.getShopAdornNums(fence), 3);
    data.removeShopAdorn(fence, 2);
    EXPECT_EQ(data.Local_Add_Adorn, (std::vector<Ref<AdornNode>>{fences[0], other}));
    EXPECT_TRUE(data.getSortAdornData(FURNITURE_FLOOR_ORNAMENT).empty()) << "never owned";
}

TEST_F(OwnedTest, RaisedCopiesKeepTheirPlace) {
    stored(tableFor1, 1, {1, 2});
    gained({record(3, tableFor1, 1, {4, 4})});
    const auto placed = make<Item>(tableFor1, 3, TilePoint{4, 4});
    watch(QvEvent::updateUpgradeUI);
    wire::SAdornLevelUp raised;
    for (const int id : {2, 3}) *raised.add_adorn_data() = record(id, tableFor1, 2, {0, 0});
    receive(raised);
    EXPECT_EQ(data.getSortAdornData(FURNITURE_TABLE).at(tableFor1), (CTAdornDataModule::Copies{{1, {1}}, {2, {2}}}));
    EXPECT_EQ(std::tuple(placed->level, placed->drawn, data.OnMap_Adorn_Data[3].level), std::tuple(2, 1, 2));
    EXPECT_EQ(events.size(), 1u);
}

// ---- whether the restaurant can open ----

// A room of 6 x 6 cells with its door before cell (6, 3).
struct RoomTest : DecorationTest {
    struct Place {
        int config_id;
        TilePoint cell, size{1, 1};
        bool red = false, marked = false;
    };
    RoomTest() {
        CTTileData->TileMapUI = map;
        CTTileData->Tile_M = CTTileData->Tile_N = 6;
    }
    void furnish(const std::vector<Place>& places, bool hasDoor = true) {
        CTTileData->Prop_info.clear();
        CTWallData->Wall_Prop_info.clear();
        for (int m = 0; m < 25; ++m) {
            for (int n = 0; n < 25; ++n) CTTileData->buildCell({m, n});
        }
        CTWallData->initWall();
        items.clear();
        for (const auto& place : places) {
            items.push_back(make<Item>(place.config_id, int(items.size()) + 1, place.cell, place.size));
            items.back()->outMapState = place.red;
        }
        if (!hasDoor) return;
        const auto leaf = make<Item>(door, 100, CTWallData->Door_Point);
        CTTileData->Prop_info.erase(CTTileData->Prop_info.begin());
        CTWallData->Wall_Prop_info.push_back(leaf);
    }

    Ref<Node> map = make<Node>();
    std::vector<Ref<Item>> items;
    const Place table{tableFor1, {2, 1}}, stove{smallStove, {4, 1}}, desk{checkout, {6, 1}};
};

TEST_F(RoomTest, TellsWhatKeepsTheRestaurantFromOpening) {
    const auto& text = Language->adorn;
    const Place barrier{fence, {1, 4}, {6, 1}};  // the door is above it
    const auto at = [](Place place, TilePoint cell, bool marked = false) {
        place.cell = cell;
        place.marked = marked;
        return place;
    };
    const struct {
        std::string fault;
        std::vector<Place> places;
        bool hasDoor = true;
    } cases[] = {
        {"", {table, stove, desk}},
        {text.adorn_place_fail, {{fence, {3, 3}, {1, 1}, true}}},
        {text.not_go_to_door, {}, false},
        {text.least_one_chairs, {stove, desk}},
        {text.least_one_kitchens, {table, desk}},
        {text.only_one_cashier, {table, stove}},
        {text.only_one_cashier, {table, stove, desk, at(desk, {6, 5})}},
        {text.not_road_door, {table, stove, desk, {fence, {6, 3}}}},
        {text.not_road_chairs, {at(table, {1, 1}, true), stove, desk, {fence, {2, 1}}, {fence, {1, 2}}}},
        {text.not_road_door_cashier, {table, stove, at(desk, {6, 6}), barrier}},
        {text.not_road_door_kitchen, {table, stove, at(stove, {4, 6}, true), desk, barrier}},
        {text.not_road_door_chair, {table, at(table, {2, 6}, true), stove, desk, barrier}},
    };
    for (const auto& [fault, places, hasDoor] : cases) {
        SCOPED_TRACE(fault);
        furnish(places, hasDoor);
        dialogs.clear();
        const auto found = CTAdornData->GetAdornCheckData();
        EXPECT_EQ(found.fault ? found.fault->text : "", fault);
        EXPECT_TRUE(dialogs.empty()) << "it only looks";
        if (!found) CTAdornData->tellFault(found);
        EXPECT_EQ(dialogs.size(), fault.empty() ? 0u : 1u);
        for (const auto& dialog : dialogs) EXPECT_EQ(dialog.msg, fault);
        for (std::size_t i = 0; i < items.size(); ++i) EXPECT_EQ(items[i]->unreachable, places[i].marked) << i;
    }
}

TEST_F(RoomTest, TheLargestStoveAndTheNearestCellsComeFirst) {
    furnish({table, stove, {largeStove, {1, 4}, {3, 3}}, {mediumStove, {5, 5}}, desk});
    const auto found = CTAdornData->GetAdornCheckData();
    ASSERT_TRUE(found);
    std::vector<int> sizes;
    for (const auto& item : found.stoves) sizes.push_back(item->size_type);
    EXPECT_EQ(sizes, (std::vector{3, 2, 1}));
    EXPECT_EQ(found.tables[0]->wrap_pos.back(), (TilePoint{1, 1}));
}

TEST_F(RoomTest, ARedPieceLeavesWhatWasGatheredBeforeIt) {
    furnish({table, stove, desk, {fence, {3, 3}, {1, 1}, true}});
    CTTileData->RefreshAllZorder();
    const auto found = CTAdornData->GetAdornCheckData();
    EXPECT_FALSE(found);
    EXPECT_EQ(found.tables.size(), 1u);

    dialogs.clear();
    EXPECT_FALSE(CTAdornData->SavePreviewData());
    EXPECT_EQ(dialogs.size(), 1u) << "a save looks at the room even when nothing was touched";
    EXPECT_TRUE(toasts.empty());
}

TEST_F(RoomTest, AnEditingIsSavedAsAWholeOrNotAtAll) {
    auto& data = *CTAdornData;
    furnish({table, stove, desk, {fence, {1, 6}}});
    const auto bought = make<Item>(statue, 0, TilePoint{3, 4});
    data.AddLocalData(*items[0]);
    data.AddLocalData(*bought);
    items[3]->removeProp();

    const auto changes = data.SavePreviewData();
    ASSERT_TRUE(changes);
    std::vector<std::tuple<int, int, TilePoint>> placements;
    for (const auto& record : changes->placements)
        placements.emplace_back(record.id, record.state, TilePoint{record.m, record.n});
    EXPECT_EQ(placements, (decltype(placements){{1, 1, {2, 1}}, {4, 2, {0, 0}}}));
    EXPECT_EQ(changes->purchases.at(FURNITURE_FLOOR_ORNAMENT).at(0).config_id, statue);
    EXPECT_EQ(data.Local_New_Adorn.size(), 1u);

    const auto& row = *ConfigData->st_res_furniture.find(statue);
    for (int id = 0; id < row.max_num; ++id) data.addAdornToBag(statue, 1, 1000 + id);
    EXPECT_FALSE(data.SavePreviewData());
    EXPECT_EQ(dialogs.back().msg, row.furniture_name + Language->adorn.maxn_nums + std::to_string(row.max_num));
    bought->outMapState = true;
    EXPECT_FALSE(data.SavePreviewData());
    EXPECT_EQ(dialogs.back().msg, Language->adorn.adorn_place_fail);
    EXPECT_TRUE(data.Local_New_Adorn.empty()) << "nothing was bought";
    EXPECT_EQ(data.Local_Add_Adorn.size(), 1u) << "and nothing is lost";

    watch(QvEvent::InitFurniture);
    data.CancelPreviewData();
    EXPECT_EQ(events.size(), 1u);
    EXPECT_EQ(data.getBagsId(tableFor1, 1), std::vector{1}) << "until the map places it again";
    furnish({table, stove, desk});
    EXPECT_FALSE(data.SavePreviewData());
    EXPECT_EQ(toasts, std::vector{Language->adorn.save_succeed});
}

}  // namespace
