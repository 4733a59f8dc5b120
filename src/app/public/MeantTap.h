#pragma once

#include <cstdint>
#include <functional>

#include "app/Shared.h"
#include "engine/Object.h"
#include "engine/scene/Dispatcher.h"

// Like `onTap`, for a button that spends, or leads to another screen, without a question in between, and for one of
// many that ask it: the next may lie under the "yes". `offer` is its row or price, where that may change under the
// finger:
//
//     onMeantTap(cell["Button_exchange"], [row] { exchange(row); }, row.Id);
void onMeantTap(engine::Node& button, std::function<void()> callback, std::int64_t offer = 0);

// A finger that taps again at once means what it met before, whatever has come under it meanwhile: another button, the
// next row, a new price. Once it has rested for a glance, it means what it meets.
class MeantTapModule {
public:
    static constexpr double glance = 0.4;  // seconds

    MeantTapModule();
    ~MeantTapModule();
    MeantTapModule(const MeantTapModule&) = delete;
    MeantTapModule& operator=(const MeantTapModule&) = delete;

    // Asked by the button that has just been tapped.
    bool isMeant(engine::Node& button, std::int64_t offer = 0);

private:
    void tapped(engine::Vec2 point);

    engine::Dispatcher::ListenerRef listener;
    double time = -glance;  // of the last tap
    engine::Vec2 place, placeBefore;
    bool again = false;  // the last tap followed the one before at once
    engine::Weak<engine::Node> met;
    std::int64_t offered = 0;
};
inline Shared<MeantTapModule> MeantTap;
