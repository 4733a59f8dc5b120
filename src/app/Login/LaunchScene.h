#pragma once

#include "app/LayoutMap.h"
#include "app/View.h"

class CreatePlayerLayer;
class ServerListLayer;

// The first scene of every start, up to the main screen: consent, update, list of servers, account, player.
class LaunchScene : public View {
public:
    LaunchScene();

    // The way on after the check for updates.
    void EnterGame();

private:
    void askForConsent();
    void fetchServerList();
    void serverListFailed();
    void logIn();
    void showServers();
    void createPlayer();

    // What the player waits for, or a button to try it again.
    void say(std::string_view what);
    void offerAgain(std::function<void()> what);

    LayoutMap background;
    engine::Weak<ServerListLayer> servers;
    engine::Weak<CreatePlayerLayer> naming;
};
