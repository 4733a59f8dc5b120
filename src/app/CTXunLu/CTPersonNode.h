#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/CTXunLu/Overhead.h"
#include "app/DataCenter/TilePoint.h"
#include "engine/animation/Armature.h"

class CTPropNode;
struct Customer;

// A member of the staff: the pet, and whose it is.
struct Employee {
    int pet_id = 0, own_id = 0;
    friend bool operator==(Employee, Employee) = default;
};

// A guest or a member of the staff, on the map or in a place of some furniture.
//
// A pose is a name and a view, "01" from the front or "02" from behind; unmirrored, both face to the right.
class CTPersonNode : public engine::Node {
public:
    // The guest must outlive the figure's time on the map.
    explicit CTPersonNode(Customer& guest);
    explicit CTPersonNode(Employee employee);

    Employee employee() const { return staff; }
    // Another pet in the same place and pose, or the same one in the skin that it wears now.
    void changeMode(Employee employee);

    // ---- walking ----
    using Path = std::vector<TilePoint>;
    TilePoint Pos;  // where it stands, or steps to
    void standOn(TilePoint cell);
    // `pose` is "walk" or "serve". Ends the walk before; cells on which it stands already take no time.
    void playSearchPath(Path path, std::string_view pose, double stepTime, std::function<void()> arrived);
    bool isWalking() const { return next < way.size(); }
    // In single file: whoever walks off in his turn keeps his distance, however long frames are.
    void inTurn(double delay, std::function<void()> act);

    // ---- poses ----
    const std::string& actName() const { return acting; }
    double mirror() const { return mode->scale().x < 0 ? -1 : 1; }
    // Goes on if it is playing already. Mirror 0 = as it is.
    void setAction(const std::string& name, int mirror = 0);
    // In the direction that it has.
    void setLastActionToOn(std::string_view pose);
    // Toward the furniture that holds it; `seat` at a table, from 1.
    void setActionToFix(const CTPropNode& furniture, std::string_view pose, int seat = 0);
    void playPayAction(int cash_fix);

    // ---- over its head ----
    // A guest who has a story to tell offers that instead, whatever is asked for.
    void showQiPaoUI(GuestBubble code = GuestBubble::none);
    void hideQpUI();
    GuestBubble bubble() const { return overhead ? overhead->bubble() : GuestBubble::none; }
    void playEndReward(std::int64_t res_exp, std::int64_t player_exp, std::int64_t gold);

    void animate(double dt) override;

private:
    void onEnter() override;
    void onLeave() override;
    void wear(engine::Ref<engine::Armature> body);
    void addTouchLayer();
    Overhead* above();

    bool beginStep();
    void playWalkAction(TilePoint cell);
    void setPersonZorder();

    void tapped();
    bool offersStory() const;
    void tellStory();

    Customer* guest = nullptr;
    Employee staff;
    engine::Ref<engine::Armature> mode;
    int mode_id = 0;  // the skin
    std::string acting;
    engine::Ref<Overhead> overhead;

    Path way;
    std::size_t next = 0;  // of the way: the cell that it steps to
    std::string gait;
    double stepTime = 0, stepped = 0;
    std::optional<double> headStart;  // all that counts of the frame in which its turn came
    engine::Vec2 from, to;
    std::function<void()> arrived;
};
