// A piece that can't stand where it is turns red.
#include "Arranging.h"
#include "app/DataCenter/CTAdornCenter.h"
#include "app/texts/FurnitureTexts.h"

using namespace engine;

namespace {

TEST_F(Arranging, FurnitureWhoseFloorIsTakenAwayTurnsRed) {
    arrange();
    confirm("Image_clearfloor");
    preview("goumai", "diban", "마루 바닥");
    tap("Button_attribute");
    const auto isRed = [] { return std::ranges::any_of(onMap(), &AdornNode::outMapState); };
    EXPECT_FALSE(isRed());
    CTTileData->getFloorNode({2, 4})->addCircleNode();
    tap("Button_attribute");
    EXPECT_EQ(toasts.back(), Language->adorn.nothing_bare);
    const AdornNode& corner = select({6, 6});
    ASSERT_EQ(corner.type_id, FURNITURE_TABLE);
    CTTileData->closeRing();
    lookAt(corner);
    CTTileData->getFloorNode(corner.Origin_Point)->addCircleNode();
    tap("Button_cancel");
    EXPECT_TRUE(corner.outMapState);
}

TEST_F(Arranging, WhatKeepsHimFromSavingIsTestedAnewAndComesIntoSight) {
    constexpr int window = 1010601;
    arrange();
    const auto hang = [&](int config_id, TilePoint cell, int side) {
        auto copy = CTAdornData->takeCopy(ConfigData->st_res_furniture.at(config_id).furniture_type, config_id);
        copy->m = cell.m, copy->n = cell.n, copy->direction = side;
        const auto node = CTAdornCenter->build(*copy, ConfigData->st_res_furniture.at(config_id).furniture_type);
        CTTileData->TileMapUI->addChild(node);
        CTAdornData->AddLocalData(*node);
        return node;
    };
    const TilePoint front{3, 7};
    ASSERT_FALSE(CTWallData->Down_Wall_See);
    for (const int config_id : {wallpaper, window}) {
        const auto under = hang(config_id, front, 3), over = hang(config_id, front, 3);
        EXPECT_TRUE(!under->outMapState && over->outMapState);
        MainMapListener->panBy({-3000, -3000});
        confirm("Button_3");
        tap("Button_OK");
        EXPECT_TRUE(over->isVisible());
        const Size screen = Loop::current()->screenSize();
        EXPECT_TRUE((Rect{100, 100, screen.width - 200, screen.height - 200}).contains(over->worldPosition()));
        CTWallData->restoreFrontWalls();  // as when the player stops arranging
        EXPECT_FALSE(CTWallData->Down_Wall_See) << "the main screen has no switch for them";
        CTAdornData->takeOffMap(*under);
        CTTileData->retestPieces();
        EXPECT_FALSE(over->outMapState);
    }
    save();
    expectAgreement();
}

TEST_F(Arranging, ARedPieceTakesItsCellsOnceTheyAreFreeAndFloored) {
    arrange();
    const auto choose = [](AdornNode& piece) {
        CTTileData->closeRing();
        lookAt(piece);
        piece.addCircleNode();
    };
    AdornNode& table = select({4, 1});
    const TilePoint second = table.Origin_Point + table.covered() - TilePoint{1, 1};
    AdornNode& pot = *onMapAt({6, 1});
    choose(pot);
    dragBy(second - pot.Origin_Point);
    EXPECT_TRUE(pot.outMapState);
    choose(table);
    tap("Button_turn");
    EXPECT_FALSE(pot.outMapState);

    const auto isRed = [] { return std::ranges::any_of(onMap(), &AdornNode::outMapState); };
    choose(*CTTileData->getFloorNode({1, 1}));
    tap("Button_cancel");
    EXPECT_TRUE(isRed());
    preview("goumai", "diban", "마루 바닥");
    EXPECT_FALSE(isRed()) << "the tile is laid";
}

}  // namespace
