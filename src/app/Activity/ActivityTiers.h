#pragma once

#include <initializer_list>

#include "app/Activity/ActivityPage.h"

// A list of tiers, each with its progress, its rewards, and the button that claims them or leads to where they are
// earned. The list shows once the server has said how far the player is.
class ActivityTiers : public ActivityPage {
protected:
    using Tier = ActivityFile::Tier;
    enum class State { go, claim, done };
    struct Standing {
        std::int64_t reached, of;
        State state;
    };

    using News = std::initializer_list<Event<int>>;  // the events that tell how far the player is

    ActivityTiers(int active_id, int active_type, std::string_view rowLayout, News news);

    virtual Standing standingIn(const Tier& tier) const = 0;
    virtual void showRewardsOf(const LayoutMap& row, const Tier& tier) = 0;
    virtual void claim(const Tier& tier) = 0;
    virtual void goEarn();

    // Asks the server how far the player is. `Request` depends on the kind of activity.
    template <class Request>
    void ask();

private:
    void showRow(const LayoutMap& row, const Tier& tier);
};

// An activity whose tiers are reached by a running total, each of them once.
class TotalBaseLayer : public ActivityTiers {
protected:
    TotalBaseLayer(int active_id, int active_type, std::string title, News news);

    template <class Request>
    void send(const Tier& tier);
    template <class Request, class Reply>
    void celebrateClaims();

private:
    Standing standingIn(const Tier& tier) const override;
    void showRewardsOf(const LayoutMap& row, const Tier& tier) override;

    const std::string title;
};

class ActivityTotalPay : public TotalBaseLayer {
public:
    explicit ActivityTotalPay(int active_id);

private:
    void claim(const Tier& tier) override;
};

class ActivityConsume : public TotalBaseLayer {
public:
    explicit ActivityConsume(int active_id);

private:
    void claim(const Tier& tier) override;
    void goEarn() override;
};

// An activity whose tiers are earned by a single payment of exactly their size. Each can be earned several times.
class ActivitySinglePay : public ActivityTiers {
public:
    explicit ActivitySinglePay(int active_id);

private:
    Standing standingIn(const Tier& tier) const override;
    void showRewardsOf(const LayoutMap& row, const Tier& tier) override;
    void claim(const Tier& tier) override;
};
