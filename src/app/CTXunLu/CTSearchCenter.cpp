#include "app/CTXunLu/CTSearchCenter.h"

#include "app/DataCenter/RoleData.h"
#include "app/net/NetEngine.h"
#include "scene.pb.h"

void CTSearchCenterModule::CloseSearchPath(bool quietly) {
    RoleData->player_info.business = false;
    if (quietly) return;
    wire::CSetBusiness request;
    request.set_business(false);
    NetEngine->sendMessage(request);
}
