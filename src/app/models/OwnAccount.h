#pragma once

#include <string>

struct PlatformLogin;
namespace wire {
class SGuestBind;
}

// As whom the player comes in. The server decides what an account leads to (server/players.h); kept here is only what
// helps it, and a binding that is under way.
namespace OwnAccount {

// After the phone's login: the guest whom this device remembers, or the account that the phone names.
void choose();
// A guest goes on under the id by which the server knows him.
void remember(const std::string& user_id);
void comeBackAs(const std::string& user_id);  // from the next start on
void forget();                                // another device has taken his restaurant over

// ---- tying a guest's restaurant to a store's account ----
//
// The phone stays with the store's account from its login on, whatever becomes of the binding. So that is noted before
// the login opens, and until the server has agreed the player comes in as the guest and asks again.
bool beginBinding();  // false on a full disk: the next start would take him for the store's account
void bind(const PlatformLogin& store);
void finishBinding();  // one that an earlier start has left open, once the guest is in the game
void bindingAnswered(const wire::SGuestBind& answer);

}  // namespace OwnAccount
