#include "app/Rank/CTAssignChapterRankRewardLayer.h"

#include "app/Activity/RankRewardList.h"
#include "app/DataCenter/DyActivity.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/TextFit.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int host = 6014;
constexpr double hostScale = 0.54, floorHeight = 30;

void standHost(Node& placeholder) {
    const auto portrait = IconPath->loadPetBigModle(host);
    portrait->setPosition(placeholder.position().x, floorHeight);
    portrait->setScale(hostScale);
    placeholder.parent()->addChild(portrait);
    placeholder.removeFromParent();
    IconPath->changeAction(*portrait);
}

}  // namespace

bool CTAssignChapterRankRewardLayer::initRankUI(Node& EPTrewardUI) {
    const int active_id = DyActivity->isActivityOpen(ASSIGN_CHAPTER);
    if (!active_id) return false;
    standHost(QVutil->createMap(EPTrewardUI)["Image_lihui_ept"]);
    DyActivity->checkAndLoadJson(active_id, [page = Weak<Node>(&EPTrewardUI)](const ActivityFile& file) {
        if (!page) return;
        const LayoutMap map = QVutil->createMap(*page);
        map.text("Text_descept_M").setText(file.desc);
        fitText(map.text("Text_descept_M"));
        showRankRewards(map["ScrollView_eptreward"], file.bands);
    });
    return true;
}
