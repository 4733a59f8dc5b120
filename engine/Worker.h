#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// Does work beside the game, one task after another, in a thread of its own.
class Worker {
public:
    // The key names the task's object.
    void add(const void* key, std::function<void()> task);
    // Puts a task that still waits in front of all others.
    void hurry(const void* key);
    // Drops what waits, and returns when the running task has ended.
    void stop();
    ~Worker() { stop(); }

private:
    struct Task {
        const void* key;
        std::function<void()> run;
    };
    void work(const std::stop_token& stopped);

    std::mutex mutex;
    std::condition_variable_any added;
    std::deque<Task> tasks;
    std::jthread thread;  // started with the first task
};

}  // namespace engine
