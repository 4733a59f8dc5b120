#include "app/DataCenter/DyAd.h"

#include "app/DataCenter/ConfigData.h"
#include "app/public/ServerTime.h"
#include "rules/formulas/Adverts.h"
#include "rules/formulas/Boards.h"

void DyAdModule::addAd(const wire::ADData& record) {
    const AdRow* row = ConfigData->st_ad.find(record.config_id());
    if (!row) return;
    adData[record.config_id()] = record;
    if (adverts::isContest(*row)) contestBegins.insert(record.begin_time());
}

void DyAdModule::changeAdAssistNum(int ad_id, int likes) {
    if (const auto held = adData.find(ad_id); held != adData.end()) held->second.set_assist(likes);
}

void DyAdModule::removeEnded() {
    std::erase_if(adData, [](const auto& held) {
        const auto& [ad_id, record] = held;
        return adverts::endOf(ConfigData->st_ad.at(ad_id), record.begin_time(), record.assist()) <=
               ServerTime->getTime();
    });
}

bool DyAdModule::isOwnAd(int ad_id) const { return adData.contains(ad_id) && adData.at(ad_id).copise() > 0; }

int DyAdModule::copiesBid(int ad_id) const {
    const auto held = adData.find(ad_id);
    return held != adData.end() && held->second.begin_time() > ServerTime->getTime() ? held->second.copise() : 0;
}

int DyAdModule::getShardTime(int ad_id, int channel) const {
    if (!adData.contains(ad_id)) return 0;
    const wire::ADData& record = adData.at(ad_id);
    return channel == adverts::world ? record.shard_world() : channel == adverts::group ? record.shard_guild() : 0;
}

int DyAdModule::getAssistAdd(int ad_id) const {
    if (!adData.contains(ad_id)) return 0;
    const AdRow& row = ConfigData->st_ad.at(ad_id);
    return adverts::isContest(row) ? adverts::placeBonus(row, selfRank) : adverts::likeBonus(adData.at(ad_id).assist());
}

std::optional<std::int64_t> DyAdModule::runsUntil(int ad_id) const {
    if (!adData.contains(ad_id)) return {};
    const AdRow& row = ConfigData->st_ad.at(ad_id);
    const std::int64_t now = ServerTime->getTime();
    std::int64_t begin = adData.at(ad_id).begin_time();
    if (adverts::isContest(row)) {
        const auto later = contestBegins.upper_bound(now);
        if (later == contestBegins.begin()) return {};
        begin = *std::prev(later);
    }
    const std::int64_t end = adverts::endOf(row, begin, adData.at(ad_id).assist());
    return end > now ? std::optional(end) : std::nullopt;
}

int DyAdModule::contestThatCounts() const {
    const auto runs = [this](const auto& held) {
        return adverts::isContest(ConfigData->st_ad.at(held.first)) && runsUntil(held.first);
    };
    const int hour = ServerTime->hourOfNow();
    return std::ranges::any_of(adData, runs) ? boards::runningContest(hour) : boards::advertContest(hour);
}

std::optional<std::int64_t> DyAdModule::nextContestBegins() const {
    const auto later = contestBegins.upper_bound(ServerTime->getTime());
    return later == contestBegins.end() ? std::nullopt : std::optional(*later);
}
