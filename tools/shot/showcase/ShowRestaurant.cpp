#include "ShowRestaurant.h"

#include <algorithm>

#include "ShowPopups.h"
#include "app/QVutil.h"
#include "engine/ui/Bars.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

constexpr double roomHeight = 726, backCorner = 0.715;  // the room grows with the screen's height
constexpr double headHeight = 92, tableHeight = 34;
constexpr int price = 240;
constexpr double pavement = Room::size + 1, rowWay = -170;
constexpr std::int64_t aboveAll = 100'000;

enum Phase { waits, eats, pays, leaves, comes, phases };

}  // namespace

// Where a guest sits, the aisle that leads there, and what the guest is doing when the scene begins.
struct ShowRestaurant::Seat {
    const char* guest;
    Cell cell;
    enum Side { back, front, left, right } side;  // of the table
    double aisle;
    int dish;
    Phase phase;
    double meal = 12;  // seconds
};

ShowRestaurant::ShowRestaurant(int passersBy) : View("ShowRestaurant") {
    room->setScale(size().height / roomHeight);
    room->setPosition(size().width / 2, size().height * backCorner);
    addChild(room);
    furnish();
    startStaff();
    fillStreet(passersBy);

    uimap = QVutil->createSceneNode("ShowRestaurant");
    addChild(uimap.root);
    refreshPurse();
    wireButtons();
}

// ---- the room ----

void ShowRestaurant::furnish() {
    for (const double n : {1.0, 3.0}) {  // cooks stand between stoves and counter
        room->furnish("health/101040202/101040202", {1.5, n}, {114, 94.6}, -1.5);
        room->furnish("health/101040202/101040202-1", {1.5, n}, {114, 94.6}, 0.8);
    }
    room->furnish("checkout/101030102/101030102", {8, 1}, {87.6, 74.9}, 0.3);
    for (const Cell cell : {Cell{9.5, 0.5}, Cell{0.5, 4.7}, Cell{0.5, 9.5}, Cell{9.5, 9.5}, Cell{9.5, 2.6}})
        room->furnish("flooring/101070302/101070302", cell, {40, 84});
    constexpr double behindTheWalls = -130;
    for (const Cell cell : {Cell{-3.3, 4}, Cell{4, -3.3}})
        room->furnish("flooring/103070701/103070701", cell, {120, 210}, behindTheWalls);
    for (const Cell cell : {Cell{-4.3, 9}, Cell{9, -4.3}})
        room->furnish("flooring/102070402/102070402", cell, {120, 210}, behindTheWalls);

    for (const Cell cell : {Cell{5, 1.5}, Cell{1.5, 7.4}, Cell{9, 5.6}, Cell{6, 9}})
        room->furnish("table/101020102/101020102", cell, {35.5, 49});
    room->furnish("table/101020302/101020302", {6, 5.5}, {78, 69.4});

    using enum Seat::Side;
    for (const Seat& one : std::initializer_list<Seat>{
             {"CSR_5001", {5, 0.5}, back, 4, 20006, eats, 15},
             {"CSR_5004", {5, 2.5}, front, 4, 20009, eats, 6},
             {"CSR_5003", {1.5, 6.4}, back, 4, 20018, waits},
             {"CSR_7001", {1.5, 8.4}, front, 4, 20014, eats, 21},
             {"CSR_5002", {5.5, 4}, back, 4, 20001, eats, 18},
             {"CSR_7002", {6.5, 4}, back, 8, 20012, eats, 9},
             {"CSR_5005", {5.5, 7}, front, 4, 20013, eats, 24},
             {"CSR_7006", {6.5, 7}, front, 8, 20020, eats, 13},
             {"CSR_5006", {9, 4.6}, back, 8, 20005, pays},
             {"CSR_7003", {9, 6.6}, front, 8, 20011, eats, 17},
             {"CSR_7004", {5, 9}, left, 4, 20003, eats, 7},
             {"CSR_7005", {7, 9}, right, 8, 20010, comes},
         })
        seat(one);
}

