#include "play/Daily.h"

#include "base/Calendar.h"
#include "play/Campaign.h"
#include "play/Packs.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Day;

constexpr int DaysOfStreak = 5;
constexpr const char* LoginEvent = "l";
constexpr const char* GemsEvent = "gems";
constexpr const char *LoginMessage = "dailyLogin", *GemsMessage = "gemsTime";

bool WaitsForClaim(const LoginStreak& login) { return login.Days == DaysOfStreak && !login.IsClaimed; }

// The message of the daily login, with the reward of the fifth day: once a day, but from the fifth day on
// again until the player has claimed the reward.
Json Login(Request& request) {
    const std::int64_t today = Day.NumberAt(request.Now);
    LoginStreak& login = request.Player.Notes.Login;
    if (!WaitsForClaim(login)) {
        // Today is counted already, or the clock was set back over midnight: the streak stays as it is.
        if (login.Day >= today) return {};
        login.Days = login.Day == today - 1 && login.Days < DaysOfStreak ? login.Days + 1 : 1;
        login.Day = today;
        login.IsClaimed = false;
    }
    const Json reward = request.Game.Campaign->Rewards(Json::List({request.Game.Campaign->GiftOfLogin()}));
    const std::string left = std::to_string(DaysOfStreak - login.Days);
    return {{"t", LoginMessage}, {"txt", Json{{"rws", {{left, reward.At(0)}}}}.Print()}};
}

// Whether the player has bought daily gems, and not claimed today's.
bool HasGems(const Request& request) {
    return Daily::PaymentsLeft(request) > 0 &&
           request.Player.Notes.DailyGems.Day != Day.NumberAt(request.Now);
}

Json Gems(const Request& request) {
    const Json text{{"claim", {{"id", GemsEvent}}},
                    {"rws", {{"v", request.Player.Notes.DailyGems.Gems}}},
                    {"tl", Daily::PaymentsLeft(request)}};
    return {{"t", GemsMessage}, {"txt", text.Print()}};
}

}  // namespace

namespace Daily {

std::int64_t PaymentsLeft(const Request& request) {
    const DailyGems& gems = request.Player.Notes.DailyGems;
    // Older servers have stored the time at which the daily gems end.
    const std::int64_t seconds = std::max<std::int64_t>(gems.OlderEnd - request.Now, 0);
    return gems.Left.value_or((seconds + Day.Length - 1) / Day.Length);
}

void Greet(Request& request) {
    Notes& notes = request.Player.Notes;
    // Before his first battle the player gets no message, but the day counts for his streak.
    if (Json login = Login(request); notes.Battles > 0 && !login.IsNull()) {
        notes.Withdraw(LoginMessage);
        notes.Messages.Add(std::move(login));
    }
    notes.Withdraw(GemsMessage);
    if (HasGems(request)) notes.Messages.Add(Gems(request));
}

Json Messages(Request& request) {
    Notes& notes = request.Player.Notes;
    Json::Items messages = std::as_const(notes.Messages).AsItems();
    std::erase_if(messages, [heard = request.Int("msid")](const Json& message) {
        return message.Has("id") && message["id"].Int() <= heard;
    });
    // Devices confirm all messages up to the last number that they know, even if this server has started with
    // an empty folder since. New messages get higher numbers, as each is at least the time.
    for (Json& message : messages)
        if (!message.Has("id")) message["id"] = notes.Told = std::max(notes.Told + 1, request.Now);
    notes.Messages = messages.empty() ? Json() : Json(messages);
    return messages;
}

Json Claim(Request& request) {
    Notes& notes = request.Player.Notes;
    const std::string event = request.Text("teid");
    if (request.Text("do") == "claim" && event == GemsEvent && HasGems(request)) {
        notes.DailyGems.Left = PaymentsLeft(request) - 1;
        notes.DailyGems.Day = Day.NumberAt(request.Now);
        request.Player.AddMoney("gems", notes.DailyGems.Gems);
        notes.Withdraw(GemsMessage);
        return Json::Object();
    }
    if (request.Text("do") != "claim" || event != LoginEvent || !WaitsForClaim(notes.Login))
        throw Refusal("CLAIM", "There is nothing to claim.");
    notes.Login.IsClaimed = true;
    notes.Withdraw(LoginMessage);
    const Json goods = Packs::OpenCrate(request, request.Game.Campaign->GiftOfLogin());
    return {{"claim", {{"ris", request.Game.Campaign->Rewards(goods)}}}};
}

}  // namespace Daily
