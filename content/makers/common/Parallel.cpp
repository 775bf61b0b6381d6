/*
 * Runs a counted job on several threads, which take the next free index from a shared atomic
 * counter until none is left.
 */
#include "common/Parallel.h"

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace art {

void InParallel(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::exception_ptr failure;
    const auto run = [&] {
        for (size_t i = next++; i < count; i = next++) {
            try {
                work(i);
            } catch (...) {
                const std::lock_guard lock(mutex);
                if (!failure) failure = std::current_exception();
            }
        }
    };
    {
        // The jthreads join as this block ends, so failure can be read without the lock, and the
        // captured locals outlive the threads.
        std::vector<std::jthread> threads;
        const size_t cores = std::max(1u, std::thread::hardware_concurrency());
        for (size_t i = 0; i < std::min(cores, count); ++i) threads.emplace_back(run);
    }
    if (failure) std::rethrow_exception(failure);
}

}  // namespace art
