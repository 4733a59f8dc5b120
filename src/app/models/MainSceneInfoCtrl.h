#pragma once

#include <optional>
#include <tuple>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/models/MessageHandlers.h"

namespace wire {
class SGetMainSceneInfo;
class SSceneChangeLevel;
class SSetBusiness;
class SUpdateCustomer;
}  // namespace wire

// The restaurant as a whole: its level, size, rating and opening hours.
class MainSceneInfoCtrl : public MessageHandlers {
public:
    void init() override;

private:
    void onBusiness(const wire::SSetBusiness& msg);
    void onMainSceneInfo(const wire::SGetMainSceneInfo& msg);
    void onChangeLevel(const wire::SSceneChangeLevel& msg);
    static void fetchRoom();
    void onCustomers(const wire::SUpdateCustomer& msg);

    // The room has grown to this size. The map keeps the old one until the new content is there: what hangs on the
    // front walls moves out with them.
    std::optional<std::tuple<int, int>> comingRoom;
    int businessCode = 0;  // the server's latest answer to an opening or a closing
    Listening events;
};
