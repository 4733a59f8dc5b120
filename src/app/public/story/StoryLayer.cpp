#include "app/public/story/StoryLayer.h"

#include "app/DataCenter/PetData.h"
#include "app/DataCenter/PetManagerData.h"
#include "app/Edition.h"
#include "app/IconPath.h"
#include "app/public/QvSound.h"
#include "app/public/ScreenShape.h"
#include "app/public/WayOut.h"
#include "app/public/story/StoryText.h"
#include "app/public/text/TextFit.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Loop.h"
#include "engine/ui/Image.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Text.h"
#include "rules/formulas/Stories.h"

using namespace engine;

namespace {

constexpr Color veil{0, 0, 0};
constexpr double veilOpacity = 102;
constexpr Color silent{128, 128, 128}, speaking{255, 255, 255};
constexpr double figureLift = 130;  // so that the text box hides only the legs
constexpr double aboveEdge = 20, boxFoot = 23;
constexpr double portraitFromEdge = 196, outermostName = 440;
constexpr double portraitScale = 1.15;
constexpr double skipRoom = 156, nameFromSkip = 230;
constexpr const char* expressions[] = {"normal", "normal", "happy", "angry"};
constexpr const char* poses[] = {"stand01", "stand01", "sithappy01", "sitangry01"};  // the same expressions for guests
constexpr Vec2 feet{78, 20};                                                         // in a guest's frame
constexpr double guestScale = 1.3, frameFromEdge = 96;
constexpr double choiceHeights[][3] = {{40}, {56, -38}, {152, 58, -36}};  // by the number of choices
constexpr double choiceRow = 94, answersRim = 24, roomForAnswers = 1280;
constexpr std::string_view nameless = "%";  // how the table names the narrator
constexpr double widestName = 190, choiceMargin = 24;
constexpr double choiceSize = 28;

// Replaces the text in the area. Without a width, the new text is a single line.
Node& OpenDaziji(Node& area, std::string_view text, double size, double width = 0) {
    Node& former = *area.child("Text_word");
    Ref<Node> rich = StoryText::lay(StoryText::runsOf(text), size, width);
    if (!rich) rich = make<Node>();
    rich->setName("Text_word");
    rich->setPosition(former.position());
    former.removeFromParent();
    area.addChild(rich, 10);
    return *rich;
}

void speak(int speaker, const std::string& voice) {
    if (edition().petsTalk) return QvSound->PlayJapanPetSound(speaker, PetVoice::event, voice);
    if (const std::string file = QvSound->getPetMusic(voice); !file.empty()) audio.playEffect(file);
}

}  // namespace

StoryLayer::StoryLayer(Answers given, bool maySkip) : answers(std::move(given)) {
    setName("StoryLayer");
    setBackground(veil, veilOpacity);
    setFrosted(false);  // the story takes place in the restaurant behind it
    holdBackKey(*this);
    loadCentered("GonggongUI/Node_dialogue");
    uimap["Node_center"].setPosition(0, 0);
    uimap["Node_center"].setZ(1);
    uimap["Node_center"].setScale(std::min(1.0, size().width / roomForAnswers));
    fillHeight();
    for (const char* placeholder : {"Image_pet_left", "Image_pet_right"}) uimap[placeholder].removeFromParent();
    for (const int place : {left, right}) frameAt(place).setVisible(false);

    onTap(*this, [this] { answers.tapped(); });
    for (int choice = 1; choice <= 3; ++choice) bindChoice(choice);
    Node &skip = uimap["Button_skip"], &name = uimap["Image_name_right"];
    skip.setVisible(maySkip);
    if (maySkip) name.setPosition(skip.position().x - nameFromSkip, name.position().y);
    onTap(uimap["Button_skip"], answers.skipped);
}

// On a higher screen, the box and its letters are larger, but the box is no wider.
void StoryLayer::fillHeight() {
    boxGrowth = std::max(1.0, size().height / phoneHeight);
    Node &bottom = uimap["Node_bottom"], &box = uimap["Image_txtbg"], &text = *bottom.child("Text_word");
    bottom.setScale(boxGrowth);
    bottom.setPosition(0, aboveEdge - boxFoot * boxGrowth - size().height / 2);
    const double half = size().width / 2, cut = box.size().width * (1 - 1 / boxGrowth);
    box.setSize({box.size().width - cut, box.size().height});
    text.setPosition(text.position().x + cut / 2, text.position().y);
    textWidth = text.size().width - cut;
    uimap["Image_next"].setPosition(uimap["Image_next"].position().x - cut / 2, uimap["Image_next"].position().y);

    portraitX = std::min(uimap["Image_pet_right"].position().x, half - portraitFromEdge) / boxGrowth;
    const double nameX = std::min({portraitX, outermostName, half / boxGrowth - portraitFromEdge});
    for (const auto& [plate, side] : {std::pair{"Image_name_left", -1}, {"Image_name_right", 1}})
        uimap[plate].setPosition(side * nameX, uimap[plate].position().y);
    for (const int side : {left, right}) {
        Node& frame = frameAt(side);
        const double x = std::min(uimap["Image_model_right"].position().x, half / boxGrowth - frameFromEdge);
        frame.setPosition((side - centre) * x, frame.position().y);
    }
    Node& skip = uimap["Button_skip"];
    skip.setPosition((box.size().width - skipRoom) / 2, skip.position().y);
}

