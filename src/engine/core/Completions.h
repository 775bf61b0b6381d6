#pragma once
#include <cstdint>
#include <functional>

namespace engine::Completions {

// Runs the callback on the main thread, in the completion step of a later frame than `askedIn`: the number
// that CurrentFrame() gave when the main thread asked for the result. Requests and device services answer
// through here. Callable from every thread.
void Post(std::function<void()> callback, uint64_t askedIn);
// The same for calls from the main thread: runs in the next frame's completion step at the earliest.
void Post(std::function<void()> callback);

uint64_t CurrentFrame();

// World calls these.
void BeginFrame();
void Run();
void Clear();

}  // namespace engine::Completions
