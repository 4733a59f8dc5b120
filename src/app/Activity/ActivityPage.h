#pragma once

#include <string_view>
#include <type_traits>

#include "app/ScreenLayer.h"
#include "rules/ActivityFile.h"

// The page that ActivityLayer, the hub of all activities, shows for one tab. Its origin is the middle of the screen.
class ActivityPage : public engine::Widget {
public:
    // Registers the page that shows the activities of a type. Each page's own file holds one:
    //
    //     const ActivityPage::Offer offer(SPECIAL_OFFER, shows<ActivitySpecialOffer>);
    class Offer {
    public:
        using Maker = engine::Ref<ActivityPage> (*)(int active_id, engine::Node& hub);

        Offer(int active_type, Maker maker);
    };
    // Returns the page of an activity; null if its type has none.
    static engine::Ref<ActivityPage> of(int active_type, int active_id, engine::Node& hub);

    // Called each time the hub shows the page.
    virtual void openUpdate() {}

    int mode_id = 0;  // the pet who greets the player in the Japan edition

protected:
    static constexpr int usualHost = 6014;

    ActivityPage() = default;
    // A resident activity, which the server doesn't list, has no id and an empty `file`.
    explicit ActivityPage(std::string_view layout, int active_id = 0);

    // Shows the pet who presents the page. The pet says the activity's description, if there is one. Returns the pet's
    // model.
    int showHost(int model = usualHost);
    void describe(const std::string& text);
    // Writes the activity's first and last day into Text_time. `texts` has the format of a date.
    template <class Texts>
    void showPeriod(const Texts& texts) {
        writePeriod([&texts](int month, int day) { return texts.month_day(month, day); });
    }
    // Shows how many of an item the player has, and keeps the number up to date.
    void showCounter(int prop_id);
    // Shows a picture in `image`. If its file is missing, the layout's own picture stays.
    void showPicture(std::string_view image, const std::string& path);
    void onCaptionedTap(std::string_view button, std::function<void()> callback);

    const int active_id = 0;
    const ActivityFile file{};
    LayoutMap uimap;

private:
    void writePeriod(const std::function<std::string(int month, int day)>& dateText);
};

template <class Page>
engine::Ref<ActivityPage> shows(int active_id, engine::Node&) {
    if constexpr (std::is_default_constructible_v<Page>)
        return engine::make<Page>();
    else
        return engine::make<Page>(active_id);
}

// Whether the player already has all these rewards for ever, so that he would pay for nothing.
bool isOwnedForEver(const std::vector<Reward>& rewards);

// The picture of a tab's caption; empty if the type has none. Activities for spending gold and for spending diamonds
// have the same type, but different captions.
std::string getActivityCheckBoxImgPath(int active_type, bool countsGold, bool selected);
