#include "play/Claims.h"

#include "battle/told/Fight.h"
#include "frame/World.h"
#include "people/ClanQuest.h"
#include "play/Decks.h"
#include "play/Events.h"
#include "play/Gauntlet.h"
#include "play/Gifts.h"
#include "play/Progress.h"
#include "play/Request.h"
#include "play/Veterans.h"
#include "play/Videos.h"
#include "war/Raids.h"

#include <algorithm>
#include <map>
#include <utility>

namespace {

// ---- rewards ----------------------------------------------------------------------------------------------

// Whoever joins takes a free place beside those who have fought. False when there is none.
bool TakeAlong(Profile& player, int hero, int deck) {
    const auto own = player.Decks.find(deck);
    if (own == player.Decks.end()) return false;
    Json heroes = Json::List();
    bool isPlaced = false;
    for (const Json& place : own->second["heroes"].AsItems())
        heroes.Add(place.Int() == 0 && !std::exchange(isPlaced, true) ? Json(hero) : place);
    own->second["heroes"] = heroes;
    player.ChangedDecks.insert(deck);
    return isPlaced;
}

// Kept apart until he has claimed them: to his client, what he has won is new only then.
Json CardsWon(const Profile& player, const std::map<int, Copies>& before) {
    Json won = Json::Object();
    for (const int id : player.ChangedCards) {
        const auto had = before.find(id);
        const int more = player.CountOf(id) - (had == before.end() ? 0 : had->second.Number);
        if (more > 0) won[std::to_string(id)] = more;
    }
    return won;
}

Json ShowCard(const CardList& cards, const Json& reward) {
    const int id = int(reward["id"].Int());
    const CardList::Card* card = cards.Find(id);
    const bool isResource = card && card->Type.starts_with("r");
    Json entry{{"t", isResource ? "res" : "card"}, {"d", cards.Record(id, {int(reward["n"].Int(1))})}};
    if (reward["l"].Int() == 1) entry.Merge({{"l", 1}, {"ad", 1}});
    return entry;
}

// Two cards are there to be turned over, a locked one last. What else was won lies open beside them.
void Arrange(Json& shown) {
    constexpr std::size_t FaceDown = 2;
    const Json cards = std::as_const(shown)["std"];
    if (cards.Size() <= FaceDown) return;
    Json turned = Json::List();
    for (std::size_t i = 0; i < cards.Size(); ++i) {
        Json card = cards.At(i);
        if (i == 0 || i + 1 == cards.Size()) {
            turned.Add(std::move(card));
        } else {
            card["t"] = "res";
            shown["res"].Add(std::move(card));
        }
    }
    shown["std"] = turned;
}

constexpr int GoldOfChallenge = 150;  // in hundredths of what there is without one

// What the story needs comes with each telling.
bool IsOfStory(const Request& request, const Json& reward) {
    const CardList::Card* card = request.Game.Cards.Find(int(reward["id"].Int()));
    return reward["t"].Text() == "card" && card && card->SubType == "qu";
}

bool HasPaid(const Request& request, int area, const std::string& what) {
    return request.Player.Notes.Explored.contains(std::to_string(area) + "." + what);
}

// Pays what was won, and returns it as the screens after the battle show it: "rws". Whoever joins the deck
// goes on with the party.
Json Pay(Request& request, const Occasion& where, const Json& rewards, bool hasWon, Json& party) {
    const Campaign& campaign = request.Game.Campaign;
    const bool hasPaid = HasPaid(request, where.Area, std::to_string(where.Level));
    Json shown = Json::Object();
    std::int64_t money = 0;
    for (Json reward : rewards.AsItems()) {
        const std::string kind = reward["t"].Text();
        const bool isMoney = kind != "card" && kind != "hero";
        // Cards and heroes of a level are won once, however often he walks its area.
        const bool isWon = hasWon || (hasPaid && !IsOfStory(request, reward));
        if (isWon && !isMoney && !reward.Has("chest")) continue;
        if (isMoney && !where.Challenge.empty()) reward["v"] = reward["v"].Int() * GoldOfChallenge / 100;
        if (request.Player.Notes.IsPremium) reward.Remove("l");
        if (reward["l"].Int() == 1)
            request.Player.Spoils["locked"] = reward;
        else
            campaign.Give(request.Player, reward);
        if (reward.Has("chest")) {
            const Json inside = campaign.Rewards(Json::List({reward}));
            shown["chests"].Add({{"m", reward["chest"]}, {"l", inside.At(0)}});
        } else if (isMoney) {
            money += kind == "gems" ? 0 : reward["v"].Int();
        } else if (kind == "hero") {
            if (TakeAlong(request.Player, int(reward["id"].Int()), where.Deck)) party.Add(reward["id"]);
            shown["hero"].Add({{"t", kind}, {"v", reward["id"]}});
        } else {
            Json card = ShowCard(request.Game.Cards, reward);
            shown[card["t"].Text() == "res" ? "res" : "std"].Add(std::move(card));
        }
    }
    if (money > 0) shown["main"] = {{"v", money}};
    Arrange(shown);
    return shown;
}

// ---- what is told -----------------------------------------------------------------------------------------

// Counts what quests want to know. Returns "qUpd" for the claim: while somebody still speaks, nobody wants to
// read of quests.
Json Count(Request& request, const std::vector<std::string>& deeds) {
    Json changed = Json::Object();
    for (const std::string& deed : deeds) {
        const Json counted = request.Player.Quests.Count(deed, 1, request.Now);
        for (const auto& [kind, quests] : counted["qs"].AsMembers())
            for (const Json& quest : quests.AsItems()) changed["qs"][kind].Add(quest);
    }
    if (const Json events = Events::Count(request, deeds); !events.IsNull()) changed["ev"] = events;
    return changed;
}

// What has changed is told with the claim: until then the player has not seen it.
void Withhold(Profile& player) {
    player.Spoils["news"] = {{"cards", Json::ListOf(std::exchange(player.ChangedCards, {}))},
                             {"heroes", Json::ListOf(std::exchange(player.ChangedHeroes, {}))},
                             {"decks", Json::ListOf(std::exchange(player.ChangedDecks, {}))},
                             {"areas", Json::ListOf(std::exchange(player.ChangedAreas, {}))},
                             {"gifts", Json::ListOf(std::exchange(player.ChangedGifts, {}))}};
    player.HasNews = false;
}

// What was won goes into the deck that has fought, but for his very first battle: after that he learns to add
// some himself.
void TakeIntoDeck(Request& request) {
    Json& spoils = request.Player.Spoils;
    const Json won = std::as_const(spoils)["won"];
    const auto own = request.Player.Decks.find(int(won["deck"].Int()));
    if (own == request.Player.Decks.end()) return;
    std::map<int, int> cards;
    for (const auto& [id, copies] : won["cards"].AsMembers()) cards[std::stoi(id)] = int(copies.Int());
    if (!FillDeck(own->second, cards, request.Game)) return;
    request.Player.ChangedDecks.insert(own->first);
    const Json& claim = std::as_const(spoils)["claim"];
    if (claim["next"]["action"].Text() == "level" && !claim.Has("conTitle"))
        spoils["claim"]["conTitle"] = "New cards are in your deck";
}

void TellNews(Request& request) {
    Profile& player = request.Player;
    TakeIntoDeck(request);
    player.Spoils.Remove("won");
    const Json& news = std::as_const(player.Spoils)["news"];
    for (const auto& [ids, key] : {std::pair(&player.ChangedCards, "cards"),
                                   {&player.ChangedHeroes, "heroes"},
                                   {&player.ChangedDecks, "decks"},
                                   {&player.ChangedAreas, "areas"},
                                   {&player.ChangedGifts, "gifts"}})
        for (const Json& id : news[key].AsItems()) ids->insert(int(id.Int()));
    player.HasNews = true;
    Claims::Tell(player);
}

// In a test he has drunk nothing, but his client thinks so.
void TellPotions(Profile& player, const Fight& fight) {
    for (const auto& [potion, left] : fight.Now().PilesOf(Side::Player).Potions)
        player.ChangedCards.insert(potion);
}

// A level without a fight: he is on the next one already, or back on the map.
Json GoOn(const Occasion& where, const Progress& progress) {
    Json last{{"next", progress.Told}};
    last.Merge(progress.IsComplete ? Json{{"leave", 1}} : Json{{"skip", 1}, {"gid", where.Battle}});
    return last;
}

// An area pays once.
Json RewardsOf(const Request& request, const Json& area, bool isAgain) {
    if (isAgain) return Json::List();
    if (!request.Player.Notes.Explored.contains(area["id"].Text())) return area["rewards"];
    Json rewards = Json::List();
    for (const Json& reward : area["rewards"].AsItems())
        if (IsOfStory(request, reward)) rewards.Add(reward);
    return rewards;
}

void Complete(Request& request, const Json& area, bool isAgain, std::vector<std::string>& deeds,
              Json& claim) {
    const Campaign& campaign = request.Game.Campaign;
    deeds.emplace_back("area");
    const Json rewards = RewardsOf(request, area, isAgain);
    if (rewards.Size() == 0) return;
    for (const Json& reward : rewards.AsItems()) campaign.Give(request.Player, reward);
    claim["rws"]["area"] = campaign.Rewards(rewards);
}

void EndChallenge(Request& request, const Json& area, const std::string& challenge, Progress::Ending ending,
                  Json& claim) {
    if (ending == Progress::Ending::None) return;
    const bool isMet = ending == Progress::Ending::Met;
    claim["conTitle"] = isMet ? "Challenge Completed!" : "Challenge Lost";
    const Json& prize = area["challenge"];
    if (!isMet || prize.IsNull() || HasPaid(request, int(area["id"].Int()), challenge)) return;
    request.Game.Campaign.Give(request.Player, prize);
    claim["rws"]["area"] = request.Game.Campaign.Rewards(Json::List({prize}));
}

// After a level without a fight nobody sees a summary: what is complete with it is paid into his inbox.
void CompleteInPassing(Request& request, const Json& area, const std::string& challenge,
                       const Progress& progress, Json& last) {
    Json rewards = RewardsOf(request, area, progress.IsAgain);
    if (progress.Challenge == Progress::Ending::Met && area.Has("challenge") &&
        !HasPaid(request, int(area["id"].Int()), challenge))
        rewards.Add(area["challenge"]);
    if (rewards.Size() > 0) {
        Gifts::Add(request, area["name"].Text() + " is explored.", rewards);
        request.Player.Notes.Messages.Add(
            {{"t", "area"},
             {"tl", area["name"]},
             {"txt", "It is explored. What it has brought lies in your rewards."}});
    }
    last["qUpd"] = Count(request, {"area"});
}

// Each is told once.
void AddTips(Request& request, Json& last) {
    constexpr std::int64_t OfDefeat = 2;
    const Json& tips = request.Game.Campaign.Tips();
    int& told = request.Player.Notes.Tips;
    const auto next = std::size_t(told), end = std::min(next + OfDefeat, tips.Size());
    for (std::size_t tip = next; tip < end; ++tip) last["tips"].Add(tips.At(tip));
    told = int(end);
}

// What a victory brings besides experience. "next" of the last element is told at once.
void Win(Request& request, const Fight& fight, const Veterans& veterans, const Json& rewards, Json& claim,
         Json& last) {
    const Occasion& where = fight.Where();
    const Campaign& campaign = request.Game.Campaign;
    std::vector<std::string> deeds{"win"};
    ++request.Player.Notes.Wins;
    if (veterans.NobodyFell()) claim["xpbNoDeath"] = {{"b", Veterans::BonusAllStanding}};
    if (!where.Challenge.empty())
        claim["xpb"] = Json::List({Json{{"b", Veterans::BonusOfChallenge}, {"d", "Challenge"}}});
    if (where.Defender > 0) {
        deeds.emplace_back("raid");
    } else {
        const Progress progress = Progress::After(request, fight, veterans);
        last["next"] = progress.Told;
        claim["next"] = {{"action", progress.IsComplete ? "area" : "level"}};
        claim["rws"] = Pay(request, where, rewards, progress.HasWon, claim["hIDs"]);
        for (const Json& joined : std::as_const(claim)["rws"]["hero"].AsItems())
            claim["conTitle"] = campaign.NameOf(int(joined["v"].Int())) + " has joined you";
        if (const Json score = Gauntlet::Score(request, fight, veterans, true); !score.IsNull()) {
            claim["plg"] = score;
            deeds.emplace_back("gauntlet");
        }
        if (where.Area == campaign.ClanArea())
            claim["conTitle"] = ClanQuest::Count(request, where.Area, where.Stakes);
        else if (progress.IsComplete)
            Complete(request, *campaign.Find(where.Area), progress.IsAgain, deeds, claim);
        EndChallenge(request, *campaign.Find(where.Area), where.Challenge, progress.Challenge, claim);
    }
    request.Player.Spoils["quests"] = Count(request, deeds);
}

}  // namespace

