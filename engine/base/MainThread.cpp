#include "engine/base/MainThread.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

namespace {
std::mutex lock;
std::vector<std::function<void()>> tasks;
std::atomic<std::thread::id> mainThread;
}  // namespace

void runOnMainThread(std::function<void()> task) {
    std::lock_guard guard(lock);
    tasks.push_back(std::move(task));
}

void claimMainThread() { mainThread = std::this_thread::get_id(); }

bool isMainThread() { return mainThread.load() == std::this_thread::get_id(); }

void runMainThreadTasks() {
    std::vector<std::function<void()>> due;
    {
        std::lock_guard guard(lock);
        due.swap(tasks);
    }
    for (auto& task : due) task();
}

}  // namespace engine
