#pragma once

#include <string>

struct PlatformLogin;
namespace wire {
class SGuestBind;
}

// Which account the player enters the game with. The server decides what an account leads to (server/players.h). The
// device keeps only a guest's id, by which the server knows him, and a binding that is under way.
namespace OwnAccount {

// Call after the phone's login. Chooses the guest whom this device remembers, or else the account that the phone
// reports.
void choose();
// Takes over the id by which the server knows the player. A guest's id is also kept on the device.
void remember(const std::string& user_id);
void comeBackAs(const std::string& user_id);  // from the next start on
void forget();                                // call when another device has taken over the guest's restaurant

// ---- binding a guest's restaurant to a store's account ----
//
// Once the store's login has opened, the phone reports the store's account, even if the binding fails. So the attempt
// is saved before that. Until the server has agreed, the player still comes in as the guest. Until it has answered,
// each start requests the binding again.
bool beginBinding();  // false if the disk is full: the next start would take the guest for the store's account
void bind(const PlatformLogin& store);
void finishBinding();  // one that an earlier start has left open; call once the guest is in the game
void bindingAnswered(const wire::SGuestBind& answer);

}  // namespace OwnAccount
