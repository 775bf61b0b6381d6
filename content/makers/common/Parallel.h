#pragma once

#include <functional>

namespace art {

// Calls work(0) to work(count - 1) on all cores. Passes on the first exception when all calls have ended.
void InParallel(size_t count, const std::function<void(size_t)>& work);

}  // namespace art
