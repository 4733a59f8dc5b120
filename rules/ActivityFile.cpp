#include "rules/ActivityFile.h"

#include <algorithm>
#include <charconv>
#include <nlohmann/json.hpp>

#include "rules/Days.h"
#include "rules/Ids.h"

using nlohmann::json;

namespace {

using Broken = ActivityFile::Broken;

constexpr double largestCount = 1e9, latestTime = 1e13;
constexpr std::size_t longestFile = 1 << 20, longestList = 500, longestText = 4000;

// Returns a number of the file, which may also be written as text.
double numberOf(const json& value, const std::string& name, double least, double most) {
    double number = 0;
    if (value.is_number()) {
        number = value.get<double>();
    } else {
        const std::string text = value.is_string() ? value.get<std::string>() : "";
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        if (error != std::errc() || end != text.data() + text.size()) throw Broken(name + " is no number");
    }
    if (!(number >= least && number <= most)) throw Broken(name + " is out of range");
    return number;
}

// One object of the file. Members that it doesn't have are null.
class Fields {
public:
    Fields(const json& object) : object(object) {}

    const json& operator[](const char* name) const { return object.contains(name) ? object[name] : absent; }
    bool has(const char* name) const { return !(*this)[name].is_null(); }

    double number(const char* name, double least, double most) const {
        return numberOf((*this)[name], name, least, most);
    }
    int count(const char* name, int least = 0) const { return static_cast<int>(number(name, least, largestCount)); }
    std::optional<int> countIfThere(const char* name) const {
        return has(name) ? std::optional(count(name)) : std::nullopt;
    }
    std::int64_t time(const char* name) const {
        return has(name) ? static_cast<std::int64_t>(number(name, -1, latestTime)) : 0;
    }
    std::string text(const char* name) const {
        if (!has(name)) return "";
        const auto* text = (*this)[name].get_ptr<const std::string*>();
        if (!text || text->size() > longestText) throw Broken(std::string(name) + " is no short text");
        return *text;
    }

private:
    const json& object;
    const json absent;
};

// Returns the value as a list: an object counts as the list of its values, and null as an empty list.
const json& listOf(const json& value) {
    if (!value.is_structured() && !value.is_null()) throw Broken("a list is none");
    if (value.size() > longestList) throw Broken("a list is too long");
    return value;
}

// What a reward's three members are called. Each kind of activity has other names for them.
struct RewardNames {
    const char *type, *id, *number;
};
constexpr RewardNames tierReward{"rewardType", "rewardID", "number"}, goodsReward{"propType", "propID", "number"},
    rankReward{"Ranktype", "RankpropID", "Ranknum"};

Reward rewardOf(const Fields& entry, RewardNames names) {
    return {entry.count(names.type), entry.count(names.id), entry.count(names.number, -1)};
}

std::vector<Reward> rewardList(const json& list, RewardNames names) {
    std::vector<Reward> rewards;
    for (const Fields entry : listOf(list)) rewards.push_back(rewardOf(entry, names));
    return rewards;
}

void readRow(ActivityFile& file, int active_type, const Fields& row) {
    switch (active_type) {
        case TOTAL_PAY:
        case TOTAL_CONSUME:
        case SINGLE_PAY:
            return file.tiers.push_back({.threshold = row.count(active_type == TOTAL_CONSUME ? "costNum" : "money", 1),
                                         .times = active_type == SINGLE_PAY ? row.count("times", 1) : 1,
                                         .reward = rewardList(row["reward"], tierReward)});
        case SPECIAL_OFFER:
            return file.goods.push_back({row.count("goodsID"), row.text("goodsName"), row.count("goodsIcon"),
                                         row.number("discount", 0, 100), row.count("diamond"), row.count("limit"),
                                         row.time("goodsEndTime"), rewardList(row["rewards"], goodsReward)});
        case PROP_EXCHANGE:
            return file.exchanges.push_back({row.count("Id"),
                                             {{RW_PROP, row.count("needID1"), row.count("needNum1")},
                                              {RW_PROP, row.count("needID2"), row.count("needNum2")}},
                                             rewardOf(row, tierReward),
                                             row.count("limitNum")});
        case LIMIT_MISSION: {
            const std::int64_t begin = row.time("starttime"), hours = row.countIfThere("lasttime").value_or(0);
            return file.missions.push_back({row.count("missionID"), begin > 0 ? begin : file.startTime,
                                            hours ? hours * secondsAnHour : file.duration * secondsADay});
        }
    }
}

void readChapters(ActivityFile& file, const json& rows) {
    for (const json& row : listOf(rows)) {
        for (const json& chapter : listOf(row))
            file.chapters.push_back(static_cast<int>(numberOf(chapter, "a chapter", 0, largestCount)));
    }
}

void readPets(ActivityFile& file, const json& rows) {
    for (const Fields row : listOf(rows)) {
        if (row.has("petID")) file.pets.push_back(row.count("petID"));
    }
}

void readDiscounts(ActivityFile& file, const json& shops) {
    for (const auto& shop : listOf(shops).items()) {
        const int shop_id = static_cast<int>(numberOf(shop.key(), "a shop", 0, largestCount));
        for (const Fields row : listOf(shop.value())) {
            if (row.has("Discount"))
                file.discounts.push_back({shop_id, row.count("ItemID"), row.number("Discount", 0, 10)});
        }
    }
}

void readContest(ActivityFile& file, const Fields& contest) {
    for (const Fields entry : listOf(contest["pet"])) file.chapters.push_back(entry.count("chapterID"));
    for (const Fields band : listOf(contest["rank"]))
        file.bands.push_back({band.count("RANKmin"), band.count("RANKmax"), rewardList(band["rewards"], rankReward)});
}

}  // namespace

