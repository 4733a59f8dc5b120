#pragma once

#include <cstdint>

// Events that one domain tells (Visit::tell) and any other can listen to (Duties::hear), within the same transaction.
// An event that matters only to a few domains is declared in the header of the one that tells it.
namespace happened {

// The player has just been created, with his start state. Nothing has been sent to the client yet.
struct PlayerCreated {};
// The player is logging in, and the client hasn't got the reply yet. It then asks for all it needs, so what is pushed
// here is not sent.
struct LoggedIn {};
// The server has started again, and the player's game goes on.
struct ServerRestarted {};
// The client is back after `asleep` seconds: its device slept with the game open.
struct WokeUp {
    std::int64_t asleep;
};
// The player's name, level or picture has changed, which other players see.
struct LooksChanged {};
// The player is in the game on another day than before: told at the login, or at midnight. Days are those of
// World::today. `today` is earlier than `before` if the server's clock was ahead then.
struct NewDay {
    int before;  // 0 for a new player
    int today;
};
// Visit::player is about to be stored with changes.
struct Changed {};

// The player has paid with an item or a currency.
struct Spent {
    int prop_id;
    std::int64_t amount;
};
// A product of st_pay was bought with money.
struct Paid {
    int product_id;
    int money;
    int diamonds;
    std::int64_t waited = 0;  // seconds until the store confirmed it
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
