/*
 * Works out which rewards are due and puts them into the profile. OfLevel, LeftIn and OfArea only
 * choose, while Give changes the profile. Two kinds of marks prevent paying twice: Given names the
 * cards that a level has given, and Explored tells what was paid in earlier playthroughs.
 * TakeBackStory removes story cards with their marks, and TakeOver creates the marks for a profile
 * that has none.
 */
#include "play/Rewards.h"

#include "battle/Reward.h"
#include "battle/cards/CardList.h"
#include "battle/story/LevelID.h"
#include "battle/story/Levels.h"
#include "battle/told/Occasion.h"
#include "play/Areas.h"
#include "play/Packs.h"
#include "play/Progress.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

namespace {

constexpr int GoldOfChallenge = 150;  // percent of the money that the level pays without a challenge

// Card 17 gives the level's name followed by ".17". TakeBackStory relies on the card standing
// last.
std::string MarkOf(const std::string& level, int card) { return level + "." + std::to_string(card); }

std::string MarkOf(const Occasion& where, int card) {
    return MarkOf(LevelID(where.Area, where.Level).Name(), card);
}

// Whether this level or challenge has given its rewards in an earlier playthrough of the story.
bool HasPaid(const Request& request, int area, const std::string& what) {
    // Area 4 with level 2 is looked up as "4.2", and with the challenge "swift" as "4.swift". The
    // area alone, "4", stands for its own rewards in LeftIn.
    return request.Player.Notes.Explored.contains(std::to_string(area) + "." + what);
}

// A new hero starts level with the least experienced one: beside heroes with 300 and 120
// experience he gets 120 and that hero's level. The first hero of all starts at level 1. A hero
// the player already has is left unchanged.
void AddHero(Profile& player, int id) {
    if (player.Heroes.contains(id)) return;
    const auto least =
        std::ranges::min_element(player.Heroes, {}, [](const auto& hero) { return hero.second.Experience; });
    HeroProgress hero{.Level = 1};
    if (least != player.Heroes.end())
        hero = {.Level = least->second.Level, .Experience = least->second.Experience};
    player.Hero(id) = std::move(hero);
}

// Some packs of gifts list the cards that are in them. In all others the cards are drawn.
Json OpenPack(Request& request, const Json& pack) {
    // Listed contents go through Give one by one, so a pack may hold another pack. Each is also
    // noted as dealt, which Give does not do itself.
    if (!pack.Has("inside")) return Packs::Open(request, pack["tt"].Text());
    for (const Json& inside : pack["inside"].AsItems()) {
        Rewards::Give(request, inside);
        Packs::NoteDealt(request, inside);
    }
    return pack["inside"];
}

}  // namespace

namespace Rewards {

// Only packs and crates return something, namely their contents. Give does not check whether the
// reward was given before; that is up to the caller.
Json Give(Request& request, const Json& authored) {
    const Reward reward(authored);
    switch (reward.Is) {
        case Reward::Kind::Card:
            request.Player.AddCards(reward.ID, reward.Number);
            break;
        case Reward::Kind::Hero:
            AddHero(request.Player, reward.ID);
            break;
        case Reward::Kind::Gold:
        case Reward::Kind::Gems:
        case Reward::Kind::WarTokens:
            // The code must be one that AddMoney knows, because it books unknown kinds as gold.
            request.Player.AddMoney(CodeOf(reward.Is), reward.Number);
            break;
        case Reward::Kind::Pack:
            return OpenPack(request, authored);
        case Reward::Kind::Crate:
            return Packs::OpenCrate(request, authored);
        case Reward::Kind::None:
            break;
    }
    return {};
}

bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward) {
    const auto& given = request.Player.Notes.Given;
    const int card = Reward(reward).Card();
    // Rewards without a card have the number 0 and are never remembered, so they always count as
    // not given.
    return card != 0 && given && given->contains(MarkOf(where, card));
}

// Creates the set if it is missing. TakeOver does nothing once the set exists, so it has to run on
// an old profile before the first reward is noted.
void NoteGiven(Profile& player, const Occasion& where, const Json& reward) {
    const int card = Reward(reward).Card();
    if (card == 0) return;
    if (!player.Notes.Given) player.Notes.Given.emplace();
    player.Notes.Given->insert(MarkOf(where, card));
}

