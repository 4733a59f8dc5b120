#pragma once

#include <functional>
#include <string>

// Records and plays voice messages. Only Android has a recorder; elsewhere these functions do nothing.
namespace ChatHelper {

void startRecord(const std::string& id);  // `id` names the file
void stopRecord();
void startPlay(const std::string& id);
void stopPlay();

}  // namespace ChatHelper

// The Korea edition's opening film on Android.
namespace VideoLayerAndroid {

void play(std::function<void()> callfunc);
void setFinishLimitState();

}  // namespace VideoLayerAndroid
