#include "../Screens.h"
#include "app/public/Alert.h"
#include "app/public/MoveMessage.h"
#include "app/public/WaitingLayer.h"

namespace {

const Screens popups{
    {"Alert", [] { Alert->show("골드 300개로 식당을 넓힐까요?", AlertModule::TYPE_YES_NO); }},
    {"Alert/OK", [] { Alert->show("재료가 모자라요."); }},
    {"Alert/long",
     [] {
         Alert->show(
             "다른 기기에서 로그인해서 연결이 끊어졌어요. 본인이 아니라면 비밀번호를 바꿔 주세요. "
             "로그인 화면으로 돌아가면 마지막으로 저장된 식당에서 다시 시작할 수 있어요. "
             "문제가 계속되면 고객 센터로 연락해 주세요. (코드 10042)");
     }},
    {"MoveMessage", [] { MoveMessage->show("골드가 부족해요"); }},
    {"MoveMessage/long",
     [] {
         MoveMessage->show(
             "오늘은 이 친구의 식당을 이미 도와줬어요. 내일 다시 들러서 직원들에게 간식을 나눠 주고 "
             "클로버를 받아 가세요!");
     }},
    {"WaitingLayer", [] { WaitingLayer->show(WaitingLayerModule::TYPE_CONNECT_ING); }},
    {"WaitingLayer/reconnect", [] { WaitingLayer->show(WaitingLayerModule::TYPE_RECONNECT_RELOGIN); }},
    {"WaitingLayer/relogin", [] { WaitingLayer->show(WaitingLayerModule::TYPE_RELOGIN); }},
};

}  // namespace