void TakeBackStory(Request& request) {
    Profile& player = request.Player;
    for (const auto& [id, card] : request.Game.Cards->All()) {
        if (!card.IsOfStory()) continue;
        // Without copies AddCards is not called, since it would create an entry and mark the card
        // as changed.
        if (const int copies = player.CountOf(id); copies > 0) player.AddCards(id, -copies);
        // The dot keeps card 7 from matching the mark of card 17.
        if (player.Notes.Given)
            std::erase_if(*player.Notes.Given, [end = "." + std::to_string(id)](const std::string& mark) {
                return mark.ends_with(end);
            });
    }
}

void TakeOver(Request& request) {
    Profile& player = request.Player;
    // The set exists after the first run, even if it stays empty, so the work is done once for
    // each profile.
    if (player.Notes.Given) return;
    std::set<std::string>& given = player.Notes.Given.emplace();
    for (const auto& [name, level] : request.Game.Levels->All()) {
        const LevelID id(name);
        const auto own = player.Areas.find(id.Area);
        // A level counts if the present progress reaches it or if it was won before.
        const bool isPassed = own != player.Areas.end() && own->second.LevelsWon() >= id.Number;
        if (!isPassed && !Progress::HadWon(player, id.Area, id.Number)) continue;
        for (const int card : request.Game.Levels->CardsGivenIn(name)) {
            const CardList::Card* known = request.Game.Cards->Find(card);
            const bool hasHad = std::ranges::find(player.Won, card) != player.Won.end();
            // A card that the player still owns counts as given. One that he won but no longer has
            // counts only if it is known and not of the story; a lost story card stays unmarked,
            // so that the level can give it again.
            if (player.CountOf(card) > 0 || (hasHad && known && !known->IsOfStory()))
                given.insert(MarkOf(name, card));
        }
    }
}

// Each reward is copied, so the changes to amounts and keys do not touch the authored level.
Json OfLevel(const Request& request, const Occasion& where, const Json& authored, const Progress& progress) {
    const bool hasPaid = HasPaid(request, where.Area, std::to_string(where.Level));
    Json due = Json::List();
    for (Json reward : authored.AsItems()) {
        const Reward own(reward);
        // The player may own the hero already: older servers did not note which levels had given their
        // rewards.
        if (own.Is == Reward::Kind::Hero && request.Player.Heroes.contains(own.ID)) continue;
        // What was paid in an earlier playthrough stays paid, except for story cards, which are
        // due again. A level won before in this playthrough pays none of its cards again.
        const bool isWon = progress.HasWon || (hasPaid && !request.Game.Cards->IsOfStory(reward));
        // Money and rewards with "chest" are due for every victory.
        if (isWon && !own.IsMoney() && !reward.Has("chest")) continue;
        // Whole numbers, rounded down: 40 becomes 60, and 25 becomes 37.
        if (own.IsMoney() && !where.Challenge.empty()) reward["v"] = own.Number * GoldOfChallenge / 100;
        if (request.Player.Notes.IsPremium) reward.Remove("l");
        due.Add(std::move(reward));
    }
    return due;
}

Json LeftIn(const Profile& player, const Area& area, const CardList& cards) {
    const Json& rewards = area.Authored["rewards"];
    // Clan areas, and areas not yet paid in an earlier playthrough, offer everything. Otherwise
    // only the story cards are left.
    if (area.Is == Area::Kind::Clan || !player.Notes.Explored.contains(std::to_string(area.ID)))
        return rewards;
    Json::Items left = rewards.AsItems();
    std::erase_if(left, [&](const Json& reward) { return !cards.IsOfStory(reward); });
    return left;
}

Json OfArea(const Request& request, const Occasion& where, const Progress& progress) {
    const Area& area = request.Game.Areas->Find(where.Area);
    Json due = Json::List();
    // The area's rewards are due only for the victory that first completes it in this playthrough.
    if (progress.IsComplete && !progress.IsAgain) due = LeftIn(request.Player, area, *request.Game.Cards);
    // The challenge pays on its own condition, so it can be met when the area is played again, but
    // not if an earlier playthrough has paid for it.
    if (progress.Challenge == Progress::Ending::Met && area.Authored.Has("challenge") &&
        !HasPaid(request, where.Area, where.Challenge))
        due.Add(area.Authored["challenge"]);
    return due;
}

}  // namespace Rewards
