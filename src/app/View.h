#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/ScreenLayer.h"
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

// Builds the view of a scene. An unknown name gives an empty one and a line in the log.
engine::Ref<View> createView(std::string_view sceneName);
