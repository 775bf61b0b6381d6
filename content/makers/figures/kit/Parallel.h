#pragma once

#include <functional>

// Runs work(0) to work(count - 1) on all cores, or on as many as --jobs allows.
void InParallel(int count, const std::function<void(int)>& work);
void SetJobs(int jobs);
