/*
 * Keeps the list of measurements, runs those that are asked for and prints their ratios.
 * Measurement objects enter themselves in the list when they are constructed, and RunAll later
 * walks through it. The trial flag is shared by all: it must be set before the run, since it cuts
 * repetitions to one and silences the printing.
 */
#include "support/Measure.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <limits>
#include <utility>
#include <vector>

namespace bench {
namespace {

double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

bool isTrial = false;

// The list is created on first use, because static Measurement objects in other files may be
// constructed before the statics of this one.
auto& Measurements() {
    static std::vector<std::pair<std::string, std::function<void()>>> measurements;
    return measurements;
}

}  // namespace

void BeginTrial() { isTrial = true; }
bool IsTrial() { return isTrial; }
int Times(int count) { return isTrial ? 1 : count; }

void Print(const std::string& name, double ratio, double goal) {
    if (isTrial) return;
    std::printf("%s: %.2f", name.c_str(), ratio);
    if (goal > 0) std::printf(" (%s: at most %.4g)", ratio <= goal ? "good" : "MISSED", goal);
    std::puts("");
    std::fflush(stdout);
}

void PrintRatio(const std::string& name, const std::function<void()>& ours,
                const std::function<void()>& other, const Options& options) {
    double bestOurs = std::numeric_limits<double>::max();
    double bestOther = bestOurs;
    // The two sides alternate within a round, and ClearUp runs outside both timings. Best times of
    // 6 ms and 5 ms print as 1.20.
    for (int i = 0; i < Times(options.Rounds); ++i) {
        bestOther = std::min(bestOther, Seconds(other));
        bestOurs = std::min(bestOurs, Seconds(ours));
        if (options.ClearUp) options.ClearUp();
    }
    Print(name, bestOurs / bestOther, options.Goal);
}

Measurement::Measurement(std::string name, std::function<void()> run) {
    Measurements().emplace_back(std::move(name), std::move(run));
}

// An empty part is found in every name and so runs everything. The result is 0 when no name
// matches.
int Measurement::RunAll(const std::string& part) {
    int count = 0;
    for (const auto& [name, run] : Measurements()) {
        if (name.find(part) == std::string::npos) continue;
        run();
        ++count;
    }
    return count;
}

}  // namespace bench
