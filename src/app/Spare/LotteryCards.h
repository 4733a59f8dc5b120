#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/LayoutMap.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Spare/DyCall.h"

// What the two cards of a lottery for heroes need of the scene that shows them. It outlives both, as its data does.
struct CallScene {
    struct Draw {
        int number = 1;
        std::string lottery_type;
        LayoutMap card;
        std::string effect;
        engine::Vec2 place;
    };
    DyCall& call;
    std::function<void(const Draw&)> bttonEventData;  // plays the draw
    std::function<void(int item_id)> openStoreBuy;
    std::map<int, engine::Weak<engine::Node>> touchBox = {};
};

// The card that draws for diamonds, and once a day for nothing.
class MagicNode {
public:
    static constexpr int ONCE = 1, TEN = 10;

    ~MagicNode() { clearMagic(); }
    // Keeps to the first card until it is cleared.
    void initUi(engine::Node& node, CallScene& scene);
    void clearMagic();

private:
    void updateCallTime();
    void callEvent(int size);

    LayoutMap card;
    CallScene* host = nullptr;
};

// The card that draws for the four items of the day.
class MaterialNode {
public:
    ~MaterialNode() { clearMaterial(); }
    void initUi(engine::Node& node, CallScene& scene);
    void clearMaterial();

private:
    void showItem(std::size_t index);
    void draw();

    LayoutMap card;
    CallScene* host = nullptr;
    int weekday = 1;
    engine::Ref<engine::Node> redPoint;
};
