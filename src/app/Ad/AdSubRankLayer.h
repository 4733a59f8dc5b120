#pragma once

#include "app/LayoutMap.h"
#include "engine/ui/Widget.h"

namespace wire {
class SGetRankList;
}

// The bids for the next hour's advert, as they stood when the list came.
class AdSubRankLayer : public engine::Widget {
public:
    AdSubRankLayer();

private:
    void GetRankList(const wire::SGetRankList& list);
    void setSelfRankData(int rank, std::int64_t score, int count);

    const int RANK_ID;
    LayoutMap uimap;
};
