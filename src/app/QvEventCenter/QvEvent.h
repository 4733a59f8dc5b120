#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace wire {
class ADData;
class MissionStateData;
class SGetAddPay;
class SGetConsume;
class SGetMission;
class SGetRankList;
class SGetSelfRank;
class SGiveAddPayReward;
class SUpdateAddPay;
class SUpdateConsume;
class SUpdateOnePay;
class SUseProp;
}  // namespace wire
struct PlatformLogin;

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

// A slot of a recipe; cellIndex = the card of the recipe book, 0 for the current one.
struct MenuSlot {
    int menuId = 0;
    int grid = 0;
    int cellIndex = 0;
};

struct MissionUpdate {
    const wire::MissionStateData* MISSION_DATA = nullptr;
    int UPDATE_TYPE = 0;  // 0 added, 1 claimed, 2 changed
    bool isNewMission = false;
    bool isGetFinshMission = false;
};

struct NewSkills {
    struct Skill {
        int skill_id = 0;
        int grid_id = 0;
    };
    int pet_id = 0;
    std::vector<Skill> skills;
};

// Every event of the client.
namespace QvEvent {

// The whole client
inline constexpr Event<> GCEchange{"Global.GCEchange"};
inline constexpr Event<> EnterBackground{"Global.enterBackground"};
inline constexpr Event<> BackToForeground{"Global.backToForeground"};
inline constexpr Event<> CompoundClose{"Global.CompoundClose"};
inline constexpr Event<> DayChange{"Global.DayChange"};
inline constexpr Event<> GotMonthCardReward{"Global.GotMonthCardReward"};
inline constexpr Event<> ReconnectSuccess{"Global.ReconnectSuccess"};
inline constexpr Event<> DownloadUpdate{"Global.DownloadUpdate"};
inline constexpr Event<> DownloadErr{"Global.DownloadErr"};
inline constexpr Event<int> UpdateDayData{"Global.UpdateDay"};                // tab of DyPersent
inline constexpr Event<int> UpdateDayDataSetTime{"Global.UpdateDaySetTime"};  // shop
inline constexpr Event<> pauseEventListener{"Global.pauseEventListener"};
inline constexpr Event<> resumeEventListener{"Global.resumeEventListener"};
inline constexpr Event<> VIPLevel{"Global.VIPLevel"};
inline constexpr Event<> WeChatShareSuccess{"Global.WeChatShareSuccess"};

// Login and account
inline constexpr Event<> SDKLoginSuccess{"Login.SDKLoginSuccess"};
inline constexpr Event<> CreatePlayer{"Login.CreatePlayer"};
inline constexpr Event<> LoginSuccess{"Login.success"};
inline constexpr Event<PlatformLogin> UpdateBinding{"Login.UpdateBinding"};

// The player
inline constexpr Event<> updatePlayer{"Player.updatePlayer"};
inline constexpr Event<ExpGain> updataExpTx{"Player.updataExpTx"};
inline constexpr Event<> ChangeName{"Player.ChangeName"};
inline constexpr Event<> ChangeHeadIcon{"Player.ChangeHeadIcon"};
inline constexpr Event<> updatePersonHot{"Player.updatePersonHot"};

// Main screen
inline constexpr Event<int> UpdateMianSceneRedPoint{"Home.UpdateMianSceneRedPoint"};  // Home_RedPoint_Type
inline constexpr Event<> UpdataHomeButtonState{"Home.UpdataHomeButtonState"};
inline constexpr Event<int> updateHomeMainMission{"Home.updateHomeMainMission"};  // mission class
inline constexpr Event<> updateHomeFriendRedPoint{"Home.updateHomeFriendRedPoint"};
inline constexpr Event<int> UpdateHomeSelfDan{"Home.UpdateHomeSelfDan"};  // own grade
inline constexpr Event<> CheckGuideOnHome{"Home.CheckGuideOnHome"};
inline constexpr Event<bool> setMainMissionVisible{"Home.setMainMissionVisible"};  // visible
inline constexpr Event<bool> setFriendHomeView{"Home.setFriendHomeView"};          // true = visiting
inline constexpr Event<wire::ADData> UpdateMainAd{"Home.UpdateMainAd"};            // the bought advert, or an empty one
inline constexpr Event<> updateButtonTalk{"Home.updateButtonTalk"};
inline constexpr Event<> addGukeVipLayer{"Home.addGukeVipLayer"};
inline constexpr Event<int> UpdateHelperShow{"Home.UpdateHelperShow"};  // help id

// Restaurant and decorations
inline constexpr Event<> InitFurniture{"Map.InitFurniture"};
inline constexpr Event<> MapEnterFinish{"Map.MapEnterFinish"};
inline constexpr Event<int> ResLevelUp{"Map.ResLevelUp"};  // the level at which the room has grown
inline constexpr Event<> AddPreviewNode{"Map.AddPreviewNode"};
inline constexpr Event<std::vector<int>> showPreViewLayer{"Map.showPreViewLayer"};
inline constexpr Event<> hidePreViewLayer{"Map.hidePreViewLayer"};
inline constexpr Event<> SaveBtnCallfunc{"Map.SaveBtnCallfunc"};
inline constexpr Event<> UpdataDressUpLayer{"Map.UpdataDressUpLayer"};
inline constexpr Event<> OpenDressUpLayerForFurniture{"Map.OpenDressUpLayerForFurniture"};
inline constexpr Event<> OpenFurnitureForDressUpLayer{"Map.OpenFurnitureForDressUpLayer"};
inline constexpr Event<> closeFurnitureLayer{"Map.closeFurnitureLayer"};
inline constexpr Event<> UpdataThemeUIView{"Map.UpdataThemeUIView"};
inline constexpr Event<> updateUpgradeUI{"Map.updateUpgradeUI"};
inline constexpr Event<> saleAdorn{"Map.saleAdorn"};

// Chapters
inline constexpr Event<> UpdateChapterUI{"Chapter.UpdateChapterUI"};
inline constexpr Event<> UpdataChapterIcon{"Chapter.UpdataChapterIcon"};

// Recipes and the menu
inline constexpr Event<> updateMenuCallBack{"Menu.updateMenuCallBack"};
inline constexpr Event<int> updateMenuLvel{"Menu.updateMenuLvel"};                      // recipe
inline constexpr Event<int> updateMenuDetailLvelGird{"Menu.updateMenuDetailLvelGird"};  // recipe
inline constexpr Event<MenuSlot> updateMenuGirdCallBack{"Menu.updateMenuGirdCallBack"};
inline constexpr Event<MenuSlot> menuGridCallBack{"Menu.menuGridCallBack"};
inline constexpr Event<> produceMenuGridCallBack{"Menu.produceMenuGridCallBack"};
inline constexpr Event<> useChipRefused{"Menu.useChipRefused"};  // the chips were not taken
inline constexpr Event<> updateMenuLayerGridUI{"Menu.updateMenuLayerGridUI"};

// Pets and staff
inline constexpr Event<> ClosePetLayer{"Pet.ClosePetLayer"};
inline constexpr Event<> ClosePetManageLayer{"Pet.ClosePetManageLayer"};
inline constexpr Event<> updatePetManageScrollView{"Pet.updatePetManageScrollView"};
inline constexpr Event<> UpdatZClayerUI{"Pet.UpdatZClayerUI"};
inline constexpr Event<> UpdataTalkScrollView{"Pet.UpdataTalkScrollView"};
inline constexpr Event<> UpdataZhaoPinView{"Pet.UpdataZhaoPinView"};
inline constexpr Event<> UpdataSummonInfoView{"Pet.UpdataSummonInfoView"};
inline constexpr Event<> updatePetLevel{"Pet.updatePetLevel"};
inline constexpr Event<NewSkills> updatePetLevelUpSkill{"Pet.updatePetLevelUpSkill"};
inline constexpr Event<> updatePetSkin{"Pet.updatePetSkin"};
inline constexpr Event<> petUpdateExp{"Pet.petUpdateExp"};
inline constexpr Event<> petUpdateSkillReset{"Pet.petUpdateSkillReset"};
inline constexpr Event<> petUpdateSkillResetProp{"Pet.petUpdateSkillResetProp"};
inline constexpr Event<> updateAloneSkill{"Pet.updateAloneSkill"};
inline constexpr Event<> updateNote{"Pet.updateNote"};
inline constexpr Event<> FreeLotteryChange{"Pet.FreeLotteryChange"};
inline constexpr Event<> ServantChoose{"Pet.ServantChoose"};

// Items
inline constexpr Event<> updateWareHouse{"Prop.updateWareHouse"};
inline constexpr Event<wire::SUseProp> usePropGetRewardData{
    "Prop.usePropGetRewardData"};  // without a listener, the one who dispatches it shows the rewards
inline constexpr Event<int> updatePropExchangeCurrency{"Prop.updatePropExchangeCurrency"};  // item
inline constexpr Event<> saleItem{"Prop.saleItem"};
inline constexpr Event<> useItem{"Prop.useItem"};

// Shops, gifts and payment
inline constexpr Event<> shopBuySuccess{"Shop.shopBuySuccess"};
inline constexpr Event<> petShopBuySuccessUpdate{"Shop.petShopBuySuccessUpdate"};
inline constexpr Event<> petSkinBuySuccess{"Shop.petSkinBuySuccess"};
inline constexpr Event<> marketBuySuccess{"Shop.marketBuySuccess"};
inline constexpr Event<> updateGouMaiScrollView{"Shop.updateGouMaiScrollView"};
inline constexpr Event<> updateTipContent{"Shop.updateTipContent"};
inline constexpr Event<int> updatePaySuccess{"Shop.updatePaySuccess"};  // product, 0 when none is new
inline constexpr Event<> updatePayTimes{"Shop.updatePayTimes"};
inline constexpr Event<bool> updatePersentFirstPay{"Shop.updatePersentFirstPay"};  // true = the bonus was claimed

// Missions
inline constexpr Event<MissionUpdate> missionUpdate{"Mission.missionUpdate"};
inline constexpr Event<MissionUpdate> UpdateLimitMission{"Mission.UpdateLimitMission"};
inline constexpr Event<wire::SGetMission> UpdateLimitMissionData{"Mission.UpdateLimitMissionData"};
inline constexpr Event<wire::MissionStateData> UpdateSeasonMission{"Mission.UpdateSeasonMission"};

// Mail
inline constexpr Event<> getMailReward{"Mail.getMailReward"};

// Chat
inline constexpr Event<> addTalk{"Chat.addTalk"};
inline constexpr Event<> addTalkGuild{"Chat.addTalkGuild"};
inline constexpr Event<> addFriendTalk{"Chat.addFriendTalk"};
inline constexpr Event<> removeContent{"Chat.removeContent"};
inline constexpr Event<bool> addChatRedPoint{"Chat.addChatRedPoint"};  // true = hide it
inline constexpr Event<> CheckRedPointChat{"Chat.CheckRedPointChat"};
inline constexpr Event<> UpdataSystemCell{"Chat.UpdataSystemCell"};

// Friends
inline constexpr Event<> updateFriendLayer{"Friend.updateFriendLayer"};
inline constexpr Event<> removeFriendLayer{"Friend.removeFriendLayer"};
inline constexpr Event<bool> updateFriendCellLayer{"Friend.updateFriendCellLayer"};  // true = close instead of refresh
inline constexpr Event<> removeFriendCellLayer{"Friend.removeFriendCellLayer"};
inline constexpr Event<> updateFriendSaleLayer{"Friend.updateFriendSaleLayer"};
inline constexpr Event<> checkFriendPoint{"Friend.checkFriendPoint"};
inline constexpr Event<> UpdataSongUI{"Friend.UpdataSongUI"};

// League and boards
inline constexpr Event<> updateThemeLeagueSubmit{"League.updateThemeLeagueSubmit"};
inline constexpr Event<wire::SGetRankList> GetRankList{"League.GetRankList"};
inline constexpr Event<wire::SGetSelfRank> GetSelfRank{"League.GetSelfRank"};
inline constexpr Event<int> GetSelfDan{"League.GetSelfDan"};        // own grade
inline constexpr Event<int> UpdateSelfDan{"League.UpdateSelfDan"};  // own grade
inline constexpr Event<> GuildBattleGetResults{"League.GuildBattleGetResults"};
inline constexpr Event<> GuildBattleWeatchReplay{"League.GuildBattleWeatchReplay"};

// Activities
inline constexpr Event<> ActivityListChange{"Activity.ActivityListChange"};
inline constexpr Event<int> updateActivityRedPoint{"Activity.updateActivityRedPoint"};  // activity type
inline constexpr Event<int> checkOtherActivity{"Activity.checkOtherActivity"};          // activity type
inline constexpr Event<> updateSpecialOffer{"Activity.updateSpecialOffer"};
inline constexpr Event<> updatePayActivity{"Activity.updatePayActivity"};
inline constexpr Event<> updatePublicBeta{"Activity.updatePublicBeta"};
inline constexpr Event<wire::SGetConsume> GetConsume{"Activity.GetConsume"};
inline constexpr Event<> GiveConsumeReward{"Activity.GiveConsumeReward"};
inline constexpr Event<wire::SUpdateConsume> UpdateConsume{"Activity.UpdateConsume"};
inline constexpr Event<wire::SGetAddPay> GetAddPay{"Activity.GetAddPay"};
inline constexpr Event<wire::SGiveAddPayReward> GiveAddPayReward{"Activity.GiveAddPayReward"};
inline constexpr Event<wire::SUpdateAddPay> UpdateAddPay{"Activity.UpdateAddPay"};
inline constexpr Event<> GetOnePay{"Activity.GetOnePay"};
inline constexpr Event<wire::SUpdateOnePay> UpdateOnePay{"Activity.UpdateOnePay"};

// Adverts
inline constexpr Event<> updateAdUI{"Advert.updateAdUI"};
inline constexpr Event<wire::SGetSelfRank> updateSelfRankAdUI{"Advert.updateSelfRankAdUI"};

}  // namespace QvEvent
