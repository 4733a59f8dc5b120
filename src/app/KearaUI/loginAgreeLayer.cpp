#include "app/KearaUI/loginAgreeLayer.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/public/ServerTime.h"
#include "app/public/dialogs/MoveMessage.h"
#include "app/public/text/EditionText.h"
#include "app/texts/LoginTexts.h"
#include "engine/files/Settings.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

namespace {
constexpr const char *termsKey = "AgreeKey1", *privacyKey = "AgreeKey2";
constexpr double widthWithHosts = 1520;
}  // namespace

bool loginAgreeLayer::isAgreed() { return settings.getTruth(termsKey) && settings.getTruth(privacyKey); }

loginAgreeLayer::loginAgreeLayer(std::function<void()> callback) {
    loadCentered("KearaUI/LoginUIView_userAgreement_0");
    uimap["Node_hosts"].setVisible(size().width >= widthWithHosts);
    const auto today = ServerTime->getDate();
    const auto& texts = Language->loginui;
    const std::string stamp = texts.consent_stamp(today.year, today.month, today.day) + "\n";
    consents = {{{termsKey, "Node_1", "terms", stamp + texts.push_consent_given, stamp + texts.push_consent_withdrawn},
                 {privacyKey, "Node_2", "privacy", stamp + texts.privacy_consent_given,
                  stamp + texts.privacy_consent_withdrawn}}};
    for (Consent& consent : consents) build(consent);

    onTap(uimap["Button_YES2"], [this, callback] {
        if (callback) callback();
        MoveMessage->clean();
        removeFromParent();
    });
    refresh();
    showEffect();
}

void loginAgreeLayer::build(Consent& consent) {
    const LayoutMap panel = QVutil->createMap(uimap[consent.panel]);
    showDocument(panel.scroll("ScrollView_1"), panel.text("Text_content"), editionText(consent.document));
    consent.value = settings.getTruth(consent.key);
    auto& box = panel.get<CheckBox>("CheckBox_yes");
    box.setSelected(consent.value);
    consent.box = QVutil->createMap(box);
    box.onSelect([this, &consent](bool agreed) { change(consent, agreed); });
}

void loginAgreeLayer::change(Consent& consent, bool agreed) {
    settings.set(consent.key, agreed);
    consent.value = agreed;
    refresh();
    MoveMessage->show(agreed ? consent.given : consent.withdrawn);
}

void loginAgreeLayer::refresh() {
    for (const Consent& consent : consents) {
        consent.box["Image_gou"].setVisible(consent.value);
        consent.box["Image_word1"].setVisible(!consent.value);
        consent.box["Image_word2"].setVisible(consent.value);
    }
    uimap.button("Button_YES2").setEnabled(std::ranges::all_of(consents, &Consent::value));
}
