#include "app/Ad/AdRankLayer.h"

#include "app/Ad/AdSubRankLayer.h"
#include "app/QVutil.h"
#include "app/QvWidget/TabGroup.h"
#include "engine/Strings.h"
#include "engine/ui/Bars.h"
#include "rules/formulas/Adverts.h"

using namespace engine;

namespace {

// The table of what each band of ranks earns.
class AdSubAdLayer : public Widget {
public:
    explicit AdSubAdLayer(const AdRow& advert) {
        const LayoutMap table = QVutil->createCellNode("AdvertisementUI/Node_adrank1");
        addChild(table.root);
        for (int band = 0; const int bonus : adverts::bandBonuses(advert)) {
            const LayoutMap row = QVutil->createMap(table[formatText("Image_di%d", ++band)]);
            row.text("Text_effect_M").setText(formatText("%d%%", bonus));
            row.get<LoadingBar>("LoadingBar_effect").setPercent(bonus);
        }
    }
};

}  // namespace

AdRankLayer::AdRankLayer(const AdRow& advert, Tab first) {
    loadCentered("AdvertisementUI/Node_adrank");
    closesOn("Button_guanbi", backKey, atOnce);
    const Ref<Node> ranking = make<AdSubRankLayer>(), bonuses = make<AdSubAdLayer>(advert);
    uimap["Node_page"].addChild(ranking);
    uimap["Node_page"].addChild(bonuses);

    const auto tabs = makeTabGroup(uimap, {"rank", "ad"});
    tabs->addSubChangeCallback([ranking, bonuses](int tab) {
        ranking->setVisible(tab == RANK_TYPE);
        bonuses->setVisible(tab == AD_TYPE);
    });
    tabs->setSelect(first);
}
