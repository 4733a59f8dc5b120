#include "app/View.h"

#include <functional>
#include <map>

#include "app/Login/LaunchScene.h"
#include "app/MainUI/MainScene.h"
#include "engine/Log.h"
#include "engine/scene/Loop.h"

using namespace engine;

View::View(std::string name) {
    setName(std::move(name));
    setSize(Loop::current()->screenSize());
}

Ref<View> createView(std::string_view sceneName) {
    static const std::map<std::string_view, std::function<Ref<View>()>> views = {
        {"LaunchScene", [] { return make<LaunchScene>(); }},
        {"MainScene", [] { return make<MainScene>(); }},
    };
    if (const auto found = views.find(sceneName); found != views.end()) return found->second();
    log("there is no scene {}", sceneName);
    return make<View>(std::string(sceneName));
}
