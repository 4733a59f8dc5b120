#pragma once

#include <cstdint>
#include <string_view>

// Something that happened, and what its listeners are told about it.
template <class Param = void>
struct Event {
    std::string_view name;
};

// Experience within the level now, less what it was before: negative when a new level began.
struct ExpGain {
    std::int64_t add_player_exp = 0;
    std::int64_t add_res_exp = 0;
};

// The events that concern everybody. Every screen includes this file; those of one domain stand in app/events/.
namespace QvEvent {

// The whole client
inline constexpr Event<> GCEchange{"Global.GCEchange"};  // an amount that the player owns has changed
inline constexpr Event<> EnterBackground{"Global.enterBackground"};
inline constexpr Event<> BackToForeground{"Global.backToForeground"};
inline constexpr Event<> ReconnectSuccess{"Global.ReconnectSuccess"};
inline constexpr Event<> DownloadUpdate{"Global.DownloadUpdate"};
inline constexpr Event<> DownloadErr{"Global.DownloadErr"};
inline constexpr Event<int> UpdateDayData{"Global.UpdateDay"};                // tab of DyPersent
inline constexpr Event<int> UpdateDayDataSetTime{"Global.UpdateDaySetTime"};  // shop
inline constexpr Event<> pauseEventListener{"Global.pauseEventListener"};
inline constexpr Event<> resumeEventListener{"Global.resumeEventListener"};
inline constexpr Event<> VIPLevel{"Global.VIPLevel"};
inline constexpr Event<> WeChatShareSuccess{"Global.WeChatShareSuccess"};
inline constexpr Event<> Restarting{"Global.Restarting"};
inline constexpr Event<> NewDayOnServer{"Global.NewDayOnServer"};
inline constexpr Event<int> ResetHourOnServer{"Global.ResetHourOnServer"};  // the hour
// Names that are kept; nobody sends these
inline constexpr Event<> CompoundClose{"Global.CompoundClose"};
inline constexpr Event<> DayChange{"Global.DayChange"};
inline constexpr Event<> GotMonthCardReward{"Global.GotMonthCardReward"};

// A word to the player from the state, which knows no popups
inline constexpr Event<std::string_view> ShowAlert{"Global.ShowAlert"};
inline constexpr Event<std::string_view> ShowMessage{"Global.ShowMessage"};

// The player
inline constexpr Event<> updatePlayer{"Player.updatePlayer"};
inline constexpr Event<ExpGain> updataExpTx{"Player.updataExpTx"};
inline constexpr Event<> ChangeName{"Player.ChangeName"};
inline constexpr Event<> ChangeHeadIcon{"Player.ChangeHeadIcon"};
inline constexpr Event<> updatePersonHot{"Player.updatePersonHot"};

}  // namespace QvEvent
