#include "app/KearaUI/ContentShowLayer.h"

#include "app/public/text/EditionText.h"
#include "app/texts/KoreaTexts.h"

ContentShowLayer::ContentShowLayer(const std::string& content_desc) {
    loadCentered("LoginUIall/LoginUIView_announcement");
    closesOn("Button_YES", atOnce);
    uimap["Image_tittle"].setVisible(false);
    uimap["Button_close"].setVisible(false);
    showDocument(uimap.scroll("ScrollView_1"), uimap.text("Text_content"),
                 content_desc.empty() ? Language->KOREAUI.payui.pay_content_desc : content_desc);
}
