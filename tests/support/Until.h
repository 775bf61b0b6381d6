#pragma once
#include "engine/core/Answers.h"
#include "engine/core/Clock.h"
#include "engine/core/World.h"

#include <chrono>
#include <thread>

// Runs frames until the condition is true, for something that another thread or program does. False if it is
// not true after 3,000 frames and 30 seconds. The client's clock stands still while an answer is under way.
template <class Condition>
bool Until(Condition condition, double secondsOfFrame = 0.05) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    for (int frames = 0; !condition(); ++frames) {
        if (frames > 3000 && std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        engine::Answers::WaitForAll();
        engine::World::Instance().Frame(secondsOfFrame);
    }
    return true;
}

// Runs frames for so many seconds of the client's clock.
inline void Live(double seconds) {
    for (const double end = engine::Clock::UnscaledTime() + seconds; engine::Clock::UnscaledTime() < end;) {
        engine::Answers::WaitForAll();
        engine::World::Instance().Frame(0.1);
    }
}
