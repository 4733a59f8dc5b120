#include "app/Chat/ChatHelper.h"

#include "engine/Platform.h"
#include "engine/files/Settings.h"

using engine::platform;
using engine::settings;

namespace ChatHelper {

namespace {
void call(const char* method, std::vector<engine::Value> arguments = {}) {
    if (platform.name == "android") platform.callStatic({"AppActivity", method, std::move(arguments)});
}
}  // namespace

void startRecord(const std::string& id) { call("startRecord", {id}); }
void stopRecord() { call("stopRecord"); }
void startPlay(const std::string& id) { call("startPlaying", {id}); }
void stopPlay() { call("stopPlaying"); }

}  // namespace ChatHelper

namespace VideoLayerAndroid {

namespace {
constexpr const char* playedKey = "has_play_video";
}

void play(std::function<void()> callfunc) {
    platform.offer("VideoPlayCom", [callfunc = std::move(callfunc)](const engine::Value&) {
        settings.set(playedKey, true);
        if (callfunc) callfunc();
        return engine::Value();
    });
    platform.callStatic({"VideoView", "playVideo", {"res/KoreaLogin.mp4"}});
}

void setFinishLimitState() {
    if (settings.getTruth(playedKey)) platform.callStatic({"VideoView", "setFinishLimitState", {true}});
}

}  // namespace VideoLayerAndroid
