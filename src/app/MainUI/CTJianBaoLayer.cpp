#include "app/MainUI/CTJianBaoLayer.h"

#include <cmath>
#include <numeric>

#include "app/DataCenter/CTJianBaoData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/MainUI/Criteria.h"
#include "app/public/Announcements.h"
#include "app/public/FastSkipHelper.h"
#include "app/public/PlayAway.h"
#include "app/public/dialogs/WaitingLayer.h"
#include "app/public/items/HoldTip.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

constexpr auto layerName = "CTJianBaoLayer";
constexpr int period = 310;                                  // seconds until the next report
constexpr double threeStars = 80, twoStars = 48;             // for the sum of all scores
constexpr int perfect = 100, fairRemark = 75, fairBar = 60;  // in tenths of a point
constexpr double starTime = 0.2, tipAside = 70, shortcutPitch = 232;
constexpr const char* reactions[] = {"angry", "normal", "happy"};

constexpr std::pair<const char*, int> shortcuts[] = {{"Button_decorate", FastSkipHelperModule::UI_ID_Decorate},
                                                     {"Button_menu", FastSkipHelperModule::UI_ID_Menu},
                                                     {"Button_guanggao", FastSkipHelperModule::UI_ID_AD}};

}  // namespace

void CTJianBaoLayer::announce() {
    if (Node* former = Loop::current()->scene()->child(layerName)) former->removeFromParent();
    if (!WaitingLayer->getVisible()) return;
    const auto show = [report = make<CTJianBaoLayer>()] { Loop::current()->scene()->addChild(report); };
    Announcements->add(Announcements->businessReport, show, period);
}

CTJianBaoLayer::CTJianBaoLayer() {
    setName(layerName);
    loadCentered("MainUI/Node_briefing");
    closesOn("Button_sure", backKey, atOnce);
    for (const auto& [button, view] : shortcuts) {
        onTap(uimap[button], [this, view = view] {
            removeFromParent();
            FastSkipHelper->skipView(view);
        });
    }
    if (!edition().reportLeadsToAdverts) {  // the other two shortcuts move to the middle
        for (const char* advert : {"Button_guanggao", "Image_guanggao2"}) uimap[advert].setVisible(false);
        for (const char* part : {"Button_decorate", "Image_decorate2", "Button_menu", "Image_menu2"})
            uimap[part].setPosition(uimap[part].position() + Vec2{shortcutPitch / 2, 0});
    }

    const auto scores = CTJianBaoData->getValueForNum();
    for (int criterion = 0; criterion < std::ssize(scores); ++criterion) showScore(criterion, scores[criterion]);
    const double total = std::reduce(scores.begin(), scores.end());
    const int stars = total >= threeStars ? 3 : total >= twoStars ? 2 : 1;
    loadStarUI(stars);
    initManageSmall(stars);
}

void CTJianBaoLayer::showScore(int criterion, double score) {
    const std::string& name = criteria::names[criterion];
    const int tenths = static_cast<int>(std::lround(score * 10));
    uimap.text("Text_" + name + "_M")
        .setText(std::to_string(tenths / 10) + (tenths % 10 ? "." + std::to_string(tenths % 10) : ""));
    auto& bar = uimap.get<LoadingBar>("LoadingBar_" + name);
    const int band = tenths >= perfect ? 1 : tenths >= fairBar ? 2 : 3;
    bar.load("UI/MainUI/jianbao/CTJB_jindutiao0" + std::to_string(band) + ".png");
    bar.setPercent(tenths);
    const auto judgement = tenths >= perfect ? criteria::good : tenths >= fairRemark ? criteria::fair : criteria::poor;
    explainOnHold(*this, uimap.widget("Image_" + name), criteria::remarkOn(criterion, judgement), tipAside);
}

void CTJianBaoLayer::loadStarUI(int stars) {
    for (int star = 1; star <= stars; ++star) {
        Image& image = uimap.image("Image_star" + std::to_string(star));
        run(sequence(delay(star * starTime), call([&image] { image.load("UI/MainUI/jianbao/CTJB_xingxing.png"); })));
    }
    auto& seal = uimap.get<Armature>("ArmatureNode_1");
    const Vec2 first = uimap["Image_star1"].position(), last = uimap["Image_star" + std::to_string(stars)].position();
    seal.setPosition((first.x + last.x) / 2, first.y);  // centred on the stars that light up
    playAndHide(seal, numbered("TX_sealstar", stars));
}

void CTJianBaoLayer::initManageSmall(int stars) {
    uimap["FileNode_stand"].setVisible(PetManagerData->getCashID());
    if (!PetManagerData->getCashID()) return;
    const auto manager = IconPath->loadPetBigModle(PetManagerData->getCashID());
    uimap["Node_portrait"].addChild(manager);
    IconPath->changeAction(*manager, reactions[stars - 1], true);
}
