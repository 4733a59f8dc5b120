#include "../Screens.h"
#include "app/HotUpdater/HotUpdateNew.h"
#include "app/Login/BackgroundLayer.h"
#include "engine/scene/Loop.h"

namespace {

struct Asking : HotUpdateNew {
    Asking() : HotUpdateNew({}) {}
    using HotUpdateNew::ask;
};

const Screens update{
    {"HotUpdateNew",
     [] {
         engine::Loop::current()->scene()->addChild(BackgroundLayer::create().root);
         Asking().ask(38 << 20);
     }},
};

}  // namespace
