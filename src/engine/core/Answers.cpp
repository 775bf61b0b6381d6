#include "engine/core/Answers.h"

#include "engine/core/Clock.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <set>

namespace engine::Answers {
namespace {

constexpr double LongestWait = 10;

std::mutex lock;
std::condition_variable ended;
std::multiset<double> asked;  // the device times, in seconds, at which the awaited answers were asked for

// Seconds until the latest of the awaited answers is given up; 0 without any.
double SecondsLeft() { return asked.empty() ? 0 : *asked.rbegin() + LongestWait - Clock::DeviceSeconds(); }

}  // namespace

std::shared_ptr<void> Await() {
    const std::lock_guard guard(lock);
    const auto one = asked.insert(Clock::DeviceSeconds());
    return {nullptr, [one](void*) {
                const std::lock_guard last(lock);
                asked.erase(one);
                ended.notify_all();
            }};
}

bool AreUnderWay() {
    const std::lock_guard guard(lock);
    return SecondsLeft() > 0;
}

void WaitForAll() {
    std::unique_lock guard(lock);
    for (double left = SecondsLeft(); left > 0; left = SecondsLeft())
        ended.wait_for(guard, std::chrono::duration<double>(left));
}

}  // namespace engine::Answers
