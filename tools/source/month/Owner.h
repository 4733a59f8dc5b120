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

// A simulated player who runs a restaurant three times a day, and spends money only if that is his habit. He knows only
// what the client knows, and does what it offers: by touch, or with the request that a screen would send. If the server
// refuses something that he couldn't foresee, that is a failure.
class Owner : public Played {
public:
    // The owner begins his first day this many seconds later. The client seeds its random numbers with the time, so
    // another seed gives another game.
    static inline int seed = 0;
    static inline Country edition = Country::Korea;
    static const Edition& traits() { return editionOf(edition); }
    enum class Habit { fair, greedy, miserly, spending };
    static inline Habit habit = Habit::fair;

protected:
    Owner();
    // Plays for `days` days, and prints a line of his diary each evening.
    void live(int days);

private:
    struct Sitting {
        double begins, lasts;     // both in seconds; `begins` counts from midnight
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
    // Whether the owner can pay this price and keep something for what a mission may ask next.
    static bool canSpare(int prop_id, std::int64_t price);
    // The open missions of this type_id.
    static std::vector<const MissionRow*> missionsAskingFor(int type_id);

    // Taps the target, after closing what has opened in between: a new pet, a level, a guest of honour.
    void touch(const Target& target);
    bool tapIfThere(const Target& target);
    void open(const Target& button, const Target& onTheScreen);
    void confirm(const Target& target);
    void buy(int shop_id, int index, int count = 1);
    void use(int prop_id, int count, int pet_id = 0);

    // Sends the request, and returns whether the server granted it.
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
    int furnishedLevel = 2;                               // restaurant level when last furnished; 2 in the tutorial
    int guests = 0, guestsBeforeToday = 0;
    std::int64_t nextSale = 0;
    std::set<int> everFinished;  // missions
    std::set<std::pair<int, int>> likedToday;
    std::ptrdiff_t goalsReached = 0, stepsDone = 0;
    std::vector<int> daysWithoutAStep;   // without a finished main mission
    int reachedOn = 0, longestWait = 0;  // day of the last goal reached; most days without one
};
