#pragma once

#include <array>
#include <functional>
#include <string>

#include "app/ScreenLayer.h"

struct StoryRow;

// Shows the lines of a story: who speaks, what is said, and what the player may answer.
class StoryLayer : public ScreenLayer {
public:
    struct Answers {
        std::function<void()> tapped;
        std::function<void(int choice)> chosen;  // from 1
        std::function<void()> skipped;
    };
    StoryLayer(Answers answers, bool maySkip);

    // The guest whose story it is.
    struct Teller {
        int model;
        std::string name;
    };
    void showContent(const StoryRow& line, const Teller& teller);

private:
    enum Place { left = 1, centre, right };

    void fillHeight();
    void bindChoice(int choice);
    void showSpeaker(int speaker, bool isGuest, int place, int expression);
    void removeFigure(int place);
    void createSmallModel(int model, int place, int expression);
    void createBigModel(int pet_id, int place, int expression);
    engine::Node& frameAt(int place) const;
    void faceTheMiddle(engine::Node& portrait, int place) const;
    void showChoices(const StoryRow& line);

    Answers answers;
    std::array<engine::Weak<engine::Node>, right + 1> modle;  // by place
    double portraitX = 0, textWidth = 0, boxGrowth = 1;
};
