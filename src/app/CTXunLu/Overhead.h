#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/scene/Node.h"

// What a guest's bubble says. The first digit of a value is the stage of his visit.
enum class GuestBubble {
    none = 0,
    noTable = 11,
    tooExpensive = 12,
    environmentGood = 21,
    environmentBad = 22,
    ordering = 31,
    comfortGood = 32,
    comfortBad = 33,
    waiting = 34,  // stays, and shows his dish
    paying = 41,
    story = 51,  // stays, and can be tapped
    storyAgain = 52,
    refused = 61,
};

// What hangs over a figure's head: a bubble or a comment, the sign of a VIP, the numbers that rise when he pays.
//
// It follows its figure on a layer above the whole room, where no furniture hides or mirrors it.
class Overhead : public engine::Node {
public:
    // Creates an Overhead that follows this figure. Null if the figure isn't on the map.
    static engine::Ref<Overhead> over(engine::Node& figure);
    explicit Overhead(engine::Node& figure) : figure(&figure) {}

    void showBubble(GuestBubble code, int menu_id = 0, std::function<void()> tapped = {});
    void hideBubble();
    GuestBubble bubble() const { return shown; }
    void showComment(const std::string& text);
    void hideComment();
    void showVipSign();
    void showEarnings(std::int64_t res_exp, std::int64_t player_exp, std::int64_t gold);

private:
    class Layer;
    void follow();
    void placeComment();
    static double lineScale();
    void riseWhenFree();
    double besideMission(const engine::Node& line) const;
    void riseInTurn();

    engine::Weak<engine::Node> figure;
    LayoutMap QiPaoUI, TalkUI;                        // built when they are first needed
    std::vector<engine::Ref<engine::Node>> earnings;  // the lines that have yet to rise
    bool rising = false;
    GuestBubble shown = GuestBubble::none;
    engine::Vec2 iconPlace;
    double aside = 0;  // how far the bubble gives way to its neighbours
};
