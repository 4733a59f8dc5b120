#include "engine/Worker.h"

#include <SDL_thread.h>

#include <algorithm>

namespace engine {

void Worker::add(const void* key, std::function<void()> task) {
    {
        const std::lock_guard lock(mutex);
        tasks.push_back({key, std::move(task)});
    }
    if (!thread.joinable()) thread = std::jthread([this](const std::stop_token& stopped) { work(stopped); });
    added.notify_one();
}

void Worker::hurry(const void* key) {
    const std::lock_guard lock(mutex);
    const auto found = std::find_if(tasks.begin(), tasks.end(), [&](const Task& task) { return task.key == key; });
    if (found != tasks.end()) std::rotate(tasks.begin(), found, found + 1);
}

void Worker::stop() {
    thread = {};  // asks it to stop, and waits
    tasks.clear();
}

void Worker::work(const std::stop_token& stopped) {
    std::unique_lock lock(mutex);
    while (added.wait(lock, stopped, [this] { return !tasks.empty(); }) && !stopped.stop_requested()) {
        const Task task = std::move(tasks.front());
        tasks.pop_front();
        lock.unlock();
        task.run();
        lock.lock();
    }
    SDL_TLSCleanup();  // SDL frees its data about a thread by itself only if it has started that thread
}

}  // namespace engine
