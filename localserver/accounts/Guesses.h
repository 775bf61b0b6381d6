#pragma once
#include <cstdint>
#include <map>
#include <string>

struct Call;

// Counts wrong passwords of the last minute by device, and also by network address, as a guesser may claim to
// be another device each time. Not by account: a guesser could lock its player out.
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
