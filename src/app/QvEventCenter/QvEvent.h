#pragma once

#include <cstdint>
#include <string_view>

// The name of an event, and the type of what its listeners are told.
template <class Param = void>
struct Event {
    std::string_view name;
};

// By how much the experience within the level has changed. It can be negative, as each level counts from 0.
struct ExpGain {
    std::int64_t add_player_exp = 0;
    std::int64_t add_res_exp = 0;
};

// Events that concern the whole client. Every screen includes this file; the events of a single domain are in
// app/events/.
namespace QvEvent {

// The whole client
inline constexpr Event<> GCEchange{"Global.GCEchange"};  // an amount that the player owns has changed
inline constexpr Event<> EnterBackground{"Global.enterBackground"};
inline constexpr Event<> BackToForeground{"Global.backToForeground"};
inline constexpr Event<> ReconnectSuccess{"Global.ReconnectSuccess"};
inline constexpr Event<> DownloadUpdate{"Global.DownloadUpdate"};
inline constexpr Event<> DownloadErr{"Global.DownloadErr"};
inline constexpr Event<int> UpdateDayData{"Global.UpdateDay"};                // DyPersentModule::Page
inline constexpr Event<int> UpdateDayDataSetTime{"Global.UpdateDaySetTime"};  // shop
inline constexpr Event<> pauseEventListener{"Global.pauseEventListener"};
inline constexpr Event<> resumeEventListener{"Global.resumeEventListener"};
inline constexpr Event<> VIPLevel{"Global.VIPLevel"};
inline constexpr Event<> WeChatShareSuccess{"Global.WeChatShareSuccess"};
inline constexpr Event<> Restarting{"Global.Restarting"};
inline constexpr Event<> NewDayOnServer{"Global.NewDayOnServer"};
inline constexpr Event<int> ResetHourOnServer{"Global.ResetHourOnServer"};  // the hour
// Nobody sends these; only their names are kept
inline constexpr Event<> CompoundClose{"Global.CompoundClose"};
inline constexpr Event<> DayChange{"Global.DayChange"};
inline constexpr Event<> GotMonthCardReward{"Global.GotMonthCardReward"};

// Texts for the player, from code that can't open popups itself, such as DataCenter
inline constexpr Event<std::string_view> ShowAlert{"Global.ShowAlert"};
inline constexpr Event<std::string_view> ShowMessage{"Global.ShowMessage"};

// The player
inline constexpr Event<> updatePlayer{"Player.updatePlayer"};
inline constexpr Event<ExpGain> updataExpTx{"Player.updataExpTx"};
inline constexpr Event<> ChangeName{"Player.ChangeName"};
inline constexpr Event<> ChangeHeadIcon{"Player.ChangeHeadIcon"};
inline constexpr Event<> updatePersonHot{"Player.updatePersonHot"};

}  // namespace QvEvent