void ShowRestaurant::seat(const Seat& seat) {
    // Chairs behind and left of a table face us. Of the others, the back hides who sits there.
    const bool facesUs = seat.side == Seat::back || seat.side == Seat::left;
    const double mirror = seat.side == Seat::left || seat.side == Seat::right ? -1 : 1;
    const auto chair = [&](const char* part, Vec2 foot, double nearer) {
        room->furnish(std::string("table/101020102/101020102") + part, seat.cell, foot, nearer).setScale(mirror, 1);
    };
    chair(facesUs ? "-3" : "-1", facesUs ? Vec2{26.5, 52.5} : Vec2{27, 42}, -0.5);
    if (!facesUs) chair("-2", {27, 42}, 0.1);

    const auto dish = make<Image>("UI/Icon/small_menu/" + std::to_string(seat.dish) + ".png");
    const Cell toTable = mirror > 0 ? Cell{0, facesUs ? 0.85 : -0.85} : Cell{facesUs ? 0.85 : -0.85, 0};
    dish->setScale(0.5);
    dish->setVisible(seat.phase == eats);
    room->put(dish, {seat.cell.m + toTable.m, seat.cell.n + toTable.n}, tableHeight, 0.5);

    Armature& guest = room->invite(seat.guest, seat.cell);
    const auto sit = [&guest, facesUs, mirror, place = Room::pointOf(seat.cell)](const std::string& movement) {
        guest.setPosition(place + Vec2{(facesUs ? -5 : 2.5) * mirror, 4});
        guest.setScale(facesUs ? -mirror : mirror, 1);
        guest.play(movement + (facesUs ? "01" : "02"));
    };
    const std::vector<Cell> way{{seat.aisle, pavement}, {seat.aisle, seat.cell.n}, seat.cell};
    std::vector<Action> day;
    day.push_back(sequence(call([this, &guest, sit, dish] { sit("sithappy"), think(guest, dish->path()); }), delay(6)));
    day.push_back(sequence(call([sit, dish] { sit("eat"), dish->setVisible(true); }), delay(seat.meal)));
    day.push_back(
        sequence(call([this, &guest, sit, dish] { sit("sithappy"), dish->setVisible(false), pay(guest); }), delay(3)));
    day.push_back(sequence(walk(guest, {way.rbegin(), way.rend()}), hide(), delay(2)));
    day.push_back(sequence(show(), walk(guest, way)));
    std::rotate(day.begin(), day.begin() + seat.phase, day.end());
    if (seat.phase == comes) guest.setPosition(Room::pointOf(way.front()));
    guest.run(forever(sequence(std::move(day))));
}

void ShowRestaurant::startStaff() {
    const char* cooks[] = {"PET_6003", "PET_6010", "PET_6013", "PET_6005"};
    for (int i = 0; i < 4; ++i) {
        Armature& cook = room->invite(cooks[i], {1.4, i + 0.5});
        cook.setScale(-1, 1);
        cook.play("cook");
    }
    room->invite("PET_6014", {8, 0.5}).play("stand01");

    const auto serves = [this](const char* pet, std::vector<Cell> way) {
        Armature& waiter = room->invite(pet, way.front());
        const std::vector<Cell> back(way.rbegin(), way.rend());
        waiter.run(forever(sequence(walk(waiter, way, "serve"), call([&waiter] { waiter.play("stand01"); }), delay(1),
                                    walk(waiter, back), call([&waiter] { waiter.play("stand02"); }), delay(1.5))));
    };
    serves("PET_6007", {{3.6, 3.5}, {3.6, 7.4}, {2.6, 7.4}});
    serves("PET_6009", {{6.8, 2.6}, {8, 2.6}, {8, 5.6}});
}

void ShowRestaurant::fillStreet(int passersBy) {
    const char* models[] = {"PET_6002", "CSR_6001", "PET_6006", "CSR_6002", "PET_6011", "PET_6016"};
    for (int i = 0; i < passersBy; ++i) {
        // By turns along either front of the house, there and back.
        const double lane = Room::size + 0.5 + i / 2 % 2 * 0.8, from = -2 + i * 1.7, to = Room::size + 1;
        std::vector<Cell> way{i % 2 ? Cell{lane, from} : Cell{from, lane}, i % 2 ? Cell{lane, to} : Cell{to, lane}};
        if (i % 4 > 1) std::swap(way[0], way[1]);
        Armature& walker = room->invite(models[i % 6], way[0]);
        walker.run(forever(sequence(walk(walker, way), walk(walker, {way[1], way[0]}))));
    }
}

