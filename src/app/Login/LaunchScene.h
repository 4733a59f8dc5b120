#pragma once

#include <memory>

#include "app/LayoutMap.h"
#include "app/View.h"
#include "engine/files/Value.h"

class CreatePlayerLayer;
class HotUpdater;
class ServerListLayer;

// The first scene of every start, up to the main screen: consent, update, list of servers, account, player.
class LaunchScene : public View {
public:
    LaunchScene();
    ~LaunchScene() override;

    // What the updater needs: its screen, and how to go on when nothing has to be updated.
    LayoutMap& getUpdateNode() { return update; }
    void EnterGame();

private:
    void begin();
    void checkUpdate();
    void fetchServerList();
    void serverListFailed();
    void logIn();
    void showServers();
    void createPlayer();
    void enterMainScene();

    // Show what the player is waiting for, or a button to try it again.
    void say(std::string_view what);
    void offerAgain(std::function<void()> what);

    LayoutMap background, update;
    std::unique_ptr<HotUpdater> updater;
    engine::Value serverList;
    engine::Weak<ServerListLayer> servers;
    engine::Weak<CreatePlayerLayer> naming;
};
