#pragma once

#include <map>
#include <tuple>

#include "Played.h"
#include "adorn.pb.h"
#include "app/DataCenter/CTAdornData.h"
#include "app/DataCenter/CTTileData.h"
#include "app/DataCenter/CTWallData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/MapTile/MainMapListener.h"
#include "app/MapTile/TileMapListener.h"
#include "app/public/dialogs/Alert.h"
#include "engine/scene/Loop.h"
#include "rules/Ids.h"
#include "server/save.pb.h"

void PrintTo(TilePoint cell, std::ostream* out);  // in map_test.cpp

// A player who arranges his new restaurant of 6 x 6 cells: tables at (4, 1), (4, 3), (6, 5) and (3, 6), a plant at
// (6, 1), the way in at (6, 3).
struct Arranging : Played {
    static constexpr int floorTile = 1010101, tableFor1 = 1010201, tableFor2 = 1010202, wallpaper = 1010501;
    static constexpr int plant = 1010703, door = 1010801;
    static constexpr std::int64_t startGold = 200'000, plantPrice = 2'000;

    // A decoration in the terms that client and server share: item, level, cell and direction. The last three are 0
    // while it is stored.
    using Piece = std::tuple<int, int, int, int, int>;
    using Pieces = std::multimap<int, Piece>;  // by id

    explicit Arranging(Country edition = Country::Korea, engine::Size screen = {1200, 800})
        : Played({.edition = edition, .screen = screen, .player = [](save::Player& player) {
                      player.mutable_info()->set_gold(startGold);
                      player.mutable_info()->set_pink_diamond(100);
                  }}) {}

    // ---- fingers ----
    void arrange() {
        tap("Button_arrange");
        waitFor("Button_furniture");
        pass(0.1);
    }
    void toShop(const std::string& tab, const std::string& category = "") {
        tap(shows("Button_furniture") ? "Button_furniture" : "Button_decorate");
        tap("CheckBox_" + tab);
        if (!category.empty()) tap("CheckBox_" + category);
    }
    Target onCard(const char* name, const char* control) {
        return within(rowWith(shows("ScrollView_3") ? "ScrollView_3" : "ScrollView_2", name), control);
    }
    void preview(const std::string& tab, const std::string& category, const char* name) {
        toShop(tab, category);
        tap(onCard(name, "Image_furniture"));
        waitFor("Button_furniture");
        pass(1);
    }
    static engine::Vec2 onScreen(TilePoint cell) {
        return CTTileData->TileMapUI->toWorld(CTTileData->TileMapPointChangeForTouch(cell));
    }
    // Pans the map to the piece, so that no control covers its ring.
    static void lookAt(const AdornNode& piece) {
        const engine::Size screen = engine::Loop::current()->screenSize();
        MainMapListener->panBy(engine::Vec2{screen.width / 2, screen.height / 2} -
                               piece.parent()->toWorld(piece.position() + piece.middle()));
    }
    AdornNode& select(TilePoint cell) {
        tapAt(onScreen(cell));
        pass(1);
        if (!selected()) throw std::runtime_error("nothing is selected: " + seen());
        return *selected();
    }
    void dragBy(TilePoint way) {
        const engine::Vec2 from = onScreen(selected()->Origin_Point);
        dragAt(from, from + onScreen(way) - onScreen({0, 0}));
        pass(1);
    }
    void confirm(const Target& button) {
        tap(button);
        tap("Button_YES");
        ASSERT_TRUE(
            playUntil([] { return !Alert->isUp() || engine::Loop::current()->scene()->descendant("Button_OK"); }));
        pass(0.8);
    }
    void save() {
        confirm("Button_3");
        settle();
    }
    void awaitMap() {
        pass(0.3);
        waitUntilGone("Image_loadingbg");
    }
    void leave() {
        confirm("Button_guanbi");
        awaitMap();
    }
    void openForBusiness() {
        server.edit(playerId(), [](save::Player& player) {
            for (int slot = 0; slot < 3; ++slot) player.mutable_staff(slot)->set_pet_id(player.pets(slot).pet_id());
            auto& dish = *player.add_menu();
            dish.set_menu_id(player.recipes(0).menu_id());
            dish.set_gird_id(1);
            dish.set_sale_gold(10);
        });
        restartClient();
    }
    void grow() { give(PROP_SCENE_EXP_ID, ConfigData->st_res_lv.find(RoleData->player_info.ct_level)->res_exp); }
    void awaitGrowth() {
        pass(1.5);  // the room grows once the main screen has been calm
        settle();
        awaitMap();
        // A new level is celebrated, but not while the player is arranging.
        (void)playUntil([this] { return shows("Button_OK"); }, 3);
        for (; shows("Button_OK"); pass(1.2)) tap("Button_OK");
    }

    // ---- what there is ----
    static AdornNode* selected() { return TileMapListener->selection(); }
    static std::vector<AdornNode*> onMap() {
        std::vector<AdornNode*> nodes;
        for (const auto& item : CTTileData->Prop_info) nodes.push_back(item->node.get());
        for (const auto& node : CTTileData->floor_info) nodes.push_back(node.get());
        for (const auto& node : CTWallData->Wall_info) nodes.push_back(node.get());
        for (const auto& node : CTWallData->Wall_Prop_info) nodes.push_back(node.get());
        return nodes;
    }
    static AdornNode* onMapAt(TilePoint cell) {  // what stands there, not the floor tile
        for (const auto& item : CTTileData->Prop_info)
            if (item->node->Origin_Point == cell) return item->node.get();
        return nullptr;
    }
    static Pieces onClient() {
        Pieces pieces;
        for (const AdornNode* node : onMap()) {
            const auto [m, n] = node->Origin_Point;
            if (node->only_id) pieces.emplace(node->only_id, Piece{node->prop_id, node->level, m, n, node->fix});
        }
        for (const auto& [config_id, levels] : CTAdornData->OnBag_Adorn_Data) {
            for (const auto& [level, ids] : levels) {
                for (const int id : ids) pieces.emplace(id, Piece{config_id, level, 0, 0, 0});
            }
        }
        return pieces;
    }
    Pieces onServer() const {
        Pieces pieces;
        const save::Player player = record();
        for (const auto& adorn : player.adorns()) {
            const int placed = adorn.state() == 1;
            pieces.emplace(adorn.id(), Piece{adorn.config_id(), adorn.level(), placed * adorn.m(), placed * adorn.n(),
                                             placed * adorn.direction()});
        }
        return pieces;
    }
    // For each of these pieces, how many the server has.
    std::vector<std::ptrdiff_t> onServer(std::initializer_list<Piece> wanted) const {
        const Pieces pieces = onServer();
        std::vector<std::ptrdiff_t> counts;
        for (const Piece& piece : wanted)
            counts.push_back(std::ranges::count(pieces, piece, &Pieces::value_type::second));
        return counts;
    }
    void expectAgreement() {
        EXPECT_EQ(onClient(), onServer());
        EXPECT_EQ(RoleData->player_info.gold, record().info().gold());
    }
};

struct ArrangingInJapan : Arranging {
    ArrangingInJapan() : Arranging(Country::Japan) {}
};
