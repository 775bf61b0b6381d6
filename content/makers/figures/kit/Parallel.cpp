#include "figures/kit/Parallel.h"

#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace {
thread_local bool inside = false;
}  // namespace

Alone::Alone() : _before(inside) { inside = true; }
Alone::~Alone() { inside = _before; }

void InParallel(int count, const std::function<void(int)>& work) {
    int jobs = std::min(count, int(std::thread::hardware_concurrency()));
    if (jobs <= 1 || inside) {
        for (int i = 0; i < count; i++) work(i);
        return;
    }
    std::atomic<int> next = 0;
    std::exception_ptr fault;
    std::mutex lock;
    std::vector<std::thread> threads;
    for (int t = 0; t < jobs; t++)
        threads.emplace_back([&] {
            inside = true;
            try {
                for (int i = next++; i < count; i = next++) work(i);
            } catch (...) {
                std::lock_guard guard(lock);
                fault = std::current_exception();
            }
        });
    for (std::thread& thread : threads) thread.join();
    if (fault) std::rethrow_exception(fault);
}
