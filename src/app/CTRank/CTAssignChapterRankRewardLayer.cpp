#include "app/CTRank/CTAssignChapterRankRewardLayer.h"

#include "app/Activity/RewardLayer.h"
#include "app/DataCenter/DyActivity.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/public/text/TextFit.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int host = 6014;
constexpr Size bubbleRim{34, 44};
constexpr double hostScale = 0.57, hostFeet = 44;

// The living portrait takes the place of the layout's still picture.
void showHost(Node& picture) {
    const auto portrait = IconPath->loadPetBigModle(host);
    portrait->setPosition(picture.position().x, hostFeet);
    portrait->setScale(hostScale);
    picture.parent()->addChild(portrait);
    picture.removeFromParent();
    IconPath->changeAction(*portrait);
}

}  // namespace

bool CTAssignChapterRankRewardLayer::initRankUI(Node& EPTrewardUI) {
    const int active_id = DyActivity->isActivityOpen(ASSIGN_CHAPTER);
    if (!active_id) return false;
    showHost(QVutil->createMap(EPTrewardUI)["Image_lihui_ept"]);
    DyActivity->checkAndLoadJson(active_id, [page = Weak<Node>(&EPTrewardUI)](const ActivityFile& file) {
        if (!page) return;
        const LayoutMap map = QVutil->createMap(*page);
        Label& speech = map.text("Text_descept_M");
        const Size bubble = map["Image_desc_ept"].size();  // as high as the board lets it be
        speech.setText(file.desc);
        speech.setArea({bubble.width - bubbleRim.width, bubble.height - bubbleRim.height});
        fitText(speech);
        RewardLayer(map["ScrollView_eptreward"], file.bands).updateUI();
    });
    return true;
}
