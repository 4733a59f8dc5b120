#include "../Screens.h"
#include "app/DataCenter/MenuData.h"
#include "app/Menu/MenuDetailLayer.h"
#include "app/Menu/MenuGetLayer.h"
#include "app/Menu/MenuLayer.h"
#include "app/Menu/MenuSceneLayer.h"

namespace {

constexpr int toast = 20008;  // has the longest texts

const Screens menu{
    {"MenuSceneLayer", [] { ScreenLayer::open<MenuSceneLayer>(); }},
    {"MenuDetailLayer",
     [] {
         ScreenLayer::open<MenuDetailLayer>(toast, std::vector{20007, toast, 20010});
     }},
    {"MenuLayer", [] { ScreenLayer::open<MenuLayer>(MenuLayer::Purpose{.menu_id = 20004}); }},
    {"MenuGetLayer", [] { ScreenLayer::open<MenuGetLayer>(toast); }},
    {"MenuGetLayer/chips", [] { ScreenLayer::open<MenuGetLayer>(toast, false); }},
};

}  // namespace
