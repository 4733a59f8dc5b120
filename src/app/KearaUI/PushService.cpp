#include "app/KearaUI/PushService.h"

#include "app/DataCenter/RoleData.h"
#include "app/KearaUI/WaitingHttpLayer.h"
#include "engine/Platform.h"
#include "engine/files/Codecs.h"
#include "engine/net/Http.h"

using engine::Value;

namespace {

std::string address() { return engine::platform.global("origin_info")["push_url"].text(); }

std::pair<std::string, std::string> device() { return {"Platform", engine::platform.name == "ios" ? "2" : "1"}; }
std::pair<std::string, std::string> account() { return {"RegUserID", RoleData->user_id}; }

bool isRefusal(const Value& answer) { return !answer["Message"].isAbsent(); }

}  // namespace

bool PushService::isThere() { return engine::Http::mayAsk(address()); }

void PushService::ask(std::function<void(std::optional<bool>)> answered) {
    const Query state{device(), account(), {"method", "GET"}};
    const auto keep = [known = Push_url, answered](const Value& answer) {
        if (!answer.isMap() || isRefusal(answer)) return answered(std::nullopt);
        Query& query = *known;
        query = {device(),
                 account(),
                 {"NickName", RoleData->player_info.name},
                 {"DeviceID", RoleData->machine_info},
                 {"PushKey", answer["PushKey"].text()}};
        if (!answer["OldPushKey"].isAbsent()) query.emplace_back("OldPushKey", answer["OldPushKey"].text());
        for (const char* wish : {"PushAllowed", "PushADAllowed", "PushNightADAllowed"}) query.emplace_back(wish, "");
        for (const char* region : {"Country", "Language"}) query.emplace_back(region, answer[region].text());
        query.emplace_back("method", "PUT");
        answered(answer["PushAllowed"].text() == "true");
    };
    WaitingHttpLayer->SendHttpRequest(address() + '?' + engine::queryText(state), keep,
                                      [answered] { answered(std::nullopt); });
}

void PushService::change(bool allowed, std::function<void()> done) const {
    Query query = *Push_url;
    for (auto& [key, value] : query) {
        if (key.ends_with("Allowed")) value = allowed ? "true" : "false";
    }
    WaitingHttpLayer->SendHttpRequest(address() + '?' + engine::queryText(query),
                                      [done = std::move(done)](const Value& answer) {
                                          if (!isRefusal(answer)) done();
                                      });
}
