/*
 * Gathers callbacks from all threads under one lock and runs those that were asked for before the
 * current frame. BeginFrame has to come before Run, or the requests of the last frame stay
 * waiting.
 */
#include "engine/core/Completions.h"

#include "engine/core/Log.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace engine::Completions {
namespace {

struct Entry {
    std::function<void()> Callback{};
    uint64_t AskedIn = 0;
};
std::mutex lock;
std::vector<Entry> entries;
std::atomic<uint64_t> frame{1};

}  // namespace

void Post(std::function<void()> callback, uint64_t askedIn) {
    const std::lock_guard guard(lock);
    entries.push_back({std::move(callback), askedIn});
}

void Post(std::function<void()> callback) { Post(std::move(callback), frame); }

uint64_t CurrentFrame() { return frame; }

void BeginFrame() { ++frame; }

void Run() {
    std::vector<Entry> due;
    {
        const std::lock_guard guard(lock);
        std::vector<Entry> later;
        // Both lists keep the order of posting.
        for (Entry& entry : entries) (entry.AskedIn < frame ? due : later).push_back(std::move(entry));
        entries = std::move(later);
    }
    // Runs without the lock, since a callback may call Post, which would otherwise block on it.
    for (const Entry& entry : due) Guard("a completion", entry.Callback);
}

void Clear() {
    // Declared before the guard and so destroyed after it: destructors of captured values run
    // unlocked.
    std::vector<Entry> dropped;
    const std::lock_guard guard(lock);
    dropped.swap(entries);
}

}  // namespace engine::Completions
