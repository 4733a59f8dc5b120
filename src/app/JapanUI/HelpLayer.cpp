#include "app/JapanUI/HelpLayer.h"

#include "app/IconPath.h"
#include "app/public/boards/PageDots.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {
constexpr Vec2 closePlace{484, 250},  // the close button, on a page's corner
    dotsPlace{0, -326};               // the dots below the page
constexpr std::int64_t arrowsZ = 99;
}  // namespace

HelpLayer::HelpLayer(int helpType) {
    loadCentered("HelpUI/Node_popularity");
    uimap["Image_tittle"].setVisible(false);
    uimap["Button_guanbi"].setPosition(closePlace);
    uimap["Button_guanbi"].setZ(arrowsZ);
    closesOn("Button_guanbi");
    addPages(helpType);
    addPageDots(*uimap.root, dotsPlace, *pages);
    for (const auto& [arrow, way] : {std::pair("Button_left", -1), std::pair("Button_right", 1)}) {
        uimap[arrow].setZ(arrowsZ);
        onEachTap(uimap[arrow], [this, way = way] { turnTo(pages->currentPage() + way); });
    }
    showArrows();
    showEffect();
}

void HelpLayer::addPages(int helpType) {
    pages = &uimap.get<PageView>("PageView_1");
    pages->removeAllPages();
    pages->setBackgroundPicture("");
    pages->setAnchor({0, 0});
    pages->setPosition(-size().width / 2, -size().height / 2);
    pages->setSize(size());
    for (int number = 1;; ++number) {
        const std::string path = IconPath->getHelpPageImg(helpType, number);
        if (path.empty()) break;
        auto page = make<Panel>();
        page->setTouchEnabled(true);
        auto picture = make<Image>(path);
        picture->setPosition(size().width / 2, size().height / 2);
        page->addChild(picture);
        pages->addPage(page);
    }
    pages->onTurned([this] { showArrows(); });
}

void HelpLayer::turnTo(int page) {
    pages->turnTo(page);
    showArrows();
}

void HelpLayer::showArrows() {
    const int page = pages->currentPage(), last = static_cast<int>(pages->pageCount()) - 1;
    uimap["Button_left"].setVisible(page > 0);
    uimap["Button_right"].setVisible(page < last);
}
