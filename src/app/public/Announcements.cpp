#include "app/public/Announcements.h"

#include "app/public/ServerTime.h"
#include "engine/scene/Loop.h"

void AnnouncementsModule::add(Kind kind, std::function<void()> show, std::int64_t seconds) {
    drop(kind);
    waiting.emplace(kind, Announcement{std::move(show), ServerTime->getTime() + seconds});
}

bool AnnouncementsModule::showNext() {
    std::erase_if(waiting, [now = ServerTime->getTime()](const auto& entry) { return entry.second.until < now; });
    if (waiting.empty()) return false;
    engine::Node& scene = *engine::Loop::current()->scene();
    const std::size_t before = scene.children().size();
    waiting.extract(waiting.begin()).mapped().show();
    constexpr double reactionTime = 0.25;  // an earlier tap was meant for what was there before
    if (scene.children().size() > before) engine::Loop::current()->dispatcher.letSee(reactionTime);
    return true;
}
