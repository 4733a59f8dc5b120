#pragma once

#include <cstdint>
#include <string>

#include "app/Way.h"

class LayoutMap;
struct FriendInfo;
namespace engine {
class Node;
}

// The screens that are opened from outside their own folder. A domain may declare further ways in a header of its own.
namespace Ways {

// The player
inline constexpr Way<> playerInformation{"playerInformation"};
inline constexpr Way<> settings{"settings"};
inline constexpr Way<> mailbox{"mailbox"};
inline constexpr Way<std::string> notice{"notice"};              // address
inline constexpr Way<std::string> noticePoster{"noticePoster"};  // message

// The restaurant
inline constexpr Way<> chapters{"chapters"};         // where the player chooses the restaurant's place
inline constexpr Way<int> management{"management"};  // tab: 1 staff, 2 menu, 3 customers, 4 finance
// The earned gold, restaurant experience and player experience.
inline constexpr Way<std::int64_t, std::int64_t, std::int64_t> offlineEarnings{"offlineEarnings"};
inline constexpr Way<int> arranging{"arranging"};               // decoration
inline constexpr Way<int, int> furnitureShop{"furnitureShop"};  // decoration, tab

// Recipes
inline constexpr Way<int> recipeBook{"recipeBook"};                     // recipe
inline constexpr Way<int, int> recipeDevelopment{"recipeDevelopment"};  // recipe, its card in the recipe book
inline constexpr Way<> market{"market"};

// Pets
inline constexpr Way<> petCollection{"petCollection"};
inline constexpr Way<int> petDetail{"petDetail"};  // pet
inline constexpr Way<> petNotes{"petNotes"};
inline constexpr Way<> recruitment{"recruitment"};
inline constexpr Way<int> summonRates{"summonRates"};  // pool

// Goals
inline constexpr Way<int> missions{"missions"};      // mission class
inline constexpr Way<int> activities{"activities"};  // activity type
inline constexpr Way<> league{"league"};
inline constexpr Way<int> ranking{"ranking"};  // board
inline constexpr Way<> adverts{"adverts"};

// Other players
inline constexpr Way<> friends{"friends"};
inline constexpr Way<const FriendInfo&> foundPlayer{"foundPlayer"};  // the result of a search
inline constexpr Way<int> friendChat{"friendChat"};                  // player
inline constexpr Way<> chat{"chat"};

// During a visit, about the host
inline constexpr Way<> hostChat{"hostChat"};
inline constexpr Way<> hostDeletion{"hostDeletion"};
inline constexpr Way<> hostFriendPoint{"hostFriendPoint"};
inline constexpr Way<> hostSale{"hostSale"};
inline constexpr Way<> hostGift{"hostGift"};

// Shops
inline constexpr Way<> diamondShop{"diamondShop"};
inline constexpr Way<int> presents{"presents"};  // page
inline constexpr Way<int> giftShop{"giftShop"};  // GiftShopTab

// Called when the main screen has been built. Every domain that offers this way adds what it shows there, like a ticker
// or a strip.
inline constexpr Way<engine::Node&, const LayoutMap&> ontoMainScreen{"ontoMainScreen"};  // the scene, its layout

}  // namespace Ways
