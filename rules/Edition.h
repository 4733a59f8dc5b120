#pragma once

#include <algorithm>
#include <string_view>

enum class Country { China, Japan, Korea };

// What sets one market's edition apart from the others, for client and server. Whoever depends on a trait asks for it
// by its name and never for the country, so that a further edition is one more row below.
struct Edition {
    enum class Consent { onOnePage, withTheName, withTwoTicks };  // where players agree to the terms

    Country country;
    std::string_view name;  // as settings and folders spell it
    int zone = 9;           // hours ahead of UTC
    Consent consent = Consent::onOnePage;
    std::string_view pictures = "";  // a folder below UI/ that holds some of its own
    std::string_view guideTexts = "CTGuideString";
    std::string_view comma = "、";  // between names

    // ---- accounts ----
    bool advisesOnHealth = false;  // before the game begins
    bool choosesServers = false;   // elsewhere the recommended one is taken
    bool restrictsNames = false;   // to the syllables of a list, so that none are drawn by lot
    bool bindsAccounts = false;    // a guest's restaurant to a store's account
    bool hasOnlyGuests = false;    // no store's accounts
    bool transfersByCode = false;  // a restaurant to another device
    bool redeemsCodes = false;     // for gifts
    bool tellsPublisher = false;   // who starts, and which pages he opens
    bool tellsStore = false;       // what he has reached

    // ---- rules ----
    bool leagueTakesAnyDish = false;      // elsewhere each place wants its own
    bool firstPurchaseByMail = false;     // elsewhere its bonus is on the card, and its gift has a page
    bool paysForHelp = false;             // there are help buttons, and a reward for reading
    bool hasWeeklyContest = false;        // of sales, with its own event page
    bool hasOpeningRebate = true;         // an event page
    bool hasAllCuisines = false;          // others know those of the first tabs alone
    bool signsInAmongEvents = false;      // by the week and by the month; elsewhere by the week, among the presents
    bool claimsSideMissions = false;      // by hand, so that they keep their red points
    bool hasLessons = false;              // about single screens, after a shorter tutorial
    bool petsTellStories = false;         // as they grow fond of the player
    bool storiesWaitForTutorial = false;  // those that guests tell
    bool namesPlayerInStories = false;    // where they say @@
    bool storiesBranchBySpeech = false;   // within one story, without asking the server

    // ---- screens ----
    bool drawnForJapan = false;  // layouts, pictures and wording of its own, some with a host of its own
    bool drawnForKorea = false;
    bool petsTalk = false;  // at every turn, in lines of their own; elsewhere they greet
    bool petsAreSilent = false;
    bool filmTellsStory = true;  // the opening one, at the same time
    bool hintsWhileLoading = true;
    bool hasAdverts = true;       // among the business report's ways on
    bool hasAdvertStrip = false;  // on the main screen
    bool greetsWithPoster = false;
    bool showsReach = false;            // of an ornament, while one arranges
    bool showsIngredientStock = false;  // in the kitchen
    bool hintsInKitchen = false;
    bool wordsInBubbles = false;           // over guests
    bool rewardsMissionsInWindow = false;  // elsewhere by toasts
    bool ranksFollowGrade = false;         // that one has just reached
    bool skipsEveryReveal = false;         // of a pet, a single one too
    bool lineQuestionComesFirst = false;   // other popups stay away while the connection asks
    bool hasOwnStoryMarks = false;         // for colours and lines
    bool asksNamesInPopup = false;
    bool toastsEndWithScreen = false;   // that brought them
    bool publishesRatesOnline = false;  // of recruitment
    bool sumFirst = false;              // "for 300 gold, sell", where others say "sell for 300 gold"
    bool backKeyClosesInTurn = false;   // by the application's own list of layers
};

inline constexpr Edition editions[] = {
    {
        .country = Country::Korea,
        .name = "Korea",
        .consent = Edition::Consent::withTwoTicks,
        .guideTexts = "CTGuideStringKorea",
        .comma = ", ",
        .restrictsNames = true,
        .bindsAccounts = true,
        .tellsStore = true,
        .hasAllCuisines = true,
        .signsInAmongEvents = true,
        .claimsSideMissions = true,
        .storiesWaitForTutorial = true,
        .namesPlayerInStories = true,
        .drawnForKorea = true,
        .petsAreSilent = true,
        .hasAdvertStrip = true,
        .greetsWithPoster = true,
        .showsReach = true,
        .showsIngredientStock = true,
        .lineQuestionComesFirst = true,
        .asksNamesInPopup = true,
        .toastsEndWithScreen = true,
        .sumFirst = true,
    },
    {
        .country = Country::Japan,
        .name = "Japan",
        .consent = Edition::Consent::withTheName,
        .pictures = "japanUI/",
        .guideTexts = "CTGuideStringJapan",
        .hasOnlyGuests = true,
        .transfersByCode = true,
        .tellsPublisher = true,
        .leagueTakesAnyDish = true,
        .firstPurchaseByMail = true,
        .paysForHelp = true,
        .hasOpeningRebate = false,
        .hasLessons = true,
        .petsTellStories = true,
        .storiesBranchBySpeech = true,
        .drawnForJapan = true,
        .petsTalk = true,
        .filmTellsStory = false,
        .hintsWhileLoading = false,
        .hasAdverts = false,
        .hintsInKitchen = true,
        .wordsInBubbles = true,
        .rewardsMissionsInWindow = true,
        .ranksFollowGrade = true,
        .skipsEveryReveal = true,
        .hasOwnStoryMarks = true,
        .publishesRatesOnline = true,
        .backKeyClosesInTurn = true,
    },
    {
        .country = Country::China,
        .name = "China",
        .zone = 8,
        .advisesOnHealth = true,
        .choosesServers = true,
        .redeemsCodes = true,
        .hasWeeklyContest = true,
    },
};

constexpr const Edition& editionOf(Country country) { return *std::ranges::find(editions, country, &Edition::country); }

// Null for a name that no edition has.
constexpr const Edition* editionNamed(std::string_view name) {
    const auto* found = std::ranges::find(editions, name, &Edition::name);
    return found == std::end(editions) ? nullptr : found;
}
