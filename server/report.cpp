#include "server/report.h"

#include <algorithm>
#include <chrono>
#include <deque>
#include <iostream>
#include <mutex>

namespace {

using Clock = std::chrono::steady_clock;

constexpr auto toldFor = std::chrono::minutes(10);
constexpr std::size_t mostRemembered = 100;

struct Told {
    std::string line;
    Clock::time_point at;
};
std::deque<Told> lately;
std::mutex mutex;

}  // namespace

void report(const std::string& line) {
    const std::lock_guard lock(mutex);
    while (!lately.empty() && Clock::now() - lately.front().at > toldFor) lately.pop_front();
    if (std::ranges::count(lately, line, &Told::line) > 0) return;
    lately.push_back({line, Clock::now()});
    if (lately.size() > mostRemembered) lately.pop_front();
    std::cerr.clear();  // the disk with the log may have been full
    std::cerr << line + '\n';
}
