#pragma once
#include <cstdint>
#include <map>
#include <string>

struct Call;

// Who has typed wrong passwords lately. It holds up the guesser, and never the owner of the account: by the
// device, and by the network address, where a guesser may claim to be another device each time.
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
