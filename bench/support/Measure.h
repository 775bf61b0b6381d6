#pragma once
#include <functional>
#include <string>

namespace bench {

struct Options {
    int Rounds = 30;
    double Goal = 0;                  // the largest ratio that is good enough; 0: none is set
    std::function<void()> ClearUp{};  // after `ours`, not measured
};

// One line "name: ratio": how long `ours` takes, in times of `other`. Both run by turns and the best time of
// each counts, so that a busy machine disturbs little.
void PrintRatio(const std::string& name, const std::function<void()>& ours,
                const std::function<void()>& other, const Options& options = {});

// The line alone, for what is measured in another way.
void Print(const std::string& name, double ratio, double goal);

// A measurement that the program runs: static const bench::Measurement name([] { ... });
// An argument of the program runs only those whose name holds it.
class Measurement {
  public:
    Measurement(std::string name, std::function<void()> run);
    static int RunAll(const std::string& part);
};

}  // namespace bench
