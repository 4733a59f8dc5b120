#pragma once

#include <algorithm>
#include <string>
#include <string_view>

enum class Country { China, Japan, Korea };

// What sets one market's edition apart from the others, for client and server. Whoever depends on a trait asks for it
// by its name and never for the country, so that a further edition is one more row below.
struct Edition {
    enum class Consent { onOnePage, withTheName, withTwoTicks };  // where players agree to the terms

    // Those that have a form of their own in some markets, as res/layouts/ names them.
    struct Layouts {
        std::string_view reward = "GonggongUI/Node_item_get";  // that flies through
        std::string_view sideMission = "MissionUI/Node_side_mission";
        std::string_view missionRow = "MissionUI/Node_mission_single";
        std::string_view limitedMissionRow = "ActivityUI/Node_timeMission";
        std::string_view friendCard = "FriendUI/Node_message";
    };
    // Who stands beside the goods: a pet, or one of its skins.
    struct Hosts {
        int market = 6061, gifts = 6013, signIn = 6005, diamonds = 6045;
    };

    Country country;
    std::string_view name;  // as settings and folders spell it
    int zone = 9;           // hours ahead of UTC
    Consent consent = Consent::onOnePage;
    std::string_view pictures = "";  // a folder below UI/ that holds some of its own
    std::string_view guideTexts = "CTGuideStringKorea";
    Layouts layouts{};
    Hosts hosts{};

    // ---- texts and numbers ----
    std::string_view comma = "、";    // between names
    bool hasOneFont = false;          // whatever the layouts say
    bool commasInCounts = false;      // "1,200 carrots"
    bool commasInMoney = true;        // what a store takes; the game's own prices have them everywhere
    bool namesPriceLeft = false;      // "6 tenths of the price", where others say "40% off"
    bool captionsPrices = true;       // "price:", where others leave it to the icon
    bool countsInPieces = false;      // "at most 3 pieces", where others say "at most 3"
    bool locksNameRestaurant = true;  // "opens at restaurant level 4", where others say "opens at level 4"
    bool explainsUpdate = false;      // "updating: 40%", where others say "40%"
    bool sumFirst = false;            // "for 300 gold, sell", where others say "sell for 300 gold"
    bool namesGifts = false;          // "ingredient given", where others say "gift sent"
    bool hasOwnStoryMarks = false;    // for colours and lines
    double storyLetters = 32;

    // ---- accounts ----
    bool advisesOnHealth = false;    // before the game begins
    bool choosesServers = false;     // elsewhere the recommended one is taken
    bool restrictsNames = false;     // to the syllables of a list, so that none are drawn by lot
    bool bindsAccounts = false;      // a guest's restaurant to a store's account
    bool hasOnlyGuests = false;      // no store's accounts
    bool accountInSettings = false;  // elsewhere on the player's own page
    bool transfersByCode = false;    // a restaurant to another device
    bool redeemsCodes = false;       // for gifts
    bool tellsPublisher = false;     // what the player does
    bool tellsStore = false;         // what he has reached

    // ---- what the publisher tells ----
    bool hasNewsButton = false;     // on the main screen
    bool newsAreWebPage = false;    // on phones; elsewhere they come with the list of servers
    bool ratesAreWebPage = false;   // of recruitment; elsewhere the game has a table
    bool hasSupportButton = false;  // on a phone's title
    bool namesTestServer = false;   // on a phone's title, in builds for tests
    bool citesPurchaseLaw = false;  // above the diamonds

    // ---- rules ----
    bool leagueTakesAnyDish = false;   // elsewhere each place wants its own
    bool sellsPacks = false;           // for money, beside the diamonds
    bool firstPurchaseByMail = false;  // elsewhere its bonus is on the card, and its gift has a page
    bool hasHelpButtons = false;       // which pay for the first reading
    bool hasWeeklyContest = false;     // of sales, with its own event page
    bool hasOpeningRebate = true;      // an event page
    bool signsInAmongEvents = false;   // by the week; elsewhere among the presents
    bool signsInByMonth = false;       // as well, on an event page
    bool hasAllCuisines = false;       // others know those of the first tabs alone

    // ---- tutorial and stories ----
    bool staffGreetsOwner = true;         // in a second story, after that of the opening film
    bool watchesFirstGuests = false;      // with nothing to touch, until the restaurant grows
    bool explainsByFilm = false;          // how to go on, at each of the first levels
    bool hasLessons = false;              // about single screens; elsewhere a hand leads on to arranging
    bool petsTellStories = false;         // as they grow fond of the player
    bool storiesWaitForTutorial = false;  // those that guests tell
    bool namesPlayerInStories = false;    // where they say @@
    bool storiesBranchBySpeech = false;   // within one story, without asking the server
    bool skipsKnownStories = false;       // by a button

    // ---- pets ----
    bool petsTalk = false;  // at every turn, in lines of their own; elsewhere they greet
    bool petsAreSilent = false;
    bool petsEatOnTheirPage = false;  // in sight
    bool petsEatOneByOne = false;     // a treat a touch, however long
    bool petNamesOnRibbon = false;    // across; elsewhere down a pennant
    bool petProfileInOneLine = false;
    bool framesChosenSkill = false;
    bool recruitsByTabs = false;    // elsewhere one turns pages
    bool shadesPools = true;        // at both sides
    bool skipsEveryReveal = false;  // of a pet, a single one too
    bool skipsAtRight = false;

