#pragma once

#include <string>

#include "Room.h"
#include "app/LayoutMap.h"
#include "app/View.h"

// The running restaurant: guests come, eat, pay and go, the staff cook and serve, and every button answers.
class ShowRestaurant : public View {
public:
    explicit ShowRestaurant(int passersBy = 6);

private:
    struct Seat;
    void furnish();
    void seat(const Seat& seat);
    void addChair(const Seat& seat);
    static void sit(engine::Armature& guest, const Seat& seat, const std::string& movement);
    void startStaff();
    void fillStreet(int passersBy);
    void wireButtons();

    void think(const engine::Node& guest, const std::string& picture);
    void pay(const engine::Node& guest);
    void refreshPurse();
    void say(const std::string& text);
    void toggleRow();

    engine::Ref<Room> room = engine::make<Room>();
    LayoutMap uimap;
    int gold = 288'888, diamonds = 1'240, fame = 999;
    bool rowOut = false;
};
