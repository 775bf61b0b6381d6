#pragma once
#include <functional>
#include <string>

namespace bench {

// One line "name: ratio": how long `ours` takes, in times of `other`. Both run by turns and the best time of
// each counts, so that a busy machine disturbs little. What clears up after `ours` is not measured.
void PrintRatio(const std::string& name, const std::function<void()>& ours,
                const std::function<void()>& other, int rounds = 30,
                const std::function<void()>& clearUp = {});

// A measurement that the program runs: static const bench::Measurement name([] { ... });
// An argument of the program runs only those whose name holds it.
class Measurement {
  public:
    Measurement(std::string name, std::function<void()> run);
    static int RunAll(const std::string& part);
};

}  // namespace bench
