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
        int active_id = 0;  // 0 for a resident activity: it is offered although the server doesn't list it
        int active_type = 0;
        std::int64_t last_change_time = 0, start_time = 0;

        friend bool operator==(const ActiveData&, const ActiveData&) = default;
    };

    // ---- the list: an activity runs from its start until the server leaves it out ----
    std::map<int, ActiveData> actives;  // by id
    // Returns the id of an activity of this type that has started, else 0.
    int isActivityOpen(int active_type) const;
    bool isActivityOpenOfId(int active_id) const;
    std::vector<int> getActiveIds(int active_type) const;
    // The hub's tabs, from the top.
    std::vector<ActiveData> getOpenActivityIds() const;
    // Whether an activity of this type has a red point. Without a type: whether any activity has one.
    bool checkRedPoint(std::optional<int> active_type = {}) const;

    // ---- the files ----
    // Deletes the stored files if they are from another edition: they are in its language, and their dates don't show
    // that.
    static void forgetFilesOfOtherEdition();
    static std::string getJsonFileName(int active_id);
    static std::string getJsonFullName(int active_id);
    // Returns the activity's file. Null while the device has none that can be read. The pointer is valid until the next
    // file is fetched.
    const ActivityFile* getJsonData(int active_id) const;
    bool checkDownLoad(const ActiveData& active) const;
    // Replaces the stored file if the new one can be read, and returns whether it did.
    bool storeJson(const ActiveData& active, const std::string& text);

    // ---- what the files mean for other screens ----
    // The share of the usual price that the market asks for these goods now.
    double getDiscount(int shop_id, int goods_id) const;
    // Whether the restaurant can move to this chapter now because a running activity offers it.
    bool offersChapter(int chapter_id) const;
    // The pets that are recruited more often now.
    std::vector<int> favouredPets() const;
    // When the playing time of a chapter contest ends; 0 for a contest that isn't listed.
    std::int64_t endOfPlay(int active_id) const;
    // What the host on the activity's page says now.
    std::string hostsWord(int active_id) const;

    // ---- the new player's pack ----
    std::set<int> residentPayInfo;  // claimed tiers of st_activity_pay
    std::int64_t residentPayCharge = 0;
    bool isGetReward(int tier) const { return residentPayInfo.contains(tier); }
    // The lowest tier that is reached and not claimed, else 0.
    int claimableTier() const;
    std::int64_t getResidentPaySevenTime() const;
    bool isSevenOpenResidentPay() const;
    // Takes the total that the player has paid so far. It counts only in his first seven days.
    void changeResidentPayCharge(std::int64_t charge);

    // ---- the rebate for the public beta ----
    int publicBetaPayRMB = 0;
    bool give_uuid_pay = false;  // the rebate has been claimed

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
    // Whether the purchase that was started last has been counted, by the server or here.
    bool isUpdateOnePay = false;
    // Counts a completed purchase, unless the server already has. True if that has earned a tier.
    bool changeOnePayDataOfPay(int product_id);

private:
    bool isResidentOpen(int active_type) const;
    std::vector<const ActivityFile*> runningFiles(int active_type) const;

    mutable std::map<int, ActivityFile> understood;  // by id
};
inline Shared<DyActivityModule> DyActivity;
