#pragma once

#include <functional>
#include <string>

// Records and plays voice messages. Only Android has a recorder behind it; elsewhere nothing happens.
namespace ChatHelper {

void startRecord(const std::string& id);  // the file that it is saved under
void stopRecord();
void startPlay(const std::string& id);
void stopPlay();

}  // namespace ChatHelper

// The Korea edition's opening film on Android.
namespace VideoLayerAndroid {

void play(std::function<void()> callfunc);
void setFinishLimitState();

}  // namespace VideoLayerAndroid
