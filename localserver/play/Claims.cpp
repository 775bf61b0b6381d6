#include "play/Claims.h"

#include "battle/cards/CardList.h"
#include "battle/told/Fight.h"
#include "play/Areas.h"
#include "play/Campaign.h"
#include "play/DeckLessons.h"
#include "play/Decks.h"
#include "play/Gauntlet.h"
#include "play/Gifts.h"
#include "play/Info.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/Veterans.h"
#include "play/Victory.h"
#include "play/Videos.h"
#include "play/World.h"
#include "war/Raids.h"

#include <algorithm>
#include <utility>

namespace {

// The cards that the battle has brought. They are stored apart, as clients show them as new only after the
// claim.
std::map<int, int> CardsWon(const Profile& player, const std::map<int, Copies>& before) {
    std::map<int, int> won;
    for (const int id : player.ChangedCards) {
        const auto had = before.find(id);
        const int more = player.CountOf(id) - (had == before.end() ? 0 : had->second.Number);
        if (more > 0) won[id] = more;
    }
    return won;
}

// Hides all changes of the profile from the client until the player claims his rewards.
void Withhold(Profile& player) {
    player.Spoils.Changed =
        Spoils::Changes{std::exchange(player.ChangedCards, {}), std::exchange(player.ChangedHeroes, {}),
                        std::exchange(player.ChangedDecks, {}), std::exchange(player.ChangedAreas, {}),
                        std::exchange(player.ChangedGifts, {})};
    player.HasNews = false;
}

// Adds cards that were won to the deck that has fought, until it has as many cards as a deck needs. After the
// very first battle no cards are added, as a tutorial shows the player how to do it.
void TakeIntoDeck(Request& request, const Spoils::Won& won) {
    const auto own = request.Player.Decks.find(won.Deck);
    // The player may have cleared the party since.
    if (own == request.Player.Decks.end() || !own->second.IsValid) return;
    if (!FillDeck(own->second, won.Cards, request.Game)) return;
    request.Player.ChangedDecks.insert(own->first);
    Json& summary = request.Player.Spoils.Summary;
    // The summary gets no title about new cards if there is gear: the client tells the player to put it on.
    const bool hasGear = std::ranges::any_of(won.Cards, [&](const auto& entry) {
        const CardList::Card* card = request.Game.Cards->Find(entry.first);
        return card && card->IsWorn();
    });
    if (std::as_const(summary)["next"]["action"].Text() == "level" && !summary.Has("conTitle") && !hasGear &&
        !DeckLessons::AreDue(request))
        summary["conTitle"] = "New cards are in your deck";
}

void TellNews(Request& request) {
    Profile& player = request.Player;
    // Taken out first: while the deck is filled, the cards no longer count as unclaimed.
    if (const auto won = std::exchange(player.Spoils.Unclaimed, {})) TakeIntoDeck(request, *won);
    Spoils::Changes changed = player.Spoils.Changed.value_or(Spoils::Changes{});
    player.ChangedCards.merge(changed.Cards);
    player.ChangedHeroes.merge(changed.Heroes);
    player.ChangedDecks.merge(changed.Decks);
    player.ChangedAreas.merge(changed.Areas);
    player.ChangedGifts.merge(changed.Gifts);
    player.HasNews = true;
    Claims::Tell(player);
}

// In a test no potions are used up, but the client has counted them: sends their numbers again.
void TellPotions(Profile& player, const Fight& fight) {
    for (const auto& [potion, left] : fight.Now().PilesOf(Side::Player).Potions)
        player.ChangedCards.insert(potion);
}

// Adds the next two tips; each is shown once.
void AddTips(Request& request, Json& last) {
    constexpr std::int64_t OfDefeat = 2;
    const Json& tips = request.Game.Campaign->Tips();
    int& told = request.Player.Notes.Tips;
    const auto next = std::size_t(told), end = std::min(next + OfDefeat, tips.Size());
    for (std::size_t tip = next; tip < end; ++tip) last["tips"].Add(tips.At(tip));
    told = int(end);
}

}  // namespace

