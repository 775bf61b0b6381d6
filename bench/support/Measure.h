#pragma once
#include <functional>
#include <string>

namespace bench {

// A trial only shows that the measurements run: each does the least that it can, and prints no ratio.
void BeginTrial();
bool IsTrial();
int Times(int count);  // how often to repeat something: once in a trial

struct Options {
    int Rounds = 30;
    double Goal = 0;                  // the largest ratio that is good enough; 0: none is set
    std::function<void()> ClearUp{};  // called after `ours`, and not measured
};

// One line "name: ratio": how long `ours` takes, in times of `other`. Both run by turns and the best time of
// each counts, so that a busy machine disturbs little.
void PrintRatio(const std::string& name, const std::function<void()>& ours,
                const std::function<void()>& other, const Options& options = {});

// Prints the line alone, for a ratio that was measured in another way.
void Print(const std::string& name, double ratio, double goal);

// A measurement that the program runs:
//     static const bench::Measurement name("name", [] { ... });
// With an argument the program runs only the measurements whose names contain it. With --once before that, it
// only tries them.
class Measurement {
  public:
    Measurement(std::string name, std::function<void()> run);
    static int RunAll(const std::string& part);
};

}  // namespace bench
