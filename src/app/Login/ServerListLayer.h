#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/ScreenLayer.h"
#include "engine/files/Value.h"

enum class state_type { none = 0, free = 1, crowd = 2, full = 3, close = 4 };

struct ServerInfo {
    int server_id = 0;
    std::string name, ip;
    int port = 0;
    state_type state = state_type::none;
    bool recommended = false;
};

// The way into the game: a tap anywhere enters with the chosen server, and a list offers the others.
class ServerListLayer : public ScreenLayer {
public:
    // Fetches the list of servers. `then` gets an empty value if there is none.
    static void fetch(std::function<void(const engine::Value& server_list_data)> then);

    explicit ServerListLayer(const engine::Value& server_list_data);
    void showList(bool shown);

private:
    void preselect();
    void renew(std::function<void()> then);
    void buildTapLayer();
    void buildEnterPanel();
    void addButton(std::string_view layout, std::string_view button, engine::Vec2 place, std::function<void()> action);
    void openTransfer() const;
    void arrangeForPhones();
    void addSupportButton();
    void buildList();
    void buildBlocker();
    void fillRows();
    void choose(const ServerInfo& server);
    void openNotice();

    void enter();
    void enterSelected();
    void checkDevice();
    void deviceChecked(int status, const std::string& body);
    void connect();
    bool isReady() const;
    void refreshStart();

    std::vector<ServerInfo> servers;  // by descending id
    ServerInfo preselected, selected;
    LayoutMap enterPanel, start, list;
    engine::Ref<ScreenLayer> tapLayer, listLayer;
    engine::Ref<ScreenLayer> blocker;  // seen while the server is looked up or the device checked
};