// ---- what rises over guests ----

void ShowRestaurant::think(const Node& guest, const std::string& picture) {
    const auto bubble = make<Image>("UI/gonggong/QP_putongqipao.png");
    const auto thought = make<Image>();
    thought->setOwnSize(false);
    thought->setSize({50, 50});
    thought->load(picture);
    thought->setPosition(42, 50);
    bubble->addChild(thought);
    bubble->setAnchor({0.5, 0});
    bubble->setPosition(guest.position() + Vec2{0, headHeight});
    bubble->setScale(0);
    bubble->run(sequence(eased(backOut, scaleTo(0.3, 0.8)), delay(3), eased(backIn, scaleTo(0.2, 0)), remove()));
    room->addChild(bubble, aboveAll);
}

void ShowRestaurant::pay(const Node& guest) {
    think(guest, "UI/petUI/PF_aixin.png");
    const auto sum = make<DigitLabel>();
    sum->load("UI/MainUI/MainUI_number2.png", 22, 30);
    sum->setText("/" + std::to_string(price));  // the strip shows a plus there
    sum->setPosition(guest.position() + Vec2{0, headHeight + 70});
    sum->run(sequence(moveBy(1.2, {0, 40}), fadeTo(0.3, 0), remove()));
    room->addChild(sum, aboveAll);
    gold += price;
    if (uimap) refreshPurse();
}

// ---- buttons ----

void ShowRestaurant::refreshPurse() {
    uimap.text("Text_gold_N").setText(QVutil->getNumString(gold));
    uimap.text("Text_diamond_N").setText(QVutil->getNumString(diamonds));
    uimap.text("Text_fame_N").setText(QVutil->getNumString(fame));
}

void ShowRestaurant::say(const std::string& text) {
    uimap.text("Text_hint").setText(text);
    Node& hint = uimap["Image_hint"];
    hint.stopAllActions();
    hint.setScale(0);
    hint.run(eased(backOut, scaleTo(0.3, 1)));
}

void ShowRestaurant::toggleRow() {
    Node& row = uimap["Node_row"];
    row.stopAllActions();
    rowOut = !rowOut;
    row.run(eased(rowOut ? backIn : backOut, moveTo(0.35, {row.position().x, rowOut ? rowWay : 0.0})));
}

void ShowRestaurant::wireButtons() {
    const std::pair<const char*, const char*> answers[] = {
        {"Button_run", "오늘도 맛있게 영업 중!"},          {"Button_operate", "오늘 매출이 쑥쑥 오르고 있어요."},
        {"Button_employee", "직원들이 간식을 기다려요."},  {"Button_decorate", "새 가구가 들어왔어요!"},
        {"Button_arrange", "식탁을 옮겨 볼까요?"},         {"Button_activity", "이벤트가 세 개 열려 있어요."},
        {"Button_market", "시장에 싱싱한 재료가 왔어요."}, {"Button_rank", "지금 우리 식당은 7위예요."},
        {"Button_mission", "손님 열 분을 더 맞이해요."},   {"Button_call", "새 친구가 일하고 싶대요."},
        {"Button_mail", "편지가 다섯 통 왔어요."},         {"Button_chat", "친구가 말을 걸었어요."},
        {"Button_set", "소리와 알림을 고를 수 있어요."},
    };
    for (const auto& [button, answer] : answers) onTap(uimap[button], [this, answer] { say(answer); });
    onTap(uimap["Button_menu"], [] { ScreenLayer::open<ShowPopups>(); });
    onTap(uimap["Button_manage"], [this] { toggleRow(); });
    onTap(uimap["Button_present"], [this] {
        gold += 300;
        refreshPurse();
        say("선물로 300골드를 받았어요!");
    });
    onTap(uimap["Button_gold"], [this] { gold += 1000, refreshPurse(); });
    onTap(uimap["Button_diamond"], [this] { diamonds += 10, refreshPurse(); });
}
