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

// A member of the staff: the pet, and the player who owns it.
struct Employee {
    int pet_id = 0, own_id = 0;
    friend bool operator==(Employee, Employee) = default;
};

// The figure of a guest or of a member of the staff. It stands on the map, or has its place in a piece of furniture.
//
// Most actions are named by a pose and a view, as in "walk01": "01" is seen from the front, "02" from behind.
// Unmirrored, both face to the right.
class CTPersonNode : public engine::Node {
public:
    // The guest must outlive the figure's time on the map.
    explicit CTPersonNode(Customer& guest);
    explicit CTPersonNode(Employee employee);

    Employee employee() const { return staff; }
    // Shows another pet in the same place and pose, or the same pet in the skin that it wears now.
    void changeMode(Employee employee);

    // ---- walking ----
    using Path = std::vector<TilePoint>;
    TilePoint Pos;  // where it stands, or steps to
    void standOn(TilePoint cell);
    // Walks along the path. `pose` is "walk" or "serve". This ends an earlier walk; cells on which the figure stands
    // already take no time.
    void playSearchPath(Path path, std::string_view pose, double stepTime, std::function<void()> arrived);
    bool isWalking() const { return next < way.size(); }
    // Calls `act` after `delay` seconds. If `act` begins a walk, only the time since the end of the delay counts for
    // the walk's first frame. So figures in single file keep their distance, however long frames are.
    void inTurn(double delay, std::function<void()> act);

    // ---- poses ----
    const std::string& actName() const { return acting; }
    double mirror() const { return mode->scale().x < 0 ? -1 : 1; }
    // Plays the action, or lets it go on if it is playing already. `mirror`: 1 = not mirrored, -1 = mirrored, 0 = no
    // change.
    void setAction(const std::string& name, int mirror = 0);
    // Plays the pose in the direction in which the figure faces now.
    void setLastActionToOn(std::string_view pose);
    // Plays the pose facing the furniture that holds the figure. `seat` is its seat at a table, from 1.
    void setActionToFix(const CTPropNode& furniture, std::string_view pose, int seat = 0);
    void playPayAction(int cash_fix);

    // ---- over its head ----
    // Shows the bubble `code` over a guest. If he has a story to tell, the bubble offers the story instead.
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
    std::size_t next = 0;  // index in `way` of the cell that it steps to
    std::string gait;
    double stepTime = 0, stepped = 0;
    std::optional<double> headStart;  // how much of a walk's first frame counts, in seconds: see inTurn()
    engine::Vec2 from, to;
    std::function<void()> arrived;
};
