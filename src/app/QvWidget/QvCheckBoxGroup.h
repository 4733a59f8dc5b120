#pragma once

#include <functional>
#include <set>
#include <vector>

#include "engine/ui/Button.h"

// A row of tabs of which exactly one is chosen. Positions count from 1.
class QvCheckBoxGroup : public engine::Widget {
public:
    using Boxes = std::vector<engine::CheckBox*>;
    struct Caption {
        engine::Weak<engine::Image> normal, select;
    };

    // `checkHit` is for boxes inside a scroll view: the group itself then selects the box on which a touch ends.
    explicit QvCheckBoxGroup(const Boxes& boxes, bool checkHit = false);

    void addSubChangeCallback(std::function<void(int)> callback) { sub_change_callback = std::move(callback); }
    void initFonts(std::vector<Caption> captions);
    void setSelect(int position);
    int getCurrentIndex() const { return select_index; }
    // A tap on this box while it is chosen calls the callback again.
    void setUnSelected(int position) { unSelectEvets.insert(position); }
    void setSelectFonts(int position);
    void moveCheckHit(engine::CheckBox& box, int position);

private:
    void onSubChanged(int position, bool selected);
    void show(int position);
    void report();

    std::vector<engine::Weak<engine::CheckBox>> subs;
    std::vector<Caption> fonts;
    std::set<int> unSelectEvets;
    std::function<void(int)> sub_change_callback;
    int select_index = 1;
};
