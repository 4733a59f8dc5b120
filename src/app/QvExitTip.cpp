#include "app/QvExitTip.h"

#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/Language.h"
#include "app/MyApp.h"
#include "app/QVutil.h"
#include "app/SDKCenter/SDKCenter.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/text/TextFit.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace QvExitTip {

namespace {

constexpr double tip_show_time = 3;
constexpr double figureScale = 0.9, frameWidth = 1000;
constexpr int doorkeeper = 6014;
constexpr Vec2 feet{-290, 66};  // of the figure, which stands beside its words
constexpr Rect box{-136, 150, 580, 260};
constexpr Vec2 boxMargin{64, 34}, nameFromCorner{200, 0};
constexpr double wordsSize = 38;
constexpr Rect boxMiddle{60, 40, 300, 50};
constexpr std::int64_t aboveAll = 200000;

Weak<Node> farewell;  // while it shows

void place(Node& node, const Rect& rect) {
    node.setAnchor({0, 0});
    node.setPosition(rect.x, rect.y);
    node.setSize({rect.width, rect.height});
}

}  // namespace

LayoutMap createExitLayer() {
    const LayoutMap dialogue = QVutil->createSceneNode("GonggongUI/Node_dialogue");
    const Size screen = Loop::current()->screenSize();
    dialogue.root->setPosition(screen.width / 2, screen.height / 2);
    dialogue.root->setScale(windowGrowth(screen, frameWidth));
    // Hides what the farewell doesn't need of the dialogue. The layer is dark enough without its veil, Image_zhezhao.
    for (const char* name : {"Image_zhezhao", "Node_center", "Image_model_left", "Image_model_right", "Image_pet_left",
                             "Image_pet_right", "Image_name_right", "Button_skip", "Image_next"})
        dialogue[name].setVisible(false);
    QVutil->createMap(dialogue["Image_name_left"]).text("Text_name_M").setText(Language->EndGameName);
    dialogue.text("Text_word").setText(Language->EndGameMsg);
    dialogue.image("Image_txtbg").load("UI/gonggong/guide_kuang.png");
    dialogue.image("Image_txtbg").setMiddle(boxMiddle);
    place(dialogue["Image_txtbg"], box);
    const Rect words{box.x + boxMargin.x, box.y + boxMargin.y, box.width - 2 * boxMargin.x,
                     box.height - 2 * boxMargin.y};
    place(dialogue["Text_word"], words);
    dialogue.text("Text_word").setArea({words.width, words.height});
    dialogue.text("Text_word").setFontSize(wordsSize);
    fitText(dialogue.text("Text_word"));
    dialogue["Image_name_left"].setPosition(Vec2{box.x, box.top()} + nameFromCorner);

    const auto portrait = IconPath->loadPetBigModle(doorkeeper);
    portrait->set("normal", true);
    portrait->setPosition(feet);
    portrait->setScale(portrait->scale().x * figureScale);
    dialogue["Node_bottom"].addChild(portrait, -1);
    dialogue["Node_bottom"].addChild(QVutil->createCellNode("GonggongUI/Node_farewell").root, -2);
    return dialogue;
}

bool isShown() { return farewell && farewell->isRunning(); }

void onExit() {
    if (isShown()) {
        SDKCenter->onCloseGame();
        return MyApp->exit();
    }
    Node* scene = Loop::current()->scene();
    if (!scene) return;
    const auto layer = QVutil->createUILayer();
    layer->addChild(createExitLayer().root);
    layer->run(sequence(delay(tip_show_time), remove()));
    scene->addChild(layer, aboveAll);
    farewell = layer.get();
    if (!edition().farewellIsSilent) QvSound->playSoundMusic(QvSound->sounds.sound_leaveGame);
}

}  // namespace QvExitTip
