#pragma once

#include <cstdint>

// What one domain tells (Visit::tell) and any other may hear (Duties::hear), within the same transaction. An event that
// only few care for is declared in the header of the domain that tells it.
namespace happened {

// The player's start state is made; nothing is sent to the client yet.
struct PlayerCreated {};
// Before the client hears of its login. It then asks for all it needs, so what is pushed here is not sent.
struct LoggedIn {};
// The server has started again, and the player's game goes on.
struct ServerRestarted {};
// The client is heard of again after so many seconds: its device slept with the game open.
struct WokeUp {
    std::int64_t asleep;
};
// The player has another name, level or picture, which others see beside him.
struct LooksChanged {};
// The player is in the game on another day than before: at the login, or at midnight. Days are those of World::today.
// It is an earlier one when the server's clock had stood ahead.
struct NewDay {
    int before;  // 0 for a new player
    int today;
};
// Visit::player is about to be stored with changes.
struct Changed {};

// Of an item or a currency.
struct Spent {
    int prop_id;
    std::int64_t amount;
};
// A product of st_pay was bought with money.
struct Paid {
    int product_id;
    int money;
    int diamonds;
    std::int64_t waited = 0;  // seconds, for the store to confirm it
};
// One guest has paid for one dish.
struct DishSold {
    int menu_id;
    int price;
    std::int64_t profit;
};
struct DishDeveloped {
    int menu_id;
    int score;
};
struct PetsDrawn {
    int pool_id;
    int count;
};
// A pet got treats.
struct PetFed {
    int pet_id;
    int count;
};
struct FriendPointsSent {
    int count;
};
struct AdvertLiked {};
struct LeagueEntered {
    int theme_id;
};

}  // namespace happened
