#pragma once
#include "engine/core/Completions.h"

#include <chrono>
#include <thread>

// Runs frames until the condition holds; false if it does not hold within `seconds`.
template <class Condition>
bool RunFramesUntil(Condition condition, double seconds = 30) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        engine::Completions::BeginFrame();
        engine::Completions::Run();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

inline void RunFramesFor(double seconds) {
    RunFramesUntil([] { return false; }, seconds);
}
