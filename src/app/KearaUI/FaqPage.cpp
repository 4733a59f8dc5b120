#include "app/KearaUI/FaqPage.h"

#include "app/DataCenter/RoleData.h"
#include "engine/Platform.h"
#include "engine/files/Codecs.h"

std::string faqPage() {
    const bool released = !engine::platform.global("info")["key"].isAbsent();
    const engine::Value& build = engine::platform.global("origin_info");
    const auto& player = RoleData->player_info;
    return build[released ? "faq" : "faq_test"].text() + "/FAQ/List?" +
           engine::queryText({{"pAppId", build["faq_app"].text()},
                              {"pRegUserId", std::to_string(player.player_id)},
                              {"pNickName", player.name}});
}
