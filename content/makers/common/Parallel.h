#pragma once

#include <functional>

namespace art {

// Calls work(0) to work(count - 1) on all cores. The first exception is thrown after all others have ended.
void InParallel(size_t count, const std::function<void(size_t)>& work);

}  // namespace art
