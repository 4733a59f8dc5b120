#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>

#include "advert.pb.h"
#include "app/Shared.h"

// The player's adverts. All times are those of the server's clock.
class DyAdModule {
public:
    std::map<int, wire::ADData> adData;  // by advert; for a contest, the latest bid
    int selfRank = 0;                    // in the contest, as last received

    // Adds or updates an advert. One that the table doesn't know is left out.
    void addAd(const wire::ADData& record);
    void changeAdAssistNum(int ad_id, int likes);
    // Drops the adverts that are over. A bid stays until its hour has passed.
    void removeEnded();

    bool isOwnAd(int ad_id) const;
    // How many copies the player has bid in the next hour's contest.
    int copiesBid(int ad_id) const;
    int getShardTime(int ad_id, int channel) const;
    // In percent: how much longer the advert runs because of its likes or, for a contest advert, how much of its effect
    // its rank earns.
    int getAssistAdd(int ad_id) const;
    std::optional<std::int64_t> runsUntil(int ad_id) const;  // nothing unless it runs now
    // The board that decides how much effect the contest advert has: that of this hour while the advert runs, else that
    // of the next.
    int contestThatCounts() const;
    std::optional<std::int64_t> nextContestBegins() const;  // the next contest for which the player has bid

private:
    std::set<std::int64_t> contestBegins;  // one contest may run while the player bids for the next
};
inline Shared<DyAdModule> DyAd;
