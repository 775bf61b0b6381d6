#include "play/Rewards.h"

#include "battle/told/Occasion.h"
#include "frame/World.h"
#include "play/Progress.h"
#include "play/Request.h"

#include <string>

namespace {

constexpr int GoldOfChallenge = 150;  // in hundredths of what there is without one

bool IsOfStory(const Request& request, const Json& reward) {
    const CardList::Card* card = request.Game.Cards.Find(int(reward["id"].Int()));
    return reward["t"].Text() == "card" && card && card->SubType == "qu";
}

// Before he began the story anew: the area itself, or one of its levels or challenges.
bool HasPaid(const Request& request, int area, const std::string& what = {}) {
    return request.Player.Notes.Explored.contains(std::to_string(area) + (what.empty() ? "" : "." + what));
}

}  // namespace

namespace Rewards {

bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward) {
    const auto area = request.Player.Areas.find(where.Area);
    const bool isAgain = area != request.Player.Areas.end() && area->second["done"].Int() == 1;
    const bool hasPaid = HasPaid(request, where.Area, std::to_string(where.Level));
    return reward["t"].Text() == "card" && (isAgain || (hasPaid && !IsOfStory(request, reward)));
}

Json OfLevel(const Request& request, const Occasion& where, const Json& authored, const Progress& progress) {
    const bool hasPaid = HasPaid(request, where.Area, std::to_string(where.Level));
    Json due = Json::List();
    for (Json reward : authored.AsItems()) {
        const std::string kind = reward["t"].Text();
        const bool isMoney = kind != "card" && kind != "hero";
        const bool isWon = progress.HasWon || (hasPaid && !IsOfStory(request, reward));
        if (isWon && !isMoney && !reward.Has("chest")) continue;
        if (isMoney && !where.Challenge.empty()) reward["v"] = reward["v"].Int() * GoldOfChallenge / 100;
        if (request.Player.Notes.IsPremium) reward.Remove("l");
        due.Add(std::move(reward));
    }
    return due;
}

Json OfArea(const Request& request, const Occasion& where, const Progress& progress) {
    const Json& area = *request.Game.Campaign.Find(where.Area);
    Json due = Json::List();
    if (progress.IsComplete && !progress.IsAgain)
        for (const Json& reward : area["rewards"].AsItems())
            if (!HasPaid(request, where.Area) || IsOfStory(request, reward)) due.Add(reward);
    if (progress.Challenge == Progress::Ending::Met && area.Has("challenge") &&
        !HasPaid(request, where.Area, where.Challenge))
        due.Add(area["challenge"]);
    return due;
}

}  // namespace Rewards
