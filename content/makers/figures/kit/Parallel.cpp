/*
 * Runs numbered work on many threads, and marks each worker as alone so that a nested InParallel
 * becomes a plain loop.
 */
#include "figures/kit/Parallel.h"

#include "common/Parallel.h"

namespace {
thread_local bool alone = false;
}

Alone::Alone() : _before(alone) { alone = true; }
Alone::~Alone() { alone = _before; }

void InParallel(int count, const std::function<void(int)>& work) {
    if (alone) {
        for (int i = 0; i < count; ++i) work(i);
        return;
    }
    art::InParallel(size_t(count), [&](size_t i) {
        Alone only;
        work(int(i));
    });
}
