#include "app/DataCenter/DyActivity.h"

#include <algorithm>

#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/MissionData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/public/QvFileUtils.h"
#include "app/public/ServerTime.h"
#include "engine/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Settings.h"
#include "rules/Ids.h"

using namespace engine;

namespace {

constexpr int residentIds[] = {PAY, RANK_REWARD, PUBLIC_BETA, EVERY_DAY_SIGN, SEVEN_DAY_SIGN};

bool isHidden(int active_type) {
    switch (active_type) {
        case RANK_REWARD:
            return !edition().hasWeeklyContest;
        case PUBLIC_BETA:
            return !edition().hasOpeningRebate;
        case EVERY_DAY_SIGN:
            return !edition().signsInByMonth;
        case SEVEN_DAY_SIGN:
            return !edition().signsInAmongEvents;
        default:
            return false;
    }
}

std::optional<ActivityFile> understand(const std::string& text, const DyActivityModule::ActiveData& active) {
    try {
        return ActivityFile::read(text, active.active_type);
    } catch (const ActivityFile::Broken& broken) {
        log("{} is not understood: {}", DyActivityModule::getJsonFileName(active.active_id), broken.what());
        return {};
    }
}

int left(int limit, const std::map<int, int>& counts, int id) {
    const auto used = counts.find(id);
    return std::max(0, limit - (used == counts.end() ? 0 : used->second));
}

}  // namespace

// ---- the list ----

int DyActivityModule::isActivityOpen(int active_type) const {
    for (const int id : getActiveIds(active_type)) {
        if (isActivityOpenOfId(id)) return id;
    }
    return 0;
}

bool DyActivityModule::isActivityOpenOfId(int active_id) const {
    return actives.contains(active_id) && actives.at(active_id).start_time < ServerTime->getTime();
}

std::vector<int> DyActivityModule::getActiveIds(int active_type) const {
    std::vector<int> ids;
    for (const auto& [id, active] : actives) {
        if (active.active_type == active_type) ids.push_back(id);
    }
    return ids;
}

std::vector<DyActivityModule::ActiveData> DyActivityModule::getOpenActivityIds() const {
    std::vector<ActiveData> open;
    for (const auto& [id, active] : actives) {
        if (isActivityOpen(active.active_type) && !isHidden(active.active_type)) open.push_back(active);
    }
    // Chapters come first, payments last. The type decides, so an activity that follows another of its type takes its
    // place.
    std::ranges::stable_sort(open, std::greater(), [](const ActiveData& active) {
        return std::pair(active.active_type == TIME_CHAPTER, active.active_type);
    });
    for (const int type : residentIds) {
        if (!isHidden(type) && isResidentOpen(type)) open.push_back({.active_type = type});
    }
    return open;
}

bool DyActivityModule::isResidentOpen(int active_type) const {
    if (active_type != PAY || claimableTier()) return true;
    const auto isClaimed = [this](const auto& tier) { return isGetReward(tier.config_id); };
    return isSevenOpenResidentPay() && !std::ranges::all_of(ConfigData->st_activity_pay, isClaimed);
}

bool DyActivityModule::checkRedPoint(std::optional<int> active_type) const {
    if (!active_type) return checkRedPoint(PAY) || checkRedPoint(LIMIT_MISSION);
    if (active_type == LIMIT_MISSION) return MissionData->checkRedPoint(MISSION_TYPE_LIMIT);
    return active_type == PAY && claimableTier();
}

// ---- the files ----

void DyActivityModule::forgetFilesOfOtherEdition() {
    const std::string folder = QvFileUtilsModule::getActivityPath();
    if (settings.getText("activityEdition") == edition().name) return;
    if (files.folderExists(folder)) files.removeFolder(folder);
    settings.set("activityEdition", std::string(edition().name));
}

std::string DyActivityModule::getJsonFileName(int active_id) { return formatted("ClientActivity{}.json", active_id); }

std::string DyActivityModule::getJsonFullName(int active_id) {
    return QvFileUtilsModule::getActivityPath() + "/" + getJsonFileName(active_id);
}

const ActivityFile* DyActivityModule::getJsonData(int active_id) const {
    if (!actives.contains(active_id)) return nullptr;
    if (!understood.contains(active_id)) {
        const auto text = files.readIfThere(getJsonFullName(active_id));
        auto file = text ? understand(*text, actives.at(active_id)) : std::nullopt;
        if (!file) return nullptr;
        understood[active_id] = std::move(*file);
    }
    return &understood.at(active_id);
}