    // ---- screens ----
    double designHeight = 800;  // above which screens move what they hold apart
    double rewardsRest = 1;     // seconds, on their flight through the screen
    bool centersLoneReward = true;
    bool hintsWhileLoading = true;
    bool reportLeadsToAdverts = true;
    bool hasAdvertStrip = false;  // on the main screen
    bool greetsWithPoster = false;
    bool showsReach = false;  // of an ornament, while one arranges
    bool showsStock = false;  // of ingredients, in the kitchen
    bool hintsInKitchen = false;
    bool badgesRecipes = false;            // with their quality
    bool wordsInBubbles = false;           // over guests
    double earningsSize = 0.8;             // of the lines that rise over who has paid
    bool sideMissionsKeepPoints = false;   // until they are claimed; elsewhere until they are seen
    bool rewardsMissionsInWindow = false;  // elsewhere by toasts
    bool countsSeasonItems = false;        // which a season's missions bring
    bool ranksFollowGrade = false;         // that one has just reached
    bool lineQuestionComesFirst = false;   // other popups stay away while the connection asks
    bool asksNamesInPopup = false;
    bool toastsEndWithScreen = false;  // that brought them
    bool backKeyClosesInTurn = false;  // by the application's own list of layers
    bool farewellIsSilent = false;
};

inline constexpr Edition editions[] = {
    {
        .country = Country::Korea,
        .name = "Korea",
        .consent = Edition::Consent::withTwoTicks,
        .layouts = {.missionRow = "JapanUI/Node_mission_single_JP", .limitedMissionRow = "JapanUI/Node_timeMission_JP"},
        .comma = ", ",
        .hasOneFont = true,
        .commasInMoney = false,
        .sumFirst = true,
        .restrictsNames = true,
        .bindsAccounts = true,
        .accountInSettings = true,
        .redeemsCodes = true,
        .tellsStore = true,
        .sellsPacks = true,
        .signsInAmongEvents = true,
        .signsInByMonth = true,
        .hasAllCuisines = true,
        .storiesWaitForTutorial = true,
        .namesPlayerInStories = true,
        .petsAreSilent = true,
        .framesChosenSkill = true,
        .recruitsByTabs = true,
        .designHeight = 740,
        .rewardsRest = 0.5,
        .hasAdvertStrip = true,
        .greetsWithPoster = true,
        .showsReach = true,
        .showsStock = true,
        .badgesRecipes = true,
        .sideMissionsKeepPoints = true,
        .countsSeasonItems = true,
        .lineQuestionComesFirst = true,
        .asksNamesInPopup = true,
        .toastsEndWithScreen = true,
        .farewellIsSilent = true,
    },
    {
        .country = Country::Japan,
        .name = "Japan",
        .consent = Edition::Consent::withTheName,
        .pictures = "japanUI/",
        .guideTexts = "CTGuideStringJapan",
        .layouts = {.reward = "JapanUI/Node_item_get_JP",
                    .sideMission = "JapanUI/Node_side_mission_JP",
                    .missionRow = "JapanUI/Node_mission_single_JP",
                    .limitedMissionRow = "JapanUI/Node_timeMission_JP",
                    .friendCard = "JapanUI/Node_message_JP"},
        .hosts = {.market = 600551, .gifts = 600751, .signIn = 600104, .diamonds = 603951},
        .commasInCounts = true,
        .captionsPrices = false,
        .countsInPieces = true,
        .locksNameRestaurant = false,
        .explainsUpdate = true,
        .namesGifts = true,
        .hasOwnStoryMarks = true,
        .storyLetters = 36,
        .hasOnlyGuests = true,
        .transfersByCode = true,
        .tellsPublisher = true,
        .hasNewsButton = true,
        .newsAreWebPage = true,
        .ratesAreWebPage = true,
        .hasSupportButton = true,
        .namesTestServer = true,
        .citesPurchaseLaw = true,
        .leagueTakesAnyDish = true,
        .firstPurchaseByMail = true,
        .hasHelpButtons = true,
        .hasOpeningRebate = false,
        .staffGreetsOwner = false,
        .watchesFirstGuests = true,
        .explainsByFilm = true,
        .hasLessons = true,
        .petsTellStories = true,
        .storiesBranchBySpeech = true,
        .skipsKnownStories = true,
        .petsTalk = true,
        .petsEatOnTheirPage = true,
        .petsEatOneByOne = true,
        .petNamesOnRibbon = true,
        .petProfileInOneLine = true,
        .shadesPools = false,
        .skipsEveryReveal = true,
        .skipsAtRight = true,
        .centersLoneReward = false,
        .hintsWhileLoading = false,
        .reportLeadsToAdverts = false,
        .hintsInKitchen = true,
        .wordsInBubbles = true,
        .earningsSize = 0.9,
        .rewardsMissionsInWindow = true,
        .ranksFollowGrade = true,
        .backKeyClosesInTurn = true,
    },
    {
        .country = Country::China,
        .name = "China",
        .zone = 8,
        .guideTexts = "CTGuideString",
        .namesPriceLeft = true,
        .advisesOnHealth = true,
        .choosesServers = true,
        .redeemsCodes = true,
        .hasWeeklyContest = true,
    },
};
static_assert(std::ranges::all_of(editions,
                                  [](const Edition& one) {
                                      return std::ranges::count(editions, one.country, &Edition::country) == 1 &&
                                             std::ranges::count(editions, one.name, &Edition::name) == 1;
                                  }),
              "each edition has a country and a name of its own");

constexpr const Edition& editionOf(Country country) { return *std::ranges::find(editions, country, &Edition::country); }

// Null for a name that no edition has.
constexpr const Edition* editionNamed(std::string_view name) {
    const auto* found = std::ranges::find(editions, name, &Edition::name);
    return found == std::end(editions) ? nullptr : found;
}

// "Korea, Japan, China", for messages.
inline std::string namesOfEditions() {
    std::string names;
    for (const Edition& edition : editions) names.append(names.empty() ? "" : ", ").append(edition.name);
    return names;
}
