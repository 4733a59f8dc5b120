#pragma once

#include <string_view>

#include "app/ScreenLayer.h"
#include "rules/ActivityFile.h"

// What the hub shows for one tab. Its origin is the middle of the screen.
class ActivityPage : public engine::Widget {
public:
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
    // The host adds until when it runs, on a page that has no other place for it.
    void tellLastDay();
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

// Whether the player has all of this for ever already, so that to pay for it would bring nothing.
bool isOwnedForEver(const std::vector<Reward>& rewards);

// The caption of a tab; empty when the type has none. What is spent in one activity is gold, in another diamonds.
std::string getActivityCheckBoxImgPath(int active_type, bool countsGold, bool selected);
