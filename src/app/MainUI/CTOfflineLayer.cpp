#include "app/MainUI/CTOfflineLayer.h"

#include "app/DataCenter/CTRankData.h"
#include "app/DataCenter/ConfigData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/DataCenter/RoleData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/Ways.h"
#include "app/public/Announcements.h"
#include "app/public/QvSound.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

const Offer offer(Ways::offlineEarnings, [](std::int64_t gold, std::int64_t scene_exp, std::int64_t player_exp) {
    Announcements->add(Announcements->offlineEarnings,
                       [=] { ScreenLayer::open<CTOfflineLayer>(gold, scene_exp, player_exp); });
});

constexpr int offlinePage = 10;
constexpr double gradeWidth = 320, mailedWidth = 330;

}  // namespace

CTOfflineLayer::CTOfflineLayer(std::int64_t gold, std::int64_t scene_exp, std::int64_t player_exp) {
    loadCentered("MainUI/Node_offline_settlement");
    closesOn("Button_YES", atOnce);
    // The digit pictures of these labels show "/" as a plus sign.
    for (const auto& [label, amount] :
         {std::pair{"AtlasLabel_gold", gold}, {"AtlasLabel_res_exp", scene_exp}, {"AtlasLabel_player_exp", player_exp}})
        uimap.get<DigitLabel>(label).setText("/" + std::to_string(amount));
    const auto& player = RoleData->player_info;
    const PlayerLevelRow* purse = ConfigData->st_player_lv.find(player.level);
    uimap["Text_mailed"].setVisible(gold > 0 && purse && player.gold >= purse->gold_limit);
    fitWidth(uimap.text("Text_mailed"), mailedWidth);
    initModel();
    initRank();
    showEffect();
    QvSound->PlayJapanPetSound(PetManagerData->getCashID(), PetVoice::leave);
    whenEntered([] { SDKCenter->reportPage(offlinePage); });
}

void CTOfflineLayer::initModel() {
    uimap["FileNode_stand"].setVisible(PetManagerData->getCashID());
    if (!PetManagerData->getCashID()) return;
    const auto manager = IconPath->loadPetBigModle(PetManagerData->getCashID());
    uimap["Node_portrait"].addChild(manager);
    IconPath->changeAction(*manager);
}

void CTOfflineLayer::initRank() {
    const auto* grade = ConfigData->st_league_rank.find(CTRankData->selfDan);
    if (!grade) return;
    uimap.image("Image_rank_icon").load(IconPath->RankIcon(CTRankData->selfDan));
    uimap.text("Text_rank_name").setText(grade->grade_name);
    fitWidth(uimap.text("Text_rank_name"), gradeWidth);
}
