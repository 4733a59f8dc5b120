#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "app/LayoutMap.h"
#include "engine/scene/Node.h"
#include "league.pb.h"

// The board of the business contest, listed in a scroll view. It finds the player's own place for the page that holds
// it: among its rows, or else by asking the server.
class RankLayer : public engine::Node {
public:
    struct SelfRank {
        int rank = 0;
        std::int64_t score = 0;
        int count = 0;  // players on the board
    };

    // The rows come sorted by rank.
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

// Face, level and name: the same in the board's rows and in the player's own.
void showRankedPlayer(const LayoutMap& row, engine::Label& label, const std::string& name, int icon_id, int level);
