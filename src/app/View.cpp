#include "app/View.h"

#include "engine/Log.h"
#include "engine/scene/Loop.h"

using namespace engine;

View::View(std::string name) {
    setName(std::move(name));
    setSize(Loop::current()->screenSize());
}

Ref<View> ViewsModule::create(std::string_view sceneName) const {
    if (const auto found = views.find(sceneName); found != views.end()) return found->second();
    log("there is no scene {}", sceneName);
    return make<View>(std::string(sceneName));
}
