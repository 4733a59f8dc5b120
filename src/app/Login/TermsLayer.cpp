#include "app/Login/TermsLayer.h"

#include "app/QVutil.h"
#include "app/public/text/EditionText.h"
#include "app/texts/LoginTexts.h"
#include "engine/files/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {
constexpr auto agreedKey = "AgreeTerms";
}  // namespace

bool TermsLayer::isAgreed() { return settings.getTruth(agreedKey); }

TermsLayer::TermsLayer(std::function<void()> agreed) {
    loadCentered("LoginUIall/LoginUIView_userAgreement");
    uimap.text("Text_tittle1").setText(Language->loginui.terms_title);
    uimap.text("Text_tittle2").setText(Language->loginui.terms_agree);
    showDocument(uimap.scroll("ScrollView_1"), uimap.text("Text_content"),
                 editionText("terms") + "\n\n" + editionText("privacy"));

    for (const char* part : {"Image_chosen", "Text_tittle2"}) {
        uimap.widget(part).setTouchEnabled(true);
        onTap(uimap[part], [this] { tick(!ticked); });
    }
    onTap(uimap["Button_YES"], [this, agreed] {
        settings.set(agreedKey, true);
        removeFromParent();
        agreed();
    });
    tick(false);
    showEffect();
}

void TermsLayer::tick(bool on) {
    ticked = on;
    uimap["Image_gou"].setVisible(on);
    uimap.button("Button_YES").setEnabled(on);
}
