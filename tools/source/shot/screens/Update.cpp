#include "../Screens.h"
#include "app/HotUpdater/HotUpdateNew.h"
#include "app/Login/BackgroundLayer.h"
#include "app/texts/LoginTexts.h"
#include "engine/scene/Loop.h"

namespace {

struct Asking : HotUpdateNew {
    Asking() : HotUpdateNew({}) {}
    using HotUpdateNew::ask;
    using HotUpdateNew::offerAnotherTry;
};

const Screens update{
    {"HotUpdateNew",
     [] {
         engine::Loop::current()->scene()->addChild(BackgroundLayer::create().root);
         Asking().ask(38 << 20);
     }},
    {"HotUpdateNew/failed",
     [] {
         engine::Loop::current()->scene()->addChild(BackgroundLayer::create().root);
         Asking().offerAnotherTry("update-1.0.12.zip " + Language->updater.msg_download_err);
     }},
};

}  // namespace
