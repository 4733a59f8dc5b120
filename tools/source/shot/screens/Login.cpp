#include "../Screens.h"
#include "app/KearaUI/loginAgreeLayer.h"
#include "app/Login/CreatePlayerLayer.h"
#include "app/Login/ServerListLayer.h"
#include "app/Login/TermsLayer.h"
#include "app/public/GonggaoLayer.h"

namespace {

const Screens login{
    {"loginAgreeLayer", [] { ScreenLayer::open<loginAgreeLayer>(); }},
    {"TermsLayer", [] { ScreenLayer::open<TermsLayer>([] {}); }},
    {"ServerListLayer",
     [] {
         ScreenLayer::open<ServerListLayer>(
             *engine::fromJson(R"({"server": {"1": {"name": "꼬리마을", "state": 1}}})"));
     }},
    {"CreatePlayerLayer", [] { ScreenLayer::open<CreatePlayerLayer>(); }},
    {"GonggaoLayer", [] { ScreenLayer::open<GonggaoLayer>(); }},
};

}  // namespace
