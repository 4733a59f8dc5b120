#include "../Screens.h"
#include "app/HotUpdater/HotUpdateNew.h"

namespace {

struct Asking : HotUpdateNew {
    Asking() : HotUpdateNew({}) {}
    using HotUpdateNew::ask;
};

const Screens update{
    {"HotUpdateNew", [] { Asking().ask(38 << 20); }},
};

}  // namespace
