#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace art {

// Makes files on all cores, and only those whose recipe or maker has changed since the last build.
class Workshop {
  public:
    // The file `ledger` lists what was made from what. Its paths start at its own folder, so that nothing is
    // made again after that folder was moved. A change in `all`, such as the maker's own program, makes
    // everything again.
    Workshop(std::filesystem::path ledger, const std::string& all);

    // The file is made by `make` whenever `recipe` differs from the last time, or the file is gone.
    void Add(std::filesystem::path file, const std::string& recipe, std::function<std::string()> make);
    // True when something was made. Throws with a list of what failed, after all the rest has been made.
    bool Run();
    // Deletes files that an earlier build has made and this one does not want.
    void SweepOld();

  private:
    struct Job {
        std::filesystem::path File{};
        uint64_t Recipe = 0;
        std::function<std::string()> Make{};
    };

    void Write() const;

    std::filesystem::path _ledger;
    uint64_t _all = 0;
    std::map<std::string, uint64_t> _made{};
    std::map<std::string, uint64_t> _wanted{};
    std::vector<Job> _jobs{};
};

}  // namespace art