namespace Claims {

Json Settle(Request& request, const Fight& fight, Outcome outcome, const Json& rewards) {
    const Occasion& where = fight.Where();
    Profile& player = request.Player;
    if (where.IsTest) {
        TellPotions(player, fight);
        return {{"testGame", 1}};
    }
    Veterans veterans(request, fight);
    if (outcome == Outcome::Passed) return Victory::Pass(request, fight, veterans);
    Spoils& spoils = player.Spoils = {};
    spoils.Battle = where.Battle;
    const bool isLate = outcome == Outcome::Lost && where.ExpiresAt > 0 && request.Now >= where.ExpiresAt;
    Json last = isLate ? Json{{"title", "expire"}} : Json::Object();
    const std::map<int, Copies> before = player.Cards;
    const int gold = player.Gold;
    Json summary{{"hIDs", veterans.HeroIDs()}, {"sg", gold}, {"xp", veterans.Train(outcome)}};
    veterans.Wound();
    if (outcome == Outcome::Won) {
        Victory::Settle(request, fight, veterans, rewards, summary, last);
    } else {
        AddTips(request, last);
        if (where.Area > 0)
            summary["next"] = {{"action", "area"}};  // to the map, from where the player can try again
        Gauntlet::Score(request, fight, veterans, false);
    }
    const bool isFirst = request.Game.Areas->Find(where.Area).IsFirst() && where.Level == 1;
    spoils.Unclaimed = {.Deck = isFirst ? 0 : where.Deck, .Cards = CardsWon(player, before)};
    if (where.Defender > 0) Raids::Settle(request, where, outcome == Outcome::Won, summary);
    Gifts::AfterBattle(request);
    spoils.Gold = player.Gold - gold;
    spoils.Summary = std::move(summary);
    Withhold(player);
    return last;
}

Json Claim(Request& request) {
    if (request.Text("t") == "reward") return Gifts::Claim(request);
    const Spoils& spoils = request.Player.Spoils;
    const bool isHere = !spoils.Summary.IsNull() && AreOf(request.Player, request.Int("gameid"));
    if (request.Text("t") != "game" || !isHere) throw Refusal("CLAIM", "There is nothing to claim.");
    TellNews(request);
    Json claim = spoils.Summary;
    // The client counts from "sg" up to the player's present gold. He may have spent some since the battle.
    claim["sg"] = std::max<std::int64_t>(request.Player.Gold - spoils.Gold, 0);
    claim["title"] = std::as_const(request.Player.Battle)["scene"]["question"]["title"].Text();
    Json reply{{"claim", claim},
               {"qUpd", Victory::CountOf(request, spoils.Deeds)},
               {"ads", Videos::Section(request)}};
    // The menu shows how much the player has explored.
    if (claim["next"]["action"].Text() == "area") reply["user"] = Info::User(request);
    return reply;
}

bool AreWithheld(const Profile& player) { return player.Spoils.IsOpen() && !player.Spoils.IsTold; }

void Tell(Profile& player) { player.Spoils.IsTold = player.Spoils.IsOpen(); }

bool AreOf(const Profile& player, int battle) { return battle > 0 && player.Spoils.Battle == battle; }

Json LockedCard(const Profile& player, int battle) {
    return AreOf(player, battle) ? player.Spoils.LockedCard : Json();
}

bool OpenCard(Request& request, int battle) {
    const Json card = LockedCard(request.Player, battle);
    if (card.IsNull()) return false;
    Rewards::Give(request, card);
    Spoils& spoils = request.Player.Spoils;
    spoils.LockedCard = {};
    Videos::NoteOpened(request.Player, battle);
    // A repeated claim shows the card unlocked.
    Json shown = Json::List();
    for (Json entry : std::as_const(spoils.Summary)["rws"]["std"].AsItems()) {
        for (const char* mark : {"l", "ad"}) entry.Remove(mark);
        shown.Add(std::move(entry));
    }
    spoils.Summary["rws"]["std"] = shown;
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
    if (!player.Spoils.Unclaimed) return player;
    for (const auto& [card, copies] : player.Spoils.Unclaimed->Cards) {
        const auto own = player.Cards.find(card);
        if (own == player.Cards.end()) continue;
        Copies& known = own->second;
        known.Number -= copies;
        known.Upgraded = std::min(known.Upgraded, known.Number);
        if (known.Number <= 0) player.Cards.erase(own);
    }
    return player;
}

void Close(Request& request) {
    Profile& player = request.Player;
    Spoils& spoils = player.Spoils;
    if (spoils.Unclaimed) TellNews(request);
    player.Battle = {};
    spoils.Summary = {};
    spoils.Deeds.clear();
    spoils.Changed.reset();
    spoils.IsTold = false;
    player.HasNews = true;
}

}  // namespace Claims
