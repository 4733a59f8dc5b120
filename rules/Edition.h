#pragma once

#include <algorithm>
#include <string>
#include <string_view>

enum class Country { China, Japan, Korea };

// The traits that set each market's edition apart, for client and server. Code asks for a trait by its name and never
// for the country, so that a new edition is one more row below.
struct Edition {
    enum class Consent { onOnePage, withTheName, withTwoTicks };  // where players agree to the terms

    // Layouts that some markets replace with their own, named as in res/layouts/.
    struct Layouts {
        std::string_view reward = "GonggongUI/Node_item_get";  // the toast that flies across the screen
        std::string_view sideMission = "MissionUI/Node_side_mission";
        std::string_view missionRow = "MissionUI/Node_mission_single";
        std::string_view limitedMissionRow = "ActivityUI/Node_timeMission";
        std::string_view friendCard = "FriendUI/Node_message";
    };
    // The host on each of these pages: the id of a pet, or of one of its skins.
    struct Hosts {
        int market = 6061, gifts = 6013, signIn = 6005, diamonds = 6045;
    };

    Country country;
    std::string_view name;  // as settings and folders spell it
    int zone = 9;           // hours ahead of UTC
    Consent consent = Consent::onOnePage;
    std::string_view pictures = "";  // folder in UI/ with the edition's own pictures, if it has any
    std::string_view guideTexts = "CTGuideStringKorea";
    Layouts layouts{};
    Hosts hosts{};

    // ---- texts and numbers ----
    std::string_view comma = "、";    // between names
    bool hasOneFont = false;          // whatever fonts the layouts name
    bool commasInCounts = false;      // "1,200 carrots"
    bool commasInMoney = true;        // in the store's prices; prices in the game's currencies always have them
    bool namesPriceLeft = false;      // "6 tenths of the price", where others say "40% off"
    bool captionsPrices = true;       // "price:", where others leave it to the icon
    bool countsInPieces = false;      // "at most 3 pieces", where others say "at most 3"
    bool locksNameRestaurant = true;  // "opens at restaurant level 4", where others say "opens at level 4"
    bool explainsUpdate = false;      // "updating: 40%", where others say "40%"
    bool sumFirst = false;            // "for 300 gold, sell", where others say "sell for 300 gold"
    bool namesGifts = false;          // "ingredient given", where others say "gift sent"
    bool hasOwnStoryMarks = false;    // in the texts, for colours and line breaks
    double storyLetters = 32;

    // ---- accounts ----
    bool advisesOnHealth = false;    // before the game begins
    bool choosesServers = false;     // elsewhere the recommended one is taken
    bool restrictsNames = false;     // to the syllables of a list; then no random names are offered
    bool bindsAccounts = false;      // a guest's restaurant to a store's account
    bool hasOnlyGuests = false;      // no store's accounts
    bool accountInSettings = false;  // elsewhere on the player's own page
    bool transfersByCode = false;    // a restaurant to another device
    bool redeemsCodes = false;       // for gifts
    bool tellsPublisher = false;     // what the player does
    bool tellsStore = false;         // what the player has reached

    // ---- what the publisher tells ----
    bool hasNewsButton = false;     // on the main screen
    bool newsAreWebPage = false;    // on phones; elsewhere they come with the list of servers
    bool ratesAreWebPage = false;   // with the chances in recruitment; elsewhere the game has a table
    bool hasSupportButton = false;  // on the title screen of phones
    bool namesTestServer = false;   // on the title screen of phones, in test builds
    bool citesPurchaseLaw = false;  // above the diamonds for sale

    // ---- rules ----
    bool leagueTakesAnyDish = false;   // elsewhere each slot asks for a recipe
    bool sellsPacks = false;           // for money, beside the diamonds
    bool firstPurchaseByMail = false;  // elsewhere the product's card names the bonus, and the gift has its own page
    bool hasHelpButtons = false;       // which reward the player for the first reading
    bool hasWeeklyContest = false;     // of profits, with its own event page
    bool hasOpeningRebate = true;      // on payments in the public beta, with its own event page
    bool signsInAmongEvents = false;   // the weekly sign-in is an event page; elsewhere it is among the presents
    bool signsInByMonth = false;       // as well as by the week, on another event page
    bool hasAllCuisines = false;       // others have only the cuisines of the first tabs

    // ---- tutorial and stories ----
    bool staffGreetsOwner = true;         // in a second story, after that of the opening film
    bool watchesFirstGuests = false;      // the player only watches, until the restaurant grows
    bool explainsByFilm = false;          // how to go on, at each of the first levels
    bool hasLessons = false;              // about single screens; elsewhere a hand points the way to the furniture
    bool petsTellStories = false;         // as they grow fond of the player
    bool storiesWaitForTutorial = false;  // only the stories that guests tell
    bool namesPlayerInStories = false;    // where they say @@
    bool storiesBranchBySpeech = false;   // within one story, without asking the server
    bool skipsKnownStories = false;       // by a button

    // ---- pets ----
    bool petsTalk = false;  // on many occasions, in lines of their own; elsewhere they greet
    bool petsAreSilent = false;
    bool petsEatOnTheirPage = false;  // so that the player sees them eat
    bool petsEatOneByOne = false;     // one treat for each touch, however long it lasts
    bool petNamesOnRibbon = false;    // written across; elsewhere down a pennant
    bool petProfileInOneLine = false;
    bool framesChosenSkill = false;
    bool recruitsByTabs = false;    // elsewhere by turning pages
    bool shadesPools = true;        // with a shade at each side of the recruitment screen
    bool skipsEveryReveal = false;  // by a button, even if there is only one new pet
    bool skipsAtRight = false;

    // ---- screens ----
    double designHeight = 800;  // on higher screens, the parts of a screen move apart
    double rewardsRest = 1;     // seconds for which a toast stops on its flight across the screen
    bool centersLoneReward = true;
    bool hintsWhileLoading = true;
    bool reportLeadsToAdverts = true;
    bool hasAdvertStrip = false;  // on the main screen
    bool greetsWithPoster = false;
    bool showsReach = false;  // how far a decoration has an effect, while the player arranges the room
    bool showsStock = false;  // of ingredients, in the kitchen
    bool hintsInKitchen = false;
    bool badgesRecipes = false;            // with their quality
    bool wordsInBubbles = false;           // over guests
    double earningsSize = 0.8;             // scale of the lines that rise above a guest who has paid
    bool sideMissionsKeepPoints = false;   // red points, until claimed; elsewhere until seen
    bool rewardsMissionsInWindow = false;  // elsewhere by toasts
    bool countsSeasonItems = false;        // shows how many the player has of the item that a season's missions bring
    bool ranksFollowGrade = false;         // the ranking page turns to a grade that the player has just reached
    bool lineQuestionComesFirst = false;   // other popups don't open while a question about the connection is open
    bool asksNamesInPopup = false;
    bool toastsEndWithScreen = false;  // that brought them
    bool backKeyClosesInTurn = false;  // the open layers, the latest first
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
