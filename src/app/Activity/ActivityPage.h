#pragma once

#include <string_view>
#include <type_traits>

#include "app/ScreenLayer.h"
#include "rules/ActivityFile.h"

// What the hub shows for one tab. Its origin is the middle of the screen.
class ActivityPage : public engine::Widget {
public:
    // Says which page shows the activities of a type. One stands in the page's file:
    //
    //     const ActivityPage::Offer offer(SPECIAL_OFFER, shows<ActivitySpecialOffer>);
    class Offer {
    public:
        using Maker = engine::Ref<ActivityPage> (*)(int active_id, engine::Node& hub);

        Offer(int active_type, Maker maker);
    };
    // Nothing for a type that has no page.
    static engine::Ref<ActivityPage> of(int active_type, int active_id, engine::Node& hub);

    // Each time the hub shows it.
    virtual void openUpdate() {}

    int mode_id = 0;  // the pet who greets the player in the Japan edition

protected:
    static constexpr int usualHost = 6014;

    ActivityPage() = default;
    // A resident has no id, and an empty file.
    explicit ActivityPage(std::string_view layout, int active_id = 0);

    // The pet who presents the page, and says the file's description if there is one. Answers the model.
    int showHost(int model = usualHost);
    void describe(const std::string& text);
    // The first and the last day, into Text_time. `texts` has the form of a date.
    template <class Texts>
    void showPeriod(const Texts& texts) {
        writePeriod([&texts](int month, int day) { return texts.month_day(month, day); });
    }
    // How many the player has of an item, kept up to date.
    void showCounter(int prop_id);
    // A picture that is missing leaves the layout's.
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

// Whether the player has all of this for ever already, so that to pay for it would bring nothing.
bool isOwnedForEver(const std::vector<Reward>& rewards);

// The caption of a tab; empty when the type has none. What is spent in one activity is gold, in another diamonds.
std::string getActivityCheckBoxImgPath(int active_type, bool countsGold, bool selected);
