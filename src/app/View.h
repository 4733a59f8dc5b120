#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/ScreenLayer.h"
#include "app/Shared.h"
#include "engine/scene/Node.h"

// The content of a whole scene, named as the scene is: "LaunchScene", "MainScene".
class View : public engine::Node {
public:
    explicit View(std::string name);

protected:
    template <class Param, class Handler>
    void on(const Event<Param>& event, Handler handler) {
        listenTo(*this, event, std::move(handler));
    }
};

// Creates scenes by their names. The start code registers them.
class ViewsModule {
public:
    template <class Scene>
    void offer(std::string name) {
        views[std::move(name)] = [] { return engine::make<Scene>(); };
    }
    // An unknown name gives an empty view and a line in the log.
    engine::Ref<View> create(std::string_view sceneName) const;

private:
    std::map<std::string, std::function<engine::Ref<View>()>, std::less<>> views;
};
inline Shared<ViewsModule> Views;
