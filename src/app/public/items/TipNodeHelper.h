#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "app/LayoutMap.h"
#include "app/Shared.h"
#include "engine/Geometry.h"
#include "engine/Object.h"

// Returns where the middle of a tip of this size belongs: beside the target, towards the middle of the screen.
engine::Vec2 besideTowardsMiddle(const engine::Node& target, engine::Size tip);

// Small tips beside what the player holds a finger on. One shows at a time.
class TipNodeHelperModule {
public:
    struct Param {
        int tipType = 0;  // a Reward_Type, or Skill_Info
        int item_id = 0;
        std::optional<std::int64_t> nums = {};
        std::string desc = {}, icon = {};          // of a decoration's attribute
        int skill_id = 0, petId = 0, gird_id = 0;  // of a skill: whose, and in which slot
    };

    // `not_use_adorn`: shows decorations like other items, instead of their attribute.
    void registItemTip(engine::Widget& target, const Param& param, bool not_use_adorn = false);
    void createCell(engine::Node& target, const Param& param, bool not_use_adorn = false);
    void clearCell();

    // Puts a tip beside the target, towards the middle of the screen.
    void setCellPos(const engine::Node& target, engine::Node& cell) const;

    LayoutMap createFurnituretip(const std::string& desc, const std::string& icon);
    LayoutMap createSkilltip(int skill_id, int pet_id, int gird_id);
    LayoutMap createItemtip(const Param& param);
    LayoutMap createNodeItemTip(const std::string& quality_img, const std::string& icon_img,
                                const std::string& tip_name, const std::string& tip_desc, const std::string& tip_nums);

private:
    engine::Weak<engine::Node> cell;
    double cellW = 0, cellH = 0;
};
inline Shared<TipNodeHelperModule> TipNodeHelper;
