#include "app/public/Handout.h"

#include <utility>

void Handout::tap(int prop_id) { give({prop_id, 1, true}); }

void Handout::countOff(int prop_id) {
    held.prop_id = prop_id;
    ++held.count;
}

int Handout::lift() {
    const Batch batch = std::exchange(held, {});
    if (batch.count) give(batch);
    return batch.count;
}

void Handout::give(Batch batch) {
    sent.push_back(batch);
    send(batch.prop_id, batch.count);
}

void Handout::answered() {
    if (!sent.empty()) sent.pop_front();
}

int Handout::given(int prop_id, Which which) const {
    int sum = held.prop_id == prop_id ? held.count : 0;
    for (const Batch& batch : sent)
        if (batch.prop_id == prop_id && (which == all || !batch.byTap)) sum += batch.count;
    return sum;
}
