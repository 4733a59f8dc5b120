#include "app/CTRank/CTAssignChapterRankRewardLayer.h"

#include "app/Activity/RewardLayer.h"
#include "app/DataCenter/DyActivity.h"
#include "app/QVutil.h"
#include "app/public/Mascot.h"
#include "app/public/TextFit.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int host = 6014;
constexpr double hostScale = 0.57, floorHeight = 30;

}  // namespace

bool CTAssignChapterRankRewardLayer::initRankUI(Node& EPTrewardUI) {
    const int active_id = DyActivity->isActivityOpen(ASSIGN_CHAPTER);
    if (!active_id) return false;
    Node& placeholder = QVutil->createMap(EPTrewardUI)["Image_lihui_ept"];
    placeholder.setScale(hostScale);
    showMascot(placeholder, host, floorHeight);
    DyActivity->checkAndLoadJson(active_id, [page = Weak<Node>(&EPTrewardUI)](const ActivityFile& file) {
        if (!page) return;
        const LayoutMap map = QVutil->createMap(*page);
        map.text("Text_descept_M").setText(file.desc);
        fitText(map.text("Text_descept_M"));
        RewardLayer(map["ScrollView_eptreward"], file.bands).updateUI();
    });
    return true;
}
