#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/scene/Node.h"
#include "league.pb.h"

// The board of the business contest, listed in a scroll view. It also tells its page the player's own place, which it
// takes from the rows or asks the server for.
class RankLayer : public engine::Node {
public:
    struct SelfRank {
        int rank = 0;
        std::int64_t score = 0;
        int count = 0;  // players on the board
    };

    // `rankDatas` must be sorted by rank.
    RankLayer(engine::Node& view, std::vector<wire::RankPlayerData> rankDatas, int rankCount,
              std::function<void(const SelfRank&)> setSelfRankData);

    // Fills the view, from the first place.
    void updateUI() const;

private:
    void GetSelfRank(const wire::SGetSelfRank& own) const;

    engine::Node& view;
    std::vector<wire::RankPlayerData> rankDatas;
    std::function<void(const SelfRank&)> updateSelfRankCellData;
};

// Shows a player's face, level and name, which look the same in the rows of the board and in the player's own row.
void showRankedPlayer(const LayoutMap& row, engine::Label& label, const std::string& name, int icon_id, int level);
