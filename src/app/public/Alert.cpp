#include "app/public/Alert.h"

#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/ScreenLayer.h"
#include "app/public/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

constexpr std::int64_t z = 200, forcedZ = 100000;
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
        onTap(uimap["Button_OK"], [this] { answer(true); });
        onTap(uimap["Button_YES"], [this] { answer(true); });
        onTap(uimap["Button_NO"], [this] { answer(false); });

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
    const auto layer = make<AlertUI>(std::move(dialog));
    standing = layer.get();
    MyApp->isFinshClose = false;
    scene->addChild(layer, depth);
}

void AlertModule::left(const Dialog& dialog, bool answered) {
    standing = {};
    MyApp->isFinshClose = true;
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
