#include "play/Rewards.h"

#include "battle/cards/CardList.h"
#include "battle/story/LevelID.h"
#include "battle/story/Levels.h"
#include "battle/told/Occasion.h"
#include "play/Campaign.h"
#include "play/Progress.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <set>
#include <string>

namespace {

constexpr int GoldOfChallenge = 150;  // percent of the money that the level pays without a challenge

std::string MarkOf(const std::string& level, int card) { return level + "." + std::to_string(card); }

std::string MarkOf(const Occasion& where, const Json& reward) {
    return MarkOf(LevelID(where.Area, where.Level).Name(), int(reward["id"].Int()));
}

// Whether this level or challenge has given its rewards in an earlier playthrough of the story.
bool HasPaid(const Request& request, int area, const std::string& what) {
    return request.Player.Notes.Explored.contains(std::to_string(area) + "." + what);
}

}  // namespace

namespace Rewards {

bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward) {
    const auto& given = request.Player.Notes.Given;
    return reward["t"].Text() == "card" && given && given->contains(MarkOf(where, reward));
}

void NoteGiven(Profile& player, const Occasion& where, const Json& reward) {
    if (reward["t"].Text() != "card") return;
    if (!player.Notes.Given) player.Notes.Given.emplace();
    player.Notes.Given->insert(MarkOf(where, reward));
}

void TakeBackStory(Request& request) {
    Profile& player = request.Player;
    for (const auto& [id, card] : request.Game.Cards->All()) {
        if (!card.IsOfStory()) continue;
        if (const int copies = player.CountOf(id); copies > 0) player.AddCards(id, -copies);
        if (player.Notes.Given)
            std::erase_if(*player.Notes.Given, [end = "." + std::to_string(id)](const std::string& mark) {
                return mark.ends_with(end);
            });
    }
}

void TakeOver(Request& request) {
    Profile& player = request.Player;
    if (player.Notes.Given) return;
    std::set<std::string>& given = player.Notes.Given.emplace();
    for (const auto& [name, level] : request.Game.Levels->All()) {
        const LevelID id(name);
        const auto own = player.Areas.find(id.Area);
        const bool isPassed = own != player.Areas.end() && own->second.LevelsWon() >= id.Number;
        if (!isPassed && !Progress::HadWon(player, id.Area, id.Number)) continue;
        for (const int card : request.Game.Levels->CardsGivenIn(name)) {
            const CardList::Card* known = request.Game.Cards->Find(card);
            const bool hasHad = std::ranges::find(player.Won, card) != player.Won.end();
            if (player.CountOf(card) > 0 || (hasHad && known && !known->IsOfStory()))
                given.insert(MarkOf(name, card));
        }
    }
}

Json OfLevel(const Request& request, const Occasion& where, const Json& authored, const Progress& progress) {
    const bool hasPaid = HasPaid(request, where.Area, std::to_string(where.Level));
    Json due = Json::List();
    for (Json reward : authored.AsItems()) {
        const std::string kind = reward["t"].Text();
        // The player may own the hero already: older servers did not note which levels had given their
        // rewards.
        if (kind == "hero" && request.Player.Heroes.contains(int(reward["id"].Int()))) continue;
        const bool isMoney = kind != "card" && kind != "hero";
        const bool isWon = progress.HasWon || (hasPaid && !request.Game.Cards->IsOfStory(reward));
        if (isWon && !isMoney && !reward.Has("chest")) continue;
        if (isMoney && !where.Challenge.empty()) reward["v"] = reward["v"].Int() * GoldOfChallenge / 100;
        if (request.Player.Notes.IsPremium) reward.Remove("l");
        due.Add(std::move(reward));
    }
    return due;
}

Json OfArea(const Request& request, const Occasion& where, const Progress& progress) {
    const Json& area = *request.Game.Campaign->Find(where.Area);
    Json due = Json::List();
    if (progress.IsComplete && !progress.IsAgain)
        due = request.Game.Campaign->RewardsLeftIn(request.Player, area);
    if (progress.Challenge == Progress::Ending::Met && area.Has("challenge") &&
        !HasPaid(request, where.Area, where.Challenge))
        due.Add(area["challenge"]);
    return due;
}

}  // namespace Rewards
