#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Reward.h"
#include "rules/formulas/Boards.h"

enum Activity_Type : int {
    TOTAL_PAY = 1,
    TOTAL_CONSUME = 2,
    SINGLE_PAY = 3,
    EVERY_DAY_SIGN = 4,  // resident activity, see below
    SEVEN_DAY_SIGN = 5,  // resident activity, see below
    SPECIAL_OFFER = 10,
    PROP_EXCHANGE = 11,
    LIMIT_MISSION = 12,
    TIME_CHAPTER = 13,
    TIME_RECRUIT = 14,
    MARK_DISCOUNT = 15,
    ASSIGN_CHAPTER = 16,
    // Resident activities are offered although the server doesn't list them. They have neither an id nor a file.
    PAY = 1000,          // the pack for new players
    RANK_REWARD = 1001,  // the business contest
    PUBLIC_BETA = 1002,
};

inline constexpr int ASSIGN_CHAPTER_EPTID = 58100;  // the item that counts a chapter contest's points
inline constexpr int ASSIGN_CHAPTER_RANKID = boards::chapterEvent;
inline constexpr int RANK_PROTO_ID = boards::businessContest;
inline constexpr int rebateDiamonds = 15;  // for each unit of money paid in the public beta

// One activity, as "ClientActivity<id>.json" describes it. Only the lists of its type are filled.
struct ActivityFile {
    struct Broken : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    // Reads the text of a file. Throws Broken, which names what was not understood.
    static ActivityFile read(std::string_view text, int active_type);

    std::int64_t lastChangeTime = 0, startTime = 0;
    int duration = 0;  // days
    std::optional<int> posterID, iconID, modelID, costType;
    std::string desc, closing;  // the host's words; `closing`: his words after a chapter contest's playing time
    int activeday = 0;          // playing time of a chapter contest, in hours

    struct Tier {
        int threshold = 0;  // a running total, or the size of one payment
        int times = 1;
        std::vector<Reward> reward;
    };
    struct Goods {
        int goodsID = 0;
        std::string goodsName;
        int goodsIcon = 0;
        double discount = 0;
        int diamond = 0, limit = 0;
        std::int64_t goodsEndTime = 0;
        std::vector<Reward> rewards;
    };
    struct Exchange {
        int Id = 0;
        std::vector<Reward> costs;  // two items
        Reward reward;
        int limitNum = 0;
    };
    struct Mission {
        int missionID = 0;
        std::int64_t begin_time = 0, last_time = 0;  // seconds
    };
    struct Discount {
        int shop_id = 0, ItemID = 0;
        double tenths = 0;  // of the full price
    };
    struct RankBand {
        int RANKmin = 0, RANKmax = 0;
        std::vector<Reward> rewards;
    };
    std::vector<Tier> tiers;
    std::vector<Goods> goods;
    std::vector<Exchange> exchanges;  // by their Id
    std::vector<Mission> missions;
    std::vector<int> chapters;
    std::vector<int> pets;  // that are recruited more often
    std::vector<Discount> discounts;
    std::vector<RankBand> bands;

    std::int64_t endTime() const;  // the first second after the period
    bool runsAt(std::int64_t time) const { return startTime <= time && time < endTime(); }
    // Returns when the playing time of a chapter contest ends that began at `start_time`. The contest's page stays open
    // after that.
    std::int64_t endOfPlay(std::int64_t start_time) const;
    // Returns the share of the full price that these goods cost now. Nothing if the activity doesn't name them.
    std::optional<double> priceFactor(int shop_id, int goods_id) const;
};

// Returns noon of the seventh day after the account was created. Payments until then count for the new player's pack.
// `zone` is the offset from UTC in seconds.
std::int64_t endOfNewPlayerPack(std::int64_t create_time, std::int64_t zone);
