#include "play/News.h"

#include "base/Json.h"

#include <charconv>
#include <cstdlib>
#include <string_view>
#include <utility>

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

void News::Forget(const std::string& session) {
    _games.erase(session);
    _purse.Remove(session);
}

std::size_t News::SizeOf(const Told& told) {
    constexpr std::size_t OfSubject = 200;  // with its name
    return told.Time == 0 ? 0 : told.Text.size() + OfSubject;
}

void News::Keep(const std::string& session, Told& told, Told now) {
    _purse.Put(session, _purse.SizeOf(session) - SizeOf(told) + SizeOf(now));
    told = std::move(now);
    while (const auto oldest = _purse.TakeSurplus()) _games.erase(*oldest);
}

void News::Tell(const std::string& session, const std::string& subject, const Json& value, std::int64_t now) {
    Keep(session, _games[session][subject], {value.Print(), now, true});
}

bool News::Changes(const std::string& session, const std::string& subject, const Json& value,
                   std::int64_t now) {
    Told& told = _games[session][subject];
    std::string text = value.Print();
    const bool isSame = IsSame(told.Text, text, now - told.Time), isNews = !isSame || !told.IsHeard;
    Keep(session, told, isNews ? Told{std::move(text), now, isSame} : told);
    return isNews;
}
