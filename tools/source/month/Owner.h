#pragma once

#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Played.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PropData.h"
#include "app/net/NetEngine.h"
#include "rules/Ids.h"

struct DevelopmentSelection;

// Somebody who runs a restaurant three times a day, and never spends money unless that is his habit. He knows what the
// client knows, and does what it offers: by touch, or by the request that a screen would send. A refusal that he had no
// way to foresee is a failure.
class Owner : public Played {
public:
    // The client throws its dice by the clock: he comes so many seconds late on his first day.
    static inline int seed = 0;
    static inline Country edition = Country::Korea;
    static const Edition& traits() { return editionOf(edition); }
    enum class Habit { fair, greedy, miserly, spending };
    static inline Habit habit = Habit::fair;

protected:
    Owner();
    // Prints a line of his diary each evening.
    void live(int days);

private:
    struct Sitting {
        double begins, lasts;     // from midnight
        bool atActivity = false;  // in the chapter of an activity
    };
    struct Chore {
        const char* name;
        void (Owner::*work)();
    };
    static const std::vector<Chore> uponArrival, chores, beforeLeaving;

    // ---- Days.cpp ----
    static std::vector<Sitting> sittingsOf(int weekday);
    void leaveFor(double seconds);
    void followTheHand();
    bool followLesson();
    void sit(const Sitting& sitting);
    void doAll(std::span<const Chore> chores);
    void watchGuests(double seconds);
    void backToRestaurant();
    void writeDiary(int today) const;
    void expectProgress(int today);
    void expectTheSameAfterALogin();
    void expectEveryRecurringMissionDone() const;

    // ---- Rewards.cpp ----
    void signIn();
    void readMail();
    void claimMissions();
    void joinActivities();
    void buyPacks();
    void buySkins();
    void openBoxes();

    // ---- Kitchen.cpp ----
    void learnRecipes();
    void goToMarket();
    void developDishes();
    void writeMenu();
    void chooseChapter(bool ofActivity);
    void enterLeague();
    void enterFreeLeague();

    // ---- Staff.cpp ----
    void recruit();
    void fillPosts();
    void improveStaff();
    void payStaff();
    void feedStaff();
    void teachStaff();
    void rollSkills();

    // ---- Room.cpp ----
    void furnish();
    void raiseFurniture();

    // ---- Town.cpp ----
    void greetFriends();
    void sellAtAFriends();
    void advertise();
    void giveMaterial();

    // ---- Purchases.cpp ----
    void spendMoney();
    void buyEachProduct();
    void claimForPurchases();
    void buyOffers();

    // ---- Accounts.cpp ----
    using Purse = std::map<int, std::int64_t>;
    static Purse purse();
    void book(const std::string& source, const Purse& before);
    template <class Work>
    void booked(const std::string& source, Work work) {
        const Purse before = purse();
        work();
        book(source, before);
    }
    std::int64_t goldEarned() const;
    void writeAccounts(int days) const;
    void expectOwnGuestsToEarnMost();

    static const RoleDataModule::PlayerInfo& me() { return RoleData->player_info; }
    static std::int64_t owned(int prop_id) { return PropData->getPropNums(prop_id); }
    // With something left for what a mission may ask next.
    static bool canSpare(int prop_id, std::int64_t price);
    // The open missions of this type_id.
    static std::vector<const MissionRow*> missionsAskingFor(int type_id);

    // A tap, after he has looked at what came in between: a new pet, a level, a guest of honour.
    void touch(const Target& target);
    bool tapIfThere(const Target& target);
    void open(const Target& button, const Target& onTheScreen);
    void confirm(const Target& target);
    void buy(int shop_id, int index, int count = 1);
    void use(int prop_id, int count, int pet_id = 0);

    // Whether it was granted.
    template <class Reply>
    bool ask(const google::protobuf::Message& request, std::set<int> mayBeRefusedWith = {}) {
        int ret = -1;
        NetEngine->registerCallback<Reply>([&](const Reply& reply) { ret = reply.ret(); }, this,
                                           NetEngineModule::screens);
        NetEngine->sendMessage(request);
        settle();
        NetEngine->unregisterCallback<Reply>(this);
        EXPECT_TRUE(ret == 0 || mayBeRefusedWith.contains(ret))
            << request.GetTypeName() << " {" << request.ShortDebugString() << "} is refused with " << ret;
        return ret == 0;
    }

    struct Sums {
        std::int64_t earned = 0, spent = 0;
    };
    std::map<std::string, std::map<int, Sums>> accounts;  // by source and currency
    int furnishedLevel = 2;                               // the tutorial has seen to that
    int guests = 0, guestsBeforeToday = 0;
    std::int64_t nextSale = 0;
    std::set<int> everFinished;  // missions
    std::set<std::pair<int, int>> likedToday;
    std::ptrdiff_t goalsReached = 0, stepsDone = 0;
    std::vector<int> daysWithoutAStep;   // of the main road
    int reachedOn = 0, longestWait = 0;  // days
};
