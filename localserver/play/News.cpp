#include "play/News.h"

#include "base/Json.h"

#include <charconv>
#include <chrono>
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

// Whether only countdowns have changed: each number by 0 or by the seconds that have passed.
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

// Numbers begin with the time in microseconds, above those of all earlier runs of the server.
News::News() {
    using namespace std::chrono;
    _last = duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
}

News::Player& News::Open(int userID) {
    Player& player = _players[userID];
    if (player.First == 0) player.First = player.Last = ++_last;
    return player;
}

void News::Grow(int userID, std::size_t bytes) {
    _purse.Put(userID, _purse.SizeOf(userID) + bytes);
    while (const auto oldest = _purse.TakeSurplus()) _players.erase(*oldest);
}

News::Number News::LastOf(int userID) { return Open(userID).Last; }

News::Number News::Tell(int userID, const std::string& name, const Json& value, std::int64_t now) {
    constexpr std::size_t OfSubject = 200;  // bytes of a subject besides its text
    Player& player = Open(userID);
    Subject& subject = player.Subjects[name];
    std::string text = value.Print();
    if (subject.Changed > 0 && IsSame(subject.Text, text, now - subject.Time)) return subject.Changed;
    const std::size_t before = subject.Changed == 0 ? 0 : subject.Text.size() + OfSubject;
    const std::size_t bytes = text.size() + OfSubject;
    const Number changed = player.Last = ++_last;
    subject = {std::move(text), now, changed};
    Grow(userID, bytes - before);
    return changed;
}

void News::Tell(int userID, Things things, const std::set<int>& changed) {
    constexpr std::size_t OfThing = 60;
    if (changed.empty()) return;
    Player& player = Open(userID);
    player.Last = ++_last;
    auto& known = player.Changed[things];
    const std::size_t before = known.size();
    for (const int id : changed) known[id] = player.Last;
    Grow(userID, (known.size() - before) * OfThing);
}

std::set<int> News::ChangedAfter(int userID, Things things, Number heard) {
    std::set<int> changed;
    for (const auto& [id, number] : Open(userID).Changed[things])
        if (number > heard) changed.insert(id);
    return changed;
}

News::Number News::HeardBy(int userID, const std::string& session, Number said) {
    Player& player = Open(userID);
    const Number heard = said > 0 ? said : player.Sent[session];
    return heard < player.First || heard > player.Last ? 0 : heard;
}

void News::NoteSent(int userID, const std::string& session, const Span& span) {
    Number& sent = Open(userID).Sent[session];
    if (span.After <= sent) sent = span.Last;
}

void News::Forget(int userID, const std::string& session) {
    if (const auto player = _players.find(userID); player != _players.end())
        player->second.Sent.erase(session);
}
