#include "play/News.h"

#include "base/Json.h"

#include <charconv>
#include <cstdlib>
#include <string_view>

namespace {

std::int64_t TakeNumber(std::string_view& text) {
    std::int64_t number = 0;
    const char* end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
    text.remove_prefix(std::size_t(end - text.data()));
    return number;
}

bool StartsWithNumber(std::string_view text) { return !text.empty() && text[0] >= '0' && text[0] <= '9'; }

// Whether nothing but the clock has changed these numbers. One that has come to its end by another way is
// found out a minute later, since what was told keeps its time.
bool IsSame(std::string_view before, std::string_view now, std::int64_t seconds) {
    while (!before.empty() && !now.empty()) {
        if (StartsWithNumber(before) && StartsWithNumber(now)) {
            const std::int64_t gone = std::abs(TakeNumber(before) - TakeNumber(now));
            if (gone != 0 && gone != seconds) return false;
        } else if (before[0] != now[0]) {
            return false;
        } else {
            before.remove_prefix(1);
            now.remove_prefix(1);
        }
    }
    return before.empty() && now.empty();
}

}  // namespace

void News::Start(const std::string& session, std::int64_t now) {
    constexpr std::int64_t Hour = 3600;
    // Whoever comes back after that hears everything again.
    std::erase_if(_games, [&](const auto& game) { return game.second.Asked + Hour < now; });
    _games[session] = {.Asked = now};
}

void News::Tell(const std::string& session, const std::string& subject, const Json& value, std::int64_t now) {
    _games[session].Subjects[subject] = {value.Print(), now, true};
}

bool News::Changes(const std::string& session, const std::string& subject, const Json& value,
                   std::int64_t now) {
    Game& game = _games[session];
    game.Asked = now;
    Told& told = game.Subjects[subject];
    std::string text = value.Print();
    const bool isSame = IsSame(told.Text, text, now - told.Time);
    if (isSame && told.IsHeard) return false;
    told = {std::move(text), now, isSame};
    return true;
}
