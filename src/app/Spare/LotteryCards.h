#pragma once

#include <functional>
#include <map>
#include <string>

#include "app/LayoutMap.h"
#include "app/QvEventCenter/QvEventCenter.h"
#include "app/Spare/DyCall.h"

// What the two cards of a lottery for heroes need from the scene that shows them. This object and `call` must outlive
// the cards.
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

// The card whose draws cost diamonds. One a day is free.
class MagicNode {
public:
    static constexpr int ONCE = 1, TEN = 10;

    ~MagicNode() { clearMagic(); }
    // Does nothing if there is a card already: clear it first.
    void initUi(engine::Node& node, CallScene& scene);
    void clearMagic();

private:
    void updateCallTime();
    void callEvent(int size);

    LayoutMap card;
    CallScene* host = nullptr;
};

// The card whose draw costs the four lottery items, in amounts that depend on the weekday.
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
