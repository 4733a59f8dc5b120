#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "app/Shared.h"
#include "rules/ActivityFile.h"

// The activities that the server lists, their files, and how far the player has come in them.
class DyActivityModule {
public:
    struct ActiveData {
        int active_id = 0;  // 0 for a resident
        int active_type = 0;
        std::int64_t last_change_time = 0, start_time = 0;

        friend bool operator==(const ActiveData&, const ActiveData&) = default;
    };

    // ---- the list: an activity runs from its start until the server leaves it out ----
    std::map<int, ActiveData> actives;  // by id
    // The id of one that has started, else 0.
    int isActivityOpen(int active_type) const;
    bool isActivityOpenOfId(int active_id) const;
    std::vector<int> getActiveIds(int active_type) const;
    // The hub's tabs, from the top.
    std::vector<ActiveData> getOpenActivityIds() const;
    // Without a type: of any.
    bool checkRedPoint(std::optional<int> active_type = {}) const;

    // ---- the files ----
    // They are in its language, and no date tells of that.
    static void forgetFilesOfOtherEdition();
    static std::string getJsonFileName(int active_id);
    static std::string getJsonFullName(int active_id);
    // Nothing while the device has no file of it that can be understood. Valid until the next one is fetched.
    const ActivityFile* getJsonData(int active_id) const;
    bool checkDownLoad(const ActiveData& active) const;
    // The stored file is replaced only by one that is understood: answers whether it was.
    bool storeJson(const ActiveData& active, const std::string& text);

    // ---- what the files mean for other screens ----
    // The share of its price that the market asks for these goods now.
    double getDiscount(int shop_id, int goods_id) const;
    // Whether a running activity lets the restaurant move to this chapter of its own.
    bool offersChapter(int chapter_id) const;
    // The pets that come more often now.
    std::vector<int> favouredPets() const;
    // When the playing of a chapter contest ends; 0 for one that is not listed.
    std::int64_t endOfPlay(int active_id) const;
    // What the host says now.
    std::string hostsWord(int active_id) const;

    // ---- the new player's pack ----
    std::set<int> residentPayInfo;  // claimed tiers of st_activity_pay
    std::int64_t residentPayCharge = 0;
    bool isGetReward(int tier) const { return residentPayInfo.contains(tier); }
    // The lowest tier that is reached and not claimed, else 0.
    int claimableTier() const;
    std::int64_t getResidentPaySevenTime() const;
    bool isSevenOpenResidentPay() const;
    // All that the player has paid. Counts only in the first seven days.
    void changeResidentPayCharge(std::int64_t charge);

    // ---- the rebate for the public beta ----
    int publicBetaPayRMB = 0;
    bool give_uuid_pay = false;  // it was taken

    // ---- offers and exchanges: how often each was used, by its id ----
    std::map<int, int> shopOddData, propExchangeData;
    int remaining(const ActivityFile::Goods& goods) const;
    int remaining(const ActivityFile::Exchange& row) const;

    // ---- tiers of payments and of spending ----
    struct TierCounts {
        int is_get = 0;   // times claimed
        int cur_num = 0;  // times earned, by single payments
    };
    struct Progress {
        std::int64_t total = 0;
        std::map<int, TierCounts> tiers;  // by threshold
    };
    std::map<int, Progress> progress;  // by activity
    // The purchase that was started last has been counted, by the server or here.
    bool isUpdateOnePay = false;
    // A purchase is through: counts it unless the server has. True when that has earned a tier.
    bool changeOnePayDataOfPay(int product_id);

private:
    bool isResidentOpen(int active_type) const;
    std::vector<const ActivityFile*> runningFiles(int active_type) const;

    mutable std::map<int, ActivityFile> understood;  // by id
};
inline Shared<DyActivityModule> DyActivity;
