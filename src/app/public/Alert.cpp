#include "app/public/Alert.h"

#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/BackKeyHold.h"
#include "app/public/TextFit.h"
#include "app/public/WayOut.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"
#include "engine/ui/RichText.h"

using namespace engine;

namespace {

constexpr std::int64_t z = 200, forcedZ = 100000;
constexpr Size richArea{373, 93};
constexpr Vec2 richPlace{0, 25};

}  // namespace

class AlertUI : public ScreenLayer {
public:
    explicit AlertUI(AlertModule::Dialog asked) : dialog(std::move(asked)) {
        uimap = QVutil->createNoneOutLineNode("GonggongUI/Node_popup");
        uimap.root->setPosition(size().width / 2, size().height / 2);
        addChild(uimap.root);
        uimap.text("Text_msg").setText(dialog.msg);
        fitText(uimap.text("Text_msg"));

        const bool asks = dialog.type == AlertModule::TYPE_YES_NO;
        uimap["Node_yesno"].setVisible(asks);
        uimap["Button_OK"].setVisible(!asks);
        uimap["Text_OK"].setVisible(!asks);
        onWayOut(uimap["Button_OK"], [this] { answer(true); });
        onTap(uimap["Button_YES"], [this] { answer(true); });
        onWayOut(uimap["Button_NO"], [this] { answer(false); });

        whenLeft([this] {
            if (Alert) Alert->left(dialog, answered);
        });
        if (!dialog.force) QVutil->windowShowEff(*uimap.root);
    }

private:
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

void AlertModule::left(const Dialog& dialog, bool answered) {
    standing = {};
    if (dialog.inTurn && !answered) waiting.push_front(dialog);
    if (waiting.empty()) return;
    // After the answer has had its say: it may ask the next question itself.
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
