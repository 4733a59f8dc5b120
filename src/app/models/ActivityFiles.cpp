#include "app/models/ActivityFiles.h"

#include "app/QvEventCenter/QvEventCenter.h"
#include "app/events/ActivityEvents.h"
#include "engine/Log.h"
#include "engine/Platform.h"
#include "engine/net/Http.h"

using namespace engine;

ActivityFilesModule::~ActivityFilesModule() {
    for (const auto fetch : fetches) http.cancel(fetch);
}

void ActivityFilesModule::loadJson(const DyActivityModule::ActiveData& active, std::function<void(bool)> done) {
    const std::string name = DyActivityModule::getJsonFileName(active.active_id);
    const std::string address = platform.global("origin_info")["activity_server"].text() + name;
    fetches.push_back(http.get(address, [active, name, done = std::move(done)](const HttpReply& reply) {
        if (reply.status == 200) return done(DyActivity->storeJson(active, reply.body));
        log("{} could not be fetched: {} {}", name, reply.status, reply.statusText);
        done(false);
    }));
}

void ActivityFilesModule::checkAndLoadJson(int active_id, std::function<void(const ActivityFile&)> done) {
    const auto active = DyActivity->actives.find(active_id);
    if (active == DyActivity->actives.end()) return done({});
    const auto handOver = [active_id, done = std::move(done)](bool stored) {
        const ActivityFile* file = stored ? DyActivity->getJsonData(active_id) : nullptr;
        done(file ? *file : ActivityFile{});
    };
    DyActivity->checkDownLoad(active->second) ? loadJson(active->second, handOver) : handOver(true);
}

void ActivityFilesModule::loadFiles(int active_type) {
    for (const int id : DyActivity->getActiveIds(active_type))
        checkAndLoadJson(id, [](const auto&) { QvEventCenter->DispichEvent(QvEvent::ActivityFileRead); });
}
