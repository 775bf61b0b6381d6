#include "frame/Replies.h"

#include "accounts/Accounts.h"
#include "base/Call.h"
#include "base/Json.h"
#include "base/Secrets.h"

namespace {

// As long as its request could be sent once more.
constexpr std::int64_t KeptSeconds = Session::LongestWay;

// Between an order and a load that are both under way.
constexpr std::int64_t SideBySide = 3;
// Anybody may ask for one, and a void number is remembered.
constexpr std::size_t LongestNumber = 64;
constexpr const char* Never = "0";

// A digest of everything but the time of sending and the signature: a form can have megabytes.
std::string Essence(const Call& call) {
    std::string text = call.Page;
    for (const auto& values : {call.Values, call.Form})
        for (const auto& [key, value] : values)
            if (key != "ts" && key != "h") text.append("&").append(key).append("=").append(value);
    return Sha256(text);
}

}  // namespace

void Replies::Keep(int userID, const Call& call, const Json& reply, std::int64_t now) {
    auto& replies = _replies[userID];
    std::erase_if(replies, [&](const auto& entry) { return entry.second.Time + KeptSeconds < now; });
    // A refusal has changed nothing: the same request may succeed next time.
    replies[call.Text("netID")] = {Essence(call), reply.Print(), now, !reply.Has("error")};
}

std::string Replies::Tell(int userID, const std::string& number, std::int64_t now) {
    if (number.size() > LongestNumber) return Never;
    auto& replies = _replies[userID];
    std::erase_if(replies, [&](const auto& entry) { return entry.second.Time + KeptSeconds < now; });
    return replies.try_emplace(number, Reply{"", Never, now}).first->second.Body;
}

void Replies::NoteLoad(const Session& session, const Call& call) {
    if (call.Has("ts")) _loads[session.ID] = call.Int("ts");
}

std::optional<std::string> Replies::FindSettled(const Session& session, const Call& call,
                                                std::int64_t now) const {
    const auto load = _loads.find(session.ID);
    if (load != _loads.end() && call.Has("ts") && call.Int("ts") + SideBySide < load->second) return Never;
    return FindRepeated(session.UserID, call, now);
}

std::optional<std::string> Replies::FindRepeated(int userID, const Call& call, std::int64_t now) const {
    const auto replies = _replies.find(userID);
    if (replies == _replies.end()) return {};
    const auto reply = replies->second.find(call.Text("netID"));
    if (reply == replies->second.end()) return {};
    if (reply->second.Body == Never) return Never;
    if (!reply->second.MayRepeat) return {};
    if (reply->second.Time + KeptSeconds < now || reply->second.Request != Essence(call)) return {};
    return reply->second.Body;
}

void Replies::StartRun(int userID) {
    for (auto& [number, reply] : _replies[userID]) reply.MayRepeat = false;
}
