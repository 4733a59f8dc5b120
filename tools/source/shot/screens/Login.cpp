#include "../Screens.h"
#include "app/DataCenter/OwnRestaurants.h"
#include "app/HotUpdater/FaultScreen.h"
#include "app/KearaUI/loginAgreeLayer.h"
#include "app/Login/BackgroundLayer.h"
#include "app/Login/CreatePlayerLayer.h"
#include "app/Login/GonggaoLayer.h"
#include "app/Login/ServerListLayer.h"
#include "app/Login/TermsLayer.h"
#include "app/Login/TransferLayer.h"
#include "engine/scene/Loop.h"
#include "engine/text/Catalogue.h"

namespace {

template <class Layer, class... Arguments>
auto openOnSquare(Arguments... arguments) {
    engine::Loop::current()->scene()->addChild(BackgroundLayer::create().root);
    return ScreenLayer::open<Layer>(arguments...);
}

constexpr auto notice =
    "어서 오세요, 사장님! 오늘도 직원들이 앞치마를 두르고 기다리고 있어요.\n\n[오늘의 선물]\n출석 달력에 도장을 찍고 "
    "우편함도 열어 보세요.\n\n[주방 소식]\n시장에 싱싱한 재료가 들어왔어요. 새 요리를 연구해 요리 대회에 도전해 "
    "보세요!";

template <Edition::Consent consent>
bool asks(const Edition& edition) {
    return edition.consent == consent;
}

const Screens login{
    {"loginAgreeLayer",
     Screens::onlyWhere(asks<Edition::Consent::withTwoTicks>, [] { openOnSquare<loginAgreeLayer>(); })},
    {"TermsLayer", Screens::onlyWhere(asks<Edition::Consent::onOnePage>, [] { openOnSquare<TermsLayer>([] {}); })},
    {"ServerListLayer",
     [] {
         openOnSquare<ServerListLayer>(*engine::fromJson(R"({"server": {"1": {"name": "꼬리마을", "state": 1}}})"));
     }},
    {"ServerListLayer/servers",
     [] {
         OwnRestaurants::remember(3);
         openOnSquare<ServerListLayer>(
             *engine::fromJson(engine::translated.inJson(
                 R"({"server": {"1": {"name": "꼬리마을", "state": 1}, "2": {"name": "긴꼬리마을", "state": 2},
                            "3": {"name": "솜꼬리마을", "state": 1}, "4": {"name": "겨울꼬리마을", "state": 4}}})")))
             ->showList(true);
     }},
    {"TransferLayer", Screens::onlyWhere(&Edition::transfersByCode, [] { openOnSquare<TransferLayer>(); })},
    {"FaultScreen", [] { showFault("st_menu.json, row 12: there is no column price", [] {}); }},
    {"CreatePlayerLayer", [] { openOnSquare<CreatePlayerLayer>(); }},
    {"GonggaoLayer",
     [] { openOnSquare<GonggaoLayer>()->updateNotice(engine::Value::Map{{"notice", engine::translated(notice)}}); }},
};

}  // namespace
