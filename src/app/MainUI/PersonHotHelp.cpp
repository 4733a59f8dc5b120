#include "app/MainUI/PersonHotHelp.h"

#include "app/DataCenter/PetManagerData.h"
#include "app/QVutil.h"
#include "app/Ways.h"
#include "app/public/boards/PageDots.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {
constexpr Vec2 dotsPlace{0, -290};
}

PersonHotHelp::PersonHotHelp() {
    loadCentered("HelpUI/Node_popularity");
    auto& pages = uimap.get<PageView>("PageView_1");
    onEachTap(uimap["Button_left"], [&pages] { pages.turnTo(pages.currentPage() - 1); });
    onEachTap(uimap["Button_right"], [&pages] { pages.turnTo(pages.currentPage() + 1); });
    addPageDots(*uimap.root, dotsPlace, pages);
    closesOn("Button_guanbi");
    leadsTo("Node_1", "Button_goto1", [] { Ways::management(ManageTab::customers); });
    leadsTo("Node_1", "Button_goto2", Ways::furnitureShop);
    leadsTo("Node_2", "Button_goto1", Ways::recipeBook);
    leadsTo("Node_2", "Button_goto2", Ways::petCollection);
    leadsTo("Node_3", "Button_goto1", Ways::chapters);
    leadsTo("Node_3", "Button_goto2", [] {});
    showEffect();
}

void PersonHotHelp::leadsTo(std::string_view page, std::string_view button, const std::function<void()>& way) {
    onTap(QVutil->createMap(uimap[page])[button], [this, way] {
        removeFromParent();
        way();
    });
}
