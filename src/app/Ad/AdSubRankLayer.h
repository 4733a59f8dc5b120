#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

namespace wire {
class SGetRankList;
}

// The ranking of the bids for the next hour's advert, as the server last sent it.
class AdSubRankLayer : public engine::Widget {
public:
    AdSubRankLayer();

private:
    void GetRankList(const wire::SGetRankList& list);
    void setSelfRankData(int rank, std::int64_t score, int count);

    const int RANK_ID;
    LayoutMap uimap;
};