namespace Claims {

bool HasBeenGiven(const Request& request, const Occasion& where, const Json& reward) {
    const auto area = request.Player.Areas.find(where.Area);
    const bool isAgain = area != request.Player.Areas.end() && area->second["done"].Int() == 1;
    const bool hasPaid = HasPaid(request, where.Area, std::to_string(where.Level));
    return reward["t"].Text() == "card" && (isAgain || (hasPaid && !IsOfStory(request, reward)));
}

Json Settle(Request& request, const Fight& fight, Outcome outcome, const Json& rewards) {
    const Occasion& where = fight.Where();
    if (where.IsTest) {
        TellPotions(request.Player, fight);
        return {{"testGame", 1}};
    }
    Veterans veterans(request, fight);
    if (outcome == Outcome::Passed) {
        const Progress progress = Progress::After(request, fight, veterans);
        Json last = GoOn(where, progress);
        if (progress.IsComplete)
            CompleteInPassing(request, *request.Game.Campaign.Find(where.Area), where.Challenge, progress,
                              last);
        return last;
    }
    request.Player.Spoils = {{"battle", where.Battle}};
    const bool isLate = outcome == Outcome::Lost && where.ExpiresAt > 0 && request.Now >= where.ExpiresAt;
    Json last = isLate ? Json{{"title", "expire"}} : Json::Object();
    const std::map<int, Copies> before = request.Player.Cards;
    Json claim{{"hIDs", veterans.HeroIDs()}, {"sg", request.Player.Gold}, {"xp", veterans.Train(outcome)}};
    veterans.Wound();
    if (outcome == Outcome::Won) Win(request, fight, veterans, rewards, claim, last);
    if (outcome == Outcome::Lost) {
        AddTips(request, last);
        Gauntlet::Score(request, fight, veterans, false);
    }
    const bool isFirst = request.Game.Campaign.IsFirst(where.Area) && where.Level == 1;
    request.Player.Spoils["won"] = {{"cards", CardsWon(request.Player, before)},
                                    {"deck", isFirst ? 0 : where.Deck}};
    if (where.Defender > 0) Raids::Settle(request, where, outcome == Outcome::Won, claim);
    Gifts::AfterBattle(request);
    request.Player.Spoils["gained"] = request.Player.Gold - claim["sg"].Int();
    request.Player.Spoils["claim"] = claim;
    Withhold(request.Player);
    return last;
}

Json Claim(Request& request) {
    if (request.Text("t") == "reward") return Gifts::Claim(request);
    const Json& spoils = std::as_const(request.Player.Spoils);
    const bool isHere = !spoils["claim"].IsNull() && IsOpen(request.Player, request.Int("gameid"));
    if (request.Text("t") != "game" || !isHere) throw Refusal("CLAIM", "There is nothing to claim.");
    TellNews(request);
    Json claim = spoils["claim"];
    // The loot is counted onto what he has now: he may have been in the shop since.
    if (spoils.Has("gained")) claim["sg"] = request.Player.Gold - spoils["gained"].Int();
    claim["title"] = std::as_const(request.Player.Battle)["scene"]["question"]["title"].Text();
    return {{"claim", claim}, {"qUpd", spoils["quests"]}, {"ads", Videos::Section(request)}};
}

bool AreWithheld(const Profile& player) {
    return player.Spoils.Has("news") && player.Spoils["told"].Int() == 0;
}

void Tell(Profile& player) {
    if (player.Spoils.Has("news")) player.Spoils["told"] = 1;
}

bool AreUnseen(const Profile& player) { return player.Spoils.Has("won"); }

bool IsOpen(const Profile& player, int battle) { return player.Spoils["battle"].Int(-1) == battle; }

Json LockedCard(const Profile& player, int battle) {
    return IsOpen(player, battle) ? player.Spoils["locked"] : Json();
}

bool OpenCard(Request& request, int battle) {
    const Json card = LockedCard(request.Player, battle);
    if (card.IsNull()) return false;
    request.Game.Campaign.Give(request.Player, card);
    Json& spoils = request.Player.Spoils;
    spoils.Remove("locked");
    Videos::NoteOpened(request.Player, battle);
    // Whoever asks once more for what he has won sees it open.
    Json shown = Json::List();
    for (Json entry : std::as_const(spoils)["claim"]["rws"]["std"].AsItems()) {
        for (const char* mark : {"l", "ad"}) entry.Remove(mark);
        shown.Add(std::move(entry));
    }
    spoils["claim"]["rws"]["std"] = shown;
    return true;
}

void GiveUp(Request& request, const Fight& fight) {
    const Occasion& where = fight.Where();
    if (where.IsTest) TellPotions(request.Player, fight);
    if (fight.Ended() == Outcome::None && !where.IsTest) {
        Veterans(request, fight).Wound();
        Json unseen = Json::Object();
        if (where.Defender > 0) {
            Occasion givenUp = where;
            givenUp.Stakes["givenUp"] = 1;
            Raids::Settle(request, givenUp, false, unseen);
        }
    }
    Close(request);
}

Profile BeforeClaim(Profile player) {
    for (const auto& [card, copies] : std::as_const(player.Spoils)["won"]["cards"].AsMembers()) {
        const auto own = player.Cards.find(std::stoi(card));
        if (own == player.Cards.end()) continue;
        Copies& known = own->second;
        known.Number -= int(copies.Int());
        known.Upgraded = std::min(known.Upgraded, known.Number);
        if (known.Number <= 0) player.Cards.erase(own);
    }
    return player;
}

void Close(Request& request) {
    Profile& player = request.Player;
    if (AreUnseen(player)) TellNews(request);
    player.Battle = {};
    for (const char* seen : {"claim", "news", "quests"}) player.Spoils.Remove(seen);
    player.HasNews = true;
}

}  // namespace Claims