// Whether the activity's file must be fetched. An earlier time is a change too: the server's clock was corrected, or it
// is another server.
bool DyActivityModule::checkDownLoad(const ActiveData& active) const {
    const ActivityFile* file = getJsonData(active.active_id);
    return !file || active.last_change_time != file->lastChangeTime;
}

bool DyActivityModule::storeJson(const ActiveData& active, const std::string& text) {
    auto file = understand(text, active);
    if (!file || !files.write(getJsonFullName(active.active_id), text)) return false;
    understood[active.active_id] = std::move(*file);
    return true;
}

// ---- what the files mean for other screens ----

// The files of the activities that run now. Checks their period too, as the server's list may be out of date.
std::vector<const ActivityFile*> DyActivityModule::runningFiles(int active_type) const {
    std::vector<const ActivityFile*> running;
    for (const int id : getActiveIds(active_type)) {
        const ActivityFile* file = isActivityOpenOfId(id) ? getJsonData(id) : nullptr;
        if (file && (!file->duration || file->runsAt(ServerTime->getTime()))) running.push_back(file);
    }
    return running;
}

double DyActivityModule::getDiscount(int shop_id, int goods_id) const {
    double factor = 1;
    for (const auto* file : runningFiles(MARK_DISCOUNT)) factor = file->priceFactor(shop_id, goods_id).value_or(factor);
    return factor;
}

bool DyActivityModule::offersChapter(int chapter_id) const {
    const auto names = [=](const ActivityFile* file) { return std::ranges::count(file->chapters, chapter_id) > 0; };
    const auto isPlayedThere = [&](int id) { return ServerTime->getTime() < endOfPlay(id) && names(getJsonData(id)); };
    return std::ranges::any_of(runningFiles(TIME_CHAPTER), names) ||
           std::ranges::any_of(getActiveIds(ASSIGN_CHAPTER),
                               [&](int id) { return isActivityOpenOfId(id) && isPlayedThere(id); });
}

std::vector<int> DyActivityModule::favouredPets() const {
    std::vector<int> pets;
    for (const auto* file : runningFiles(TIME_RECRUIT)) pets.insert(pets.end(), file->pets.begin(), file->pets.end());
    return pets;
}

std::int64_t DyActivityModule::endOfPlay(int active_id) const {
    const ActivityFile* file = getJsonData(active_id);
    return file ? file->endOfPlay(actives.at(active_id).start_time) : 0;
}

std::string DyActivityModule::hostsWord(int active_id) const {
    const ActivityFile* file = getJsonData(active_id);
    if (!file) return {};
    const bool closes = !file->closing.empty() && ServerTime->getTime() >= endOfPlay(active_id);
    return closes ? file->closing : file->desc;
}

// ---- progress ----

int DyActivityModule::claimableTier() const {
    for (const auto& tier : ConfigData->st_activity_pay) {
        if (!isGetReward(tier.config_id) && residentPayCharge >= tier.diamond) return tier.config_id;
    }
    return 0;
}

std::int64_t DyActivityModule::getResidentPaySevenTime() const {
    return endOfNewPlayerPack(RoleData->create_time, ServerTime->getTimeZoneDelta());
}

bool DyActivityModule::isSevenOpenResidentPay() const { return ServerTime->getTime() < getResidentPaySevenTime(); }

void DyActivityModule::changeResidentPayCharge(std::int64_t charge) {
    if (isSevenOpenResidentPay()) residentPayCharge = charge;
}

int DyActivityModule::remaining(const ActivityFile::Goods& goods) const {
    return left(goods.limit, shopOddData, goods.goodsID);
}

int DyActivityModule::remaining(const ActivityFile::Exchange& row) const {
    return left(row.limitNum, propExchangeData, row.Id);
}

bool DyActivityModule::changeOnePayDataOfPay(int product_id) {
    const auto* product = ConfigData->st_pay.find(product_id);
    if (std::exchange(isUpdateOnePay, true) || !product) return false;
    bool earned = false;
    for (const int id : getActiveIds(SINGLE_PAY)) {
        if (!progress.contains(id) || !progress.at(id).tiers.contains(product->base_diamond)) continue;
        ++progress.at(id).tiers.at(product->base_diamond).cur_num;
        earned = true;
    }
    return earned;
}
