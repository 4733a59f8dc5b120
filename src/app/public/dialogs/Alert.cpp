#include "app/public/dialogs/Alert.h"

#include <algorithm>

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/net/Bounds.h"
#include "app/public/WayOut.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/RichText.h"

using namespace engine;

namespace {

constexpr std::int64_t z = 200, forcedZ = 100000;
constexpr Size richArea{373, 93};
constexpr Vec2 richPlace{0, -11};
constexpr double longSize = 25, longWidth = 700, tallestText = 210;
constexpr std::size_t fewLines = 2;

}  // namespace

class AlertUI : public ScreenLayer {
public:
    explicit AlertUI(AlertModule::Dialog asked) : dialog(std::move(asked)) {
        uimap = QVutil->createNoneOutLineNode("GonggongUI/Node_popup");
        showMessage();
        addCentered();

        const bool asks = dialog.type == AlertModule::TYPE_YES_NO;
        const std::string mood = dialog.glad ? "dog" : asks ? "asking" : "worried";
        uimap.image("Image_dog").load("UI/gonggong/peek_" + mood + ".png");
        uimap["Node_yesno"].setVisible(asks);
        uimap["Button_OK"].setVisible(!asks);
        uimap["Text_OK"].setVisible(!asks);
        onWayOut(uimap["Button_OK"], [this] { answer(true); });
        onTapOnce(uimap["Button_YES"], [this] { answer(true); });
        onTap(uimap["Button_NO"], [this] { answer(false); });
        dialog.noWord.empty() ? markWayOut(uimap["Button_NO"]) : letLeaveUnanswered();

        whenLeft([this] { Alert->left(dialog, answered); });
        if (!dialog.force) QVutil->windowShowEff(*uimap.root);
    }

private:
    // A short message is large and centred. A longer one is smaller and left-aligned, and the window grows to fit it.
    void showMessage() {
        Label& message = uimap.text("Text_msg");
        TextStyle style = message.style();
        const Size designed = style.area;
        message.setText(dialog.msg);
        style.area.height = 0;
        if (TextLayout(dialog.msg, style).lines() <= fewLines) return;

        style.size = longSize;
        style.horizontal = TextStyle::Horizontal::Left;
        style.area.width = longWidth;
        style.area.height = std::clamp(TextLayout(dialog.msg, style).size().height, designed.height, tallestText);
        message.setStyle(style);
        fitText(message);
        message.setPosition(-longWidth / 2, message.position().y);
        grow({longWidth - designed.width, style.area.height - designed.height});
    }

    void grow(Size more) {
        for (const char* name : {"Image_baseMap_01", "Image_sheet"}) {
            const Size was = uimap[name].size();
            uimap[name].setSize({was.width + more.width, was.height + more.height});
        }
        const Vec2 up{0, more.height / 2};
        uimap["Image_dog"].setPosition(uimap["Image_dog"].position() + up);
        for (const char* name : {"Button_OK", "Text_OK", "Node_yesno"})
            uimap[name].setPosition(uimap[name].position() - up);
    }

    void letLeaveUnanswered() {
        uimap.image("Text_NO").load(dialog.noWord);
        closesOn(tapOutside, atOnce);
    }

    void answer(bool yes) {
        answered = true;
        const auto tell = [callback = dialog.callback, yes] {
            if (callback) callback(yes);
        };
        if (!dialog.force) return QVutil->windowEffCloseToRemove(*uimap.root, this, tell);
        tell();
        removeFromParent();
    }

    AlertModule::Dialog dialog;
    bool answered = false;
};

void AlertModule::open(Dialog dialog) {
    dialog.msg = cutToBounds(std::move(dialog.msg));  // it may quote a text from the web or from an update
    Node* scene = Loop::current()->scene();
    if (standing || !scene) {
        if (dialog.inTurn) waiting.push_back(std::move(dialog));
        return;
    }
    const std::int64_t depth = dialog.force ? forcedZ : z;
    scene->addChild(create(std::move(dialog)), depth);
}

Ref<Node> AlertModule::create(Dialog dialog) {
    const auto layer = make<AlertUI>(std::move(dialog));
    standing = layer.get();
    holdBackKey(*layer);
    return layer;
}

Ref<Node> AlertModule::showTypeTwo(std::string_view msg, Type type, std::function<void(bool yes)> callback) {
    return standing ? Ref<Node>() : create({std::string(msg), type, std::move(callback)});
}

void AlertModule::showRich(const std::vector<RichPiece>& msgs, Type type, std::function<void(bool yes)> callback) {
    const Ref<Node> layer = showTypeTwo("", type, std::move(callback));
    if (!layer) return;
    Label& plain = QVutil->createMap(*layer).text("Text_msg");
    const auto lines = make<RichText>();
    lines->setArea(richArea);
    lines->setPosition(richPlace);
    const TextStyle style{.font = std::string(DEFAULT_FONT), .size = 22, .color = plain.style().color};
    for (int tag = 1; const RichPiece& piece : msgs) {
        if (const auto* text = std::get_if<std::string>(&piece))
            lines->add(tag++, {*text, style});
        else
            lines->add(tag++, std::get<Ref<Node>>(piece));
    }
    lines->lay();
    plain.setVisible(false);
    plain.parent()->addChild(lines);
    Loop::current()->scene()->addChild(layer);
}

bool AlertModule::isNotice() const {
    return standing && Loop::current()->dispatcher.reaches(*standing->descendant("Button_OK"));
}

void AlertModule::left(const Dialog& dialog, bool answered) {
    standing = {};
    if (dialog.inTurn && !answered) waiting.push_front(dialog);
    if (waiting.empty()) return;
    // Waits until the answer has been handled, since its handler may ask the next question itself.
    Loop::current()->atFrameEnd([] {
        if (!Alert || Alert->standing || Alert->waiting.empty()) return;
        Dialog next = std::move(Alert->waiting.front());
        Alert->waiting.pop_front();
        Alert->open(std::move(next));
    });
}

void AlertModule::clean() {
    if (standing) standing->removeFromParent();
    waiting.clear();
}
