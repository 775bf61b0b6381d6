#pragma once
#include <cstdint>
#include <map>
#include <string>

struct Call;

// Who has typed wrong passwords lately. It holds up the guesser, and never the one whose account he is after:
// by his device, and by the network address at which he may call himself another device each time.
class Guesses {
  public:
    bool MayGo(const Call& guesser) const;
    void NoteWrong(const Call& guesser);

  private:
    struct Wrong {
        std::int64_t Since = 0;
        int Times = 0;
    };
    int Count(const std::string& guesser) const;

    std::map<std::string, Wrong> _wrong{};
};