ActivityFile ActivityFile::read(std::string_view text, int active_type) {
    if (text.size() > longestFile) throw Broken("it is too long");
    const json parsed = json::parse(text, nullptr, false);
    const Fields whole(parsed), header(whole["header"]), body(whole["body"]);
    if (!whole["header"].is_object()) throw Broken("it has no header");

    ActivityFile file{.lastChangeTime = header.time("lastChangeTime"),
                      .startTime = header.time("startTime"),
                      .duration = header.countIfThere("duration").value_or(0),
                      .posterID = header.countIfThere("posterID"),
                      .iconID = header.countIfThere("iconID"),
                      .modelID = header.countIfThere("modelID"),
                      .costType = header.countIfThere("costType"),
                      .desc = body.text("desc"),
                      .closing = body.text("closing"),
                      .activeday = body.countIfThere("activeday").value_or(0)};
    const json& payload = body["rechargeType"];
    if (active_type == TIME_CHAPTER) {
        readChapters(file, payload);
    } else if (active_type == MARK_DISCOUNT) {
        readDiscounts(file, payload);
    } else if (active_type == ASSIGN_CHAPTER) {
        readContest(file, payload);
    } else if (active_type == TIME_RECRUIT) {
        readPets(file, payload);
    } else {
        for (const json& row : listOf(payload)) readRow(file, active_type, row);
    }
    std::ranges::stable_sort(file.exchanges, {}, &Exchange::Id);
    return file;
}

std::int64_t ActivityFile::endTime() const { return startTime + duration * secondsADay; }

std::int64_t ActivityFile::endOfPlay(std::int64_t start_time) const { return start_time + activeday * secondsAnHour; }

std::optional<double> ActivityFile::priceFactor(int shop_id, int goods_id) const {
    std::optional<double> factor;
    for (const Discount& row : discounts) {
        if (row.shop_id == shop_id && row.ItemID == goods_id) factor = row.tenths / 10;
    }
    return factor;
}

std::int64_t endOfNewPlayerPack(std::int64_t create_time, std::int64_t zone) {
    return ((create_time + zone) / secondsADay + 7) * secondsADay + 12 * secondsAnHour - zone;
}
