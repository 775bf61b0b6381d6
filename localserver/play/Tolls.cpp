#include "play/Tolls.h"

#include "base/Calendar.h"
#include "base/Call.h"
#include "battle/cards/CardList.h"
#include "play/Areas.h"
#include "play/HeroList.h"
#include "play/World.h"
#include "state/Profile.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Day;

// Whether the player has won a level of the area, but not all: he has paid already.
bool IsOnHisWay(const Profile& profile, const Area& area) {
    const int won = profile.ProgressIn(area.ID).LevelsWon();
    return won > 0 && won < area.Levels;
}

int TriesToday(const Profile& profile, const Area& area, std::int64_t now) {
    return profile.ProgressIn(area.ID).Tries.On(Day.NumberAt(now));
}

// The toll is paid once for the whole area: a player who has lost its first battle does not pay again.
int TollOf(const Profile& profile, const Area& area) {
    const AreaProgress& own = profile.ProgressIn(area.ID);
    return own.HasPaidToll && own.LevelsWon() < area.Levels ? 0 : area.Toll;
}

// "in 5 hours": the time until the next span begins.
std::string In(const Calendar::Span& span, std::int64_t now) {
    const std::int64_t left = span.Left(now), hours = (left + Calendar::Hour - 1) / Calendar::Hour;
    return hours == 1 ? "within the hour" : "in " + std::to_string(hours) + " hours";
}

// The span of days in which the area is open, except for the last 12 hours.
Calendar::Span OpeningOf(const Area& area) { return {area.Days * Day.Length}; }

}  // namespace

namespace Tolls {

std::int64_t SecondsOpen(const Area& area, std::int64_t now) {
    constexpr std::int64_t Closed = Day.Length / 2;
    return std::max<std::int64_t>(OpeningOf(area).Left(now) - Closed, 0);
}

Json Entry(const Profile& profile, const Area& area, std::int64_t now) {
    Json entry;
    if (IsOnHisWay(profile, area)) return entry;
    if (area.Tries) entry["attempts"] = Json::List({TriesToday(profile, area, now), *area.Tries});
    if (const int toll = TollOf(profile, area); toll > 0) entry["gemcost"] = toll;
    return entry;
}

std::string WhyClosed(const Profile& profile, const Area& area, std::int64_t now) {
    if (area.Days > 0 && SecondsOpen(area, now) == 0)
        return "This area is closed. It opens again " + In(OpeningOf(area), now) + ".";
    if (!area.Tries || IsOnHisWay(profile, area) || TriesToday(profile, area, now) < *area.Tries) return {};
    return "You have used your " + std::to_string(*area.Tries) + " tries for today. You get new ones " +
           In(Day, now) + ".";
}

std::string WhatHeLacks(const Profile& profile, const Area& area) {
    int best = 0;
    for (const auto& [id, hero] : profile.Heroes) best = std::max(best, hero.Level);
    if (best >= area.Level) return {};
    return "You need a hero of level " + std::to_string(area.Level) + "; your best is level " +
           std::to_string(best) + ". Battles and some potions bring experience.";
}

void Ask(Profile& profile, const Area& area, std::int64_t now) {
    if (const std::string why = WhyClosed(profile, area, now); !why.empty())
        throw Refusal(area.Days > 0 ? "Closed" : "Enough for today", why);
    if (profile.Gems < TollOf(profile, area)) throw Refusal("MONEY", "You cannot afford this.");
    profile.Areas[area.ID].OwesToll = true;
}

void Take(Profile& profile, const Area& area, std::int64_t now) {
    const auto own = profile.Areas.find(area.ID);
    if (own == profile.Areas.end() || !std::exchange(own->second.OwesToll, false)) return;
    profile.ChangedAreas.insert(area.ID);
    if (area.Tries) own->second.Tries.Add(Day.NumberAt(now));
    const int toll = TollOf(profile, area);
    if (toll == 0) return;
    own->second.HasPaidToll = true;
    // The player may have spent gems since he was asked.
    profile.AddMoney("gems", -std::min(toll, profile.Gems));
}

void Check(const World& world, const Profile& profile, const Area& area, int deck,
           const std::string& challenge) {
    const PlayerDeck& own = profile.Decks.at(deck);
    const auto heroes = std::ranges::count_if(own.Heroes, [](int hero) { return hero != 0; });
    if (challenge == "alone" && heroes > 1)
        throw Refusal("One hero only",
                      "This challenge is for a hero who fights alone. Choose a party with one hero in it.");
    if (area.Hero > 0 && std::ranges::find(own.Heroes, area.Hero) == own.Heroes.end())
        throw Refusal("Hero Required",
                      "You need " + world.Heroes->NameOf(area.Hero) + " in your party to enter.");
    if (const Json& least = area.Authored["deck"]["t"]; own.Cards.Sum() < least.Int())
        throw Refusal("The deck is too small", "Your deck needs at least " + least.Text() + " cards.");
    // The first battle is open without the card: it shows the player what he will need.
    if (area.Card == 0 || profile.CountOf(area.Card) > 0 || Areas::NextLevel(profile, area) == 1) return;
    const CardList::Card& card = *world.Cards->Find(area.Card);
    throw Refusal("Card Required", "To enter you need: " + card.Values["name"].Text() + "." +
                                       (card.IsFound() ? " You can make one in the Workshop." : ""));
}

}  // namespace Tolls
