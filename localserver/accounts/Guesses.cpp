#include "accounts/Guesses.h"

#include "base/Call.h"

#include <chrono>

namespace {

constexpr int MostOfDevice = 10, MostOfAddress = 30;
constexpr std::int64_t Time = 60;  // seconds from the first wrong password until all are forgotten

// Not the time of day: if that is set back, a device that has guessed wrong would wait longer than a minute.
std::int64_t Now() {
    using namespace std::chrono;
    return duration_cast<seconds>(steady_clock::now().time_since_epoch()).count();
}

std::string DeviceOf(const Call& guesser) { return guesser.Peer + " " + guesser.Text("devid"); }

}  // namespace

int Guesses::Count(const std::string& guesser) const {
    const auto wrong = _wrong.find(guesser);
    return wrong == _wrong.end() || wrong->second.Since + Time < Now() ? 0 : wrong->second.Times;
}

bool Guesses::MayGo(const Call& guesser) const {
    return Count(DeviceOf(guesser)) < MostOfDevice && Count(guesser.Peer) < MostOfAddress;
}

void Guesses::NoteWrong(const Call& guesser) {
    const std::int64_t now = Now();
    std::erase_if(_wrong, [&](const auto& entry) { return entry.second.Since + Time < now; });
    for (const std::string& who : {DeviceOf(guesser), guesser.Peer})
        ++_wrong.try_emplace(who, Wrong{now}).first->second.Times;
}
