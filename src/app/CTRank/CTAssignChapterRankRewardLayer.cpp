#include "app/CTRank/CTAssignChapterRankRewardLayer.h"

#include "app/Activity/RewardLayer.h"
#include "app/DataCenter/DyActivity.h"
#include "app/IconPath.h"
#include "app/QVutil.h"
#include "app/models/ActivityFiles.h"
#include "app/public/ScreenShape.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr int host = 6014;
constexpr Size bubbleRim{34, 62};
constexpr double tailHeight = 20;
constexpr double hostScale = 0.57, tallScale = 0.7, hostFeet = 44, hostHeight = 470;

double scaleOfHost() { return isTablet(Loop::current()->screenSize()) ? tallScale : hostScale; }

// Replaces the layout's still picture with the host's animated portrait.
void showHost(Node& picture) {
    const auto portrait = IconPath->loadPetBigModle(host);
    portrait->setPosition(picture.position().x, hostFeet);
    portrait->setScale(scaleOfHost());
    picture.parent()->addChild(portrait);
    picture.removeFromParent();
    IconPath->changeAction(*portrait);
}

// Makes the bubble as high as its words, and puts it above the host's head.
void showSpeech(Node& bubble, Label& speech, const std::string& words) {
    const double top = bubble.boundingBox().top(), head = hostFeet + hostHeight * scaleOfHost();
    const double width = bubble.size().width - bubbleRim.width;
    speech.setText(words);
    speech.setArea({width, top - head - bubbleRim.height});
    fitText(speech);
    speech.setArea({width, 0});
    const double height = speech.size().height + bubbleRim.height;
    bubble.setSize({bubble.size().width, height});
    bubble.setPosition(bubble.position().x, head + height / 2);
    speech.setPosition(speech.position().x, head + height / 2 + tailHeight / 2);
}

}  // namespace

bool CTAssignChapterRankRewardLayer::initRankUI(Node& EPTrewardUI) {
    const int active_id = DyActivity->isActivityOpen(ASSIGN_CHAPTER);
    if (!active_id) return false;
    showHost(QVutil->createMap(EPTrewardUI)["Image_lihui_ept"]);
    ActivityFiles->checkAndLoadJson(active_id, [active_id, page = Weak<Node>(&EPTrewardUI)](const ActivityFile& file) {
        if (!page) return;
        const LayoutMap map = QVutil->createMap(*page);
        showSpeech(map["Image_desc_ept"], map.text("Text_descept_M"), DyActivity->hostsWord(active_id));
        RewardLayer(map["ScrollView_eptreward"], file.bands).updateUI();
    });
    return true;
}
