#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// Runs tasks one after another in a thread of its own, while the game goes on.
class Worker {
public:
    // `key` is the object that the task is for; hurry() finds the task by it.
    void add(const void* key, std::function<void()> task);
    // Puts a task that still waits in front of all others.
    void hurry(const void* key);
    // Drops all waiting tasks, and returns when the running task has ended.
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
