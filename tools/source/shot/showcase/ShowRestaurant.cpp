#include "ShowRestaurant.h"

#include <algorithm>

#include "ShowPopups.h"
#include "app/QVutil.h"
#include "engine/ui/Button.h"

using namespace engine;

namespace {

constexpr double roomHeight = 726, backCorner = 0.715;  // the room grows with the screen's height
constexpr double headHeight = 92, tableHeight = 34;
constexpr int price = 240;
constexpr Color yellow{255, 226, 90}, ink{90, 55, 34};
constexpr double pavement = Room::size + 1, rowWay = -170;
constexpr std::int64_t aboveAll = 100'000;

enum Phase { waits, eats, pays, leaves, comes };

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

    // Chairs behind and left of a table face us. Of the others, the back hides who sits there.
    bool facesUs() const { return side == back || side == left; }
    double mirror() const { return side == left || side == right ? -1 : 1; }
    Cell onTable() const {
        const double reach = facesUs() ? 0.85 : -0.85;
        return mirror() > 0 ? Cell{cell.m, cell.n + reach} : Cell{cell.m + reach, cell.n};
    }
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

void ShowRestaurant::addChair(const Seat& seat) {
    const auto add = [&](const std::string& picture, Vec2 foot, double nearer) {
        room->furnish("table/101020102/101020102" + picture, seat.cell, foot, nearer).setScale(seat.mirror(), 1);
    };
    if (seat.facesUs()) return add("-3", {26.5, 52.5}, -0.5);
    add("-1", {27, 42}, -0.5);
    add("-2", {27, 42}, 0.1);
}

void ShowRestaurant::sit(Armature& guest, const Seat& seat, const std::string& movement) {
    const double aside = seat.facesUs() ? -5 : 2.5;
    guest.setPosition(Room::pointOf(seat.cell) + Vec2{aside * seat.mirror(), 4});
    guest.setScale(seat.facesUs() ? -seat.mirror() : seat.mirror(), 1);
    guest.play(movement + (seat.facesUs() ? "01" : "02"));
}

// A guest's day goes round for ever, and begins at the seat's phase.
void ShowRestaurant::seat(const Seat& seat) {
    addChair(seat);
    const auto dish = make<Image>("UI/Icon/small_menu/" + std::to_string(seat.dish) + ".png");
    dish->setScale(0.5);
    dish->setVisible(false);
    room->put(dish, seat.onTable(), tableHeight, 0.5);

    const std::vector<Cell> in{{seat.aisle, pavement}, {seat.aisle, seat.cell.n}, seat.cell};
    const std::vector<Cell> out(in.rbegin(), in.rend());
    Armature& guest = room->invite(seat.guest, seat.phase == comes ? in.front() : seat.cell);
    const auto order = [this, &guest, seat, dish] {
        sit(guest, seat, "sithappy");
        think(guest, dish->path());
    };
    const auto eat = [&guest, seat, dish] {
        sit(guest, seat, "eat");
        dish->setVisible(true);
    };
    const auto thank = [this, &guest, seat, dish] {
        sit(guest, seat, "sithappy");
        dish->setVisible(false);
        pay(guest);
    };
    std::vector<Action> day;
    day.push_back(sequence(call(order), delay(6)));
    day.push_back(sequence(call(eat), delay(seat.meal)));
    day.push_back(sequence(call(thank), delay(3)));
    day.push_back(sequence(walk(guest, out), hide(), delay(2)));
    day.push_back(sequence(show(), walk(guest, in)));
    std::rotate(day.begin(), day.begin() + seat.phase, day.end());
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
    const auto sum = make<Label>(
        "+" + std::to_string(price),
        TextStyle{.font = QVutil->getFontString(), .size = 32, .color = yellow, .outlineColor = ink, .outline = 3});
    const auto coin = make<Image>("UI/Icon/prop/1.png");
    coin->setScale(0.4);
    coin->setPosition(-22, sum->size().height / 2);
    sum->addChild(coin);
    sum->setPosition(guest.position() + Vec2{20, headHeight + 80});
    sum->run(sequence(moveBy(1.6, {0, 40}), fadeTo(0.3, 0), remove()));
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
    for (const auto& [button, answer] : answers) onTap(uimap[button], [this, answer = answer] { say(answer); });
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
