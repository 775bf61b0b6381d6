#include "frame/Replies.h"

#include "accounts/Accounts.h"
#include "base/Call.h"
#include "base/Json.h"
#include "base/Secrets.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <vector>

namespace {

// Replies are kept for as long as a request may be repeated.
constexpr std::int64_t KeptSeconds = Session::LongestWay;
// A player's last replies are kept for longer: no newer ones come while he has no connection.
constexpr std::size_t LastOnes = 10, BytesOfLastOnes = 200'000;
// The limits for each player's replies of a minute: more than any client needs.
constexpr std::size_t MostReplies = 300, MostBytes = 2'000'000;
constexpr std::ptrdiff_t MostVoid = 100;

// The most seconds between an order and a load that are sent side by side.
constexpr std::int64_t SideBySide = 3;
// `NoReply` is kept in place of a reply for an order that must not be carried out any more. For clients "0"
// only means that there is no reply. `Never` promises that the order was not and will not be carried out;
// only this server says it.
constexpr const char *NoReply = "0", *Never = "never";

// A digest of everything but the time of sending and the signature: forms can be long.
std::string Essence(const Call& call) {
    std::string text = call.Page;
    for (const auto& values : {call.Values, call.Form})
        for (const auto& [key, value] : values)
            if (key != "ts" && key != "h") text.append("&").append(key).append("=").append(value);
    return Sha256(text);
}

}  // namespace

void Replies::Forget(int userID, std::int64_t now) {
    OfPlayer& replies = _replies[userID];
    std::vector<decltype(replies.ByNumber)::iterator> known;
    for (auto entry = replies.ByNumber.begin(); entry != replies.ByNumber.end();) {
        const bool isVoid = entry->second.Body == NoReply;
        if (!isVoid) known.push_back(entry);
        const bool isOver = isVoid && entry->second.Time + KeptSeconds < now;
        entry = isOver ? replies.ByNumber.erase(entry) : std::next(entry);
    }
    std::ranges::stable_sort(known, std::greater(), [](const auto& entry) { return entry->second.Time; });
    std::size_t place = 0, bytes = 0;
    for (const auto& entry : known) {
        const Reply& reply = entry->second;
        bytes += reply.Body.size();
        const bool isOfNow =
            reply.Time + KeptSeconds >= now && place < MostReplies && (place == 0 || bytes <= MostBytes);
        if (isOfNow || (place < LastOnes && bytes <= BytesOfLastOnes))
            ++place;
        else
            Drop(userID, std::string(entry->first));
    }
}

void Replies::Drop(int userID, const std::string& number) {
    _purse.Remove({userID, number});
    OfPlayer& replies = _replies[userID];
    const auto reply = replies.ByNumber.find(number);
    if (reply == replies.ByNumber.end()) return;
    replies.Forgotten = std::max(replies.Forgotten, reply->second.Time);
    replies.ByNumber.erase(reply);
}

void Replies::ForgetSilent(std::int64_t now) {
    if (now < _nextLook) return;
    _nextLook = now + KeptSeconds;
    for (const auto& [userID, replies] : _replies) Forget(userID, now);
    // A load this old is no longer needed: requests sent before it are refused by their age.
    std::erase_if(_loads, [&](const auto& load) { return load.second.Came + 2 * KeptSeconds < now; });
}

void Replies::Keep(int userID, const Call& call, const Json& reply, std::int64_t now) {
    const std::string number = call.Text("netID");
    // A refusal has changed nothing: the same request may succeed next time.
    const Reply& kept =
        _replies[userID].ByNumber[number] = {Essence(call), reply.Print(), now, !reply.Has("error")};
    _purse.Put({userID, number}, kept.Request.size() + kept.Body.size());
    while (const auto oldest = _purse.TakeSurplus()) Drop(oldest->first, oldest->second);
    Forget(userID, now);
    ForgetSilent(now);
}

std::string Replies::Tell(int userID, const std::string& number, std::int64_t now, std::optional<int> age) {
    if (number.empty()) return NoReply;
    Forget(userID, now);
    OfPlayer& replies = _replies[userID];
    const auto isVoid = [](const auto& entry) { return entry.second.Body == NoReply; };
    if (!replies.ByNumber.contains(number) && std::ranges::count_if(replies.ByNumber, isVoid) >= MostVoid)
        return NoReply;  // only a stranger asks for so many replies in the player's name
    const std::string known =
        replies.ByNumber.try_emplace(number, Reply{"", NoReply, now}).first->second.Body;
    if (known != NoReply || !age) return known;
    // An order may have been carried out if it left before the server started, or before the newest reply
    // that was deleted.
    return now - *age >= _start && now - *age > replies.Forgotten ? Never : NoReply;
}

void Replies::NoteLoad(const Session& session, const Call& call, std::int64_t now) {
    if (call.Has("ts")) _loads[session.ID] = {call.Int("ts"), now};
}

std::optional<std::string> Replies::FindSettled(const Session& session, const Call& call,
                                                std::int64_t now) const {
    const auto load = _loads.find(session.ID);
    const bool isOfItsClock = call.Has("ts") && !call.Has("st");
    if (load != _loads.end() && isOfItsClock && call.Int("ts") + SideBySide < load->second.Signed)
        return NoReply;
    return FindRepeated(session.UserID, call, now);
}

std::optional<std::string> Replies::FindRepeated(int userID, const Call& call, std::int64_t now) const {
    const auto replies = _replies.find(userID);
    if (replies == _replies.end()) return {};
    const auto reply = replies->second.ByNumber.find(call.Text("netID"));
    if (reply == replies->second.ByNumber.end()) return {};
    if (reply->second.Body == NoReply) return NoReply;
    if (!reply->second.MayRepeat) return {};
    if (reply->second.Time + KeptSeconds < now || reply->second.Request != Essence(call)) return {};
    return reply->second.Body;
}

void Replies::StartRun(int userID) {
    for (auto& [number, reply] : _replies[userID].ByNumber) reply.MayRepeat = false;
}