void StoryLayer::bindChoice(int choice) {
    const auto light = [this, choice](bool held) {
        for (const char* overlay : {"Image_xuanzhong", "Image_anxia"})
            uimap[numbered(overlay, choice)].setVisible(held);
    };
    light(false);
    Widget& button = uimap.widget(numbered("Image_xuanxiang", choice));
    button.setTouchEnabled(true);
    button.onTouch([=, this](const TouchEvent& event) {
        if (event.name != TouchEvent::moved) light(event.name == TouchEvent::began);
        if (event.name != TouchEvent::ended) return;
        audio.playEffect(std::string(QvSound->sounds.sound_choose));
        answers.chosen(choice);
    });
}

void StoryLayer::showContent(const StoryRow& line, const Teller& teller) {
    setVisible(true);
    int speaker = line.character_id, place = line.character_pos;
    const bool isGuest = speaker == stories::teller || stories::isGuestModel(speaker);
    if (speaker == stories::teller) {
        speaker = teller.model;
        if (place != right) place = left;
    } else if (speaker == stories::manager) {
        speaker = PetManagerData->getCashID();
    }
    if (speaker == stories::narrator && place == 0) place = left;
    showSpeaker(speaker, isGuest, place, line.character_express);

    const bool branching = stories::isBranching(line);
    const bool namesTeller = line.character_name == "#" || (branching && line.character_name == stories::none);
    for (const auto& [plate, side] : {std::pair{"Image_name_left", left}, {"Image_name_right", right}}) {
        uimap[plate].setVisible(place == side && line.character_name != nameless);
        Label& name = QVutil->createMap(uimap[plate]).text("Text_name_M");
        name.setText(StoryText::getGsubStr(namesTeller ? teller.name : line.character_name));
        fitWidth(name, widestName);
    }
    speak(speaker, branching ? line.music2 : line.music1);

    const std::string& text = branching ? line.story2_id : line.story1_desc;
    Node &box = uimap["Image_txtbg"],
         &words = OpenDaziji(uimap["Node_bottom"], text, edition().storyLetters, textWidth);
    words.setPosition(0, box.position().y + box.size().height / 2 - 2);
    words.setVisible(text != stories::none);
    box.setVisible(text != stories::none);
    showChoices(line);
}

void StoryLayer::showChoices(const StoryRow& line) {
    const auto choices = stories::choicesOf(line);
    uimap["Image_next"].setVisible(choices.empty());
    Node& answers = uimap["Image_answers"];
    answers.setVisible(!choices.empty());
    if (const auto count = choices.size(); count > 0) {
        const double* heights = choiceHeights[count - 1];
        answers.setSize({answers.size().width, choiceRow * static_cast<double>(count) + answersRim});
        answers.setPosition(0, (heights[0] + heights[count - 1]) / 2);
    }
    for (std::size_t i = 0; i < 3; ++i) {
        Node& button = uimap[numbered("Image_xuanxiang", static_cast<int>(i) + 1)];
        button.setVisible(i < choices.size());
        if (i >= choices.size()) continue;
        button.setPosition(0, choiceHeights[choices.size() - 1][i]);
        Node& words = OpenDaziji(button, choices[i].text, choiceSize);
        words.setScale(std::min(1.0, (button.size().width - 2 * choiceMargin) / std::max(words.size().width, 1.0)));
    }
}

// ---- the figures ----

// Portraits are drawn looking to the left.
void StoryLayer::faceTheMiddle(Node& portrait, int place) const {
    const double scale = portraitScale / boxGrowth;
    portrait.setScale(place == left ? -scale : scale, scale);
}

void StoryLayer::showSpeaker(int speaker, bool isGuest, int place, int expression) {
    for (const int other : {left, centre, right}) {
        if (other == place || (speaker == stories::narrator && !isGuest)) removeFigure(other);
        if (!modle[other]) continue;
        modle[other]->setTint(silent);
        if (Node* guest = modle[other]->child("SMALLSPINE")) guest->setTint(silent);
    }
    if (isGuest)
        createSmallModel(speaker, place, expression);
    else if (speaker != stories::narrator)
        createBigModel(speaker, place, expression);
}

Node& StoryLayer::frameAt(int place) const { return uimap[place == left ? "Image_model_left" : "Image_model_right"]; }

void StoryLayer::removeFigure(int place) {
    Node* figure = std::exchange(modle[place], {}).get();
    if (!figure) return;
    if (figure != &frameAt(place)) return figure->removeFromParent();
    figure->removeAllChildren();
    figure->setVisible(false);
}

// Shows a guest in his frame, with his figure from the restaurant.
void StoryLayer::createSmallModel(int model, int place, int expression) {
    for (const int side : {left, right}) frameAt(side).setVisible(side == place);
    if (place != left && place != right) return;
    const auto figure = IconPath->loadCsrModle(model);
    figure->setName("SMALLSPINE");
    const bool known = expression >= 0 && expression < std::ssize(poses);
    IconPath->checkAction(*figure, poses[known ? expression : 0], figure->animationName());
    figure->setPosition(feet);
    figure->setScale(place == right ? -guestScale : guestScale, guestScale);
    Node& frame = frameAt(place);
    frame.addChild(figure);
    frame.setTint(speaking);
    modle[place] = &frame;
}

void StoryLayer::createBigModel(int pet_id, int place, int expression) {
    if (place < left || place > right || expression < 0 || expression >= std::ssize(expressions)) return;
    const auto portrait = IconPath->loadPetBigModle(PetData->getPetSkin(pet_id));
    IconPath->changeAction(*portrait, expressions[expression], true);
    portrait->setPosition((place - centre) * portraitX, figureLift);
    faceTheMiddle(*portrait, place);
    uimap["Node_bottom"].addChild(portrait, -1);
    modle[place] = portrait.get();
}
