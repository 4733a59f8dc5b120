#include "app/Activity/ActivityPage.h"

#include <map>

#include "app/DataCenter/DyActivity.h"
#include "app/DataCenter/DyHeadIcon.h"
#include "app/DataCenter/MenuData.h"
#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PropData.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/events/ItemEvents.h"
#include "app/public/boards/Showcase.h"
#include "app/public/text/TextFit.h"
#include "app/texts/ActivityTexts.h"
#include "engine/Calendar.h"
#include "engine/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Pets.h"

using namespace engine;

namespace {

constexpr double widestCount = 100;

std::map<int, ActivityPage::Offer::Maker>& pages() {
    static std::map<int, ActivityPage::Offer::Maker> byType;
    return byType;
}

ActivityFile fileOf(int active_id) {
    const ActivityFile* file = DyActivity->getJsonData(active_id);
    return file ? *file : ActivityFile{};
}

std::string captionOf(int active_type, bool countsGold, bool selected) {
    switch (active_type) {
        case PAY:
            return selected ? "activityUI/word/XFLB_xinfulibao01" : "activityUI/word/XFLB_xinfulibao";
        case RANK_REWARD:
            return selected ? "activityUI/word/XFLB_jingyingdasai01" : "activityUI/word/XFLB_jingyingdasai";
        case PUBLIC_BETA:
            return selected ? "activityUI/word/NCFZword_zi06" : "activityUI/word/NCFZword_zi05";
    }
    const bool korean = active_type == EVERY_DAY_SIGN || active_type == SEVEN_DAY_SIGN;
    return formatted("{}/word/HDword_activity{}{}_{}", korean ? "kearaUI" : "activityUI", active_type,
                     countsGold ? "gold" : "", selected ? 2 : 1);
}

}  // namespace

ActivityPage::Offer::Offer(int active_type, Maker maker) { pages()[active_type] = maker; }

Ref<ActivityPage> ActivityPage::of(int active_type, int active_id, Node& hub) {
    const auto page = pages().find(active_type);
    return page == pages().end() ? nullptr : page->second(active_id, hub);
}

ActivityPage::ActivityPage(std::string_view layout, int active_id)
    : active_id(active_id), file(fileOf(active_id)), uimap(QVutil->createCellNode(layout)) {
    addChild(uimap.root);
    uimap.find("Node_heading") ? showcase::placePoster(uimap) : showcase::placeBoard(uimap);
    if (file.posterID) showPicture("Image_background", IconPath->activityBgImg(*file.posterID));
}

int ActivityPage::showHost(int model) {
    showcase::showHost(uimap, model);
    describe(DyActivity->hostsWord(active_id));
    return model;
}

void ActivityPage::describe(const std::string& text) { showcase::say(uimap, text); }

void ActivityPage::writePeriod(const std::function<std::string(int, int)>& dateText) {
    const Date first = localDate(file.startTime), last = localDate(file.endTime() - 1);
    uimap.text("Text_time").setText(dateText(first.month, first.day) + "-" + dateText(last.month, last.day));
}

void ActivityPage::showCounter(int prop_id) {
    if (!prop_id) return;  // the layout hides the counter
    Node& counter = uimap["Image_itemIconbg"];
    showcase::showCounter(uimap);
    const LayoutMap parts = QVutil->createMap(counter);
    parts.image("Image_itemIcon").load(IconPath->getPropIcon(prop_id));
    const auto count = [&text = parts.text("Text_num_M"), prop_id] {
        text.setText("x" + std::to_string(PropData->getPropNums(prop_id)));
        fitWidth(text, widestCount);
    };
    count();
    listenTo(counter, QvEvent::updatePropExchangeCurrency, count);
}

void ActivityPage::showPicture(std::string_view image, const std::string& path) {
    if (IconPath->checkFile(path)) uimap.image(image).load(path);
}

void ActivityPage::onCaptionedTap(std::string_view name, std::function<void()> callback) {
    Node& button = uimap[name];
    onTap(button, *button.child("Text_word1"), *button.child("Text_word2"), std::move(callback));
}

bool isOwnedForEver(const std::vector<Reward>& rewards) {
    return std::ranges::all_of(rewards, [](const Reward& reward) {
        switch (reward.reward_type) {
            case RW_MATERIALS:
                return MenuData->getMaterialUseLimitTime(reward.item_id) == MenuDataModule::forEver;
            case RW_ICON:
                return DyHeadIcon->getUseTime(reward.item_id) < 0;
            case RW_ICON_RIM:
                return PetData->isOwnPetSkin(pets::petOfSkin(reward.item_id), reward.item_id);
            default:
                return false;
        }
    });
}

std::string getActivityCheckBoxImgPath(int active_type, bool countsGold, bool selected) {
    return IconPath->ifThere("UI/" + captionOf(active_type, countsGold, selected) + ".png");
}
