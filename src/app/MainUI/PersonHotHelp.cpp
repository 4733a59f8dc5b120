#include "app/MainUI/PersonHotHelp.h"

#include "app/DataCenter/PetManagerData.h"
#include "app/QVutil.h"
#include "app/public/HostScene.h"
#include "app/public/boards/PageDots.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {
constexpr Vec2 dotsPlace{0, -290};
}

PersonHotHelp::PersonHotHelp(HostScene& host) : host(host) {
    loadCentered("HelpUI/Node_popularity");
    auto& pages = uimap.get<PageView>("PageView_1");
    onTap(uimap["Button_left"], [&pages] { pages.turnTo(pages.currentPage() - 1); });
    onTap(uimap["Button_right"], [&pages] { pages.turnTo(pages.currentPage() + 1); });
    addPageDots(*uimap.root, dotsPlace, pages);
    closesOn("Button_guanbi");
    leadsTo("Node_1", "Button_goto1", [](HostScene& host) { host.OpenPetManage(ManageTab::customers); });
    leadsTo("Node_1", "Button_goto2", [](HostScene& host) { host.TouchOpenDecorate(); });
    leadsTo("Node_2", "Button_goto1", [](HostScene& host) { host.TouchOpenMenu(); });
    leadsTo("Node_2", "Button_goto2", [](HostScene& host) { host.TouchOpenPetScene(); });
    leadsTo("Node_3", "Button_goto1", [](HostScene& host) { host.TouchOpenChapter(); });
    leadsTo("Node_3", "Button_goto2", [](HostScene&) {});
    showEffect();
}

void PersonHotHelp::leadsTo(std::string_view page, std::string_view button, std::function<void(HostScene&)> jump) {
    onTap(QVutil->createMap(uimap[page])[button], [this, jump = std::move(jump)] {
        HostScene& scene = host;
        removeFromParent();
        jump(scene);
    });
}
