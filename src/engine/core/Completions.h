#pragma once
#include <cstdint>
#include <functional>

namespace engine::Completions {

// Runs the callback on the main thread in a frame's completion step, after its routines, and never in the
// frame in which it was asked for. Requests and device services answer through here. Callable from every
// thread. `askedIn` is the frame in which the main thread asked (CurrentFrame()).
void Post(std::function<void()> callback, uint64_t askedIn);
// The same for calls from the main thread: runs in the next frame's completion step at the earliest.
void Post(std::function<void()> callback);

uint64_t CurrentFrame();

// The frame loop calls these.
void BeginFrame();
void Run();
void Clear();

}  // namespace engine::Completions
