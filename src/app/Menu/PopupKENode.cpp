#include "app/Menu/PopupKENode.h"

#include "app/public/text/UTF8String.h"
#include "engine/Platform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

using namespace engine;

PopupKENode::PopupKENode(Callback callback, int limit, const std::string& picture) {
    loadCentered("KearaUI/Node_popup_KE");
    closesOn("Button_NO", atOnce);
    uimap.image("Image_dish").load(picture);
    auto& field = uimap.get<TextField>("TextField_name");
    field.setLimit(limit);
    field.setLimited(true);
    const auto showLength = [this, &field, limit] {
        uimap.text("Text_length")
            .setText(std::to_string(UTF8String::len(field.text())) + " / " + std::to_string(limit));
    };
    field.onEdit([showLength](TextField::Event) { showLength(); });
    showLength();

    const auto confirm = [this, &field, callback = std::move(callback)] {
        if (callback) callback(field.text(), UTF8String::len(field.text()));
        removeFromParent();
    };
    onTap(uimap["Button_YES"], confirm);
    if (platform.isPhone()) return;
    field.whenEntered([&field] { field.openKeyboard(); });
    field.onEnterKey(confirm);
}
