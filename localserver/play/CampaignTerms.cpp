// The conditions for entering an area: opening times, tries, toll, heroes and cards.
#include "base/Calendar.h"
#include "base/Call.h"
#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "play/HeroList.h"

#include <algorithm>
#include <utility>

namespace {

using Calendar::Day, Calendar::Week;

// True only between the first win and the last: with 5 levels, for 1 to 4 won. With none or all
// won, tries and toll apply as for a newcomer.
bool IsOnHisWay(const Profile& profile, int area, int levels) {
    const auto own = profile.Areas.find(area);
    if (own == profile.Areas.end()) return false;
    const int won = own->second.LevelsWon();
    return won > 0 && won < levels;
}

// Tries are kept with the number of their day, so a new day starts at 0 without any reset.
int TriesToday(const Profile& profile, int area, std::int64_t now) {
    const auto own = profile.Areas.find(area);
    return own == profile.Areas.end() ? 0 : own->second.Tries.On(Day.NumberAt(now));
}

// The toll is paid once for the whole area: a player who has lost its first battle does not pay again.
int TollOf(const Profile& profile, const Json& authored) {
    const auto own = profile.Areas.find(int(authored["id"].Int()));
    // A payment holds only until all levels are won. With 5 levels, a player who has paid owes
    // nothing at 0 to 4 wins, and the full toll again at 5.
    const bool hasPaid = own != profile.Areas.end() && own->second.HasPaidToll &&
                         own->second.LevelsWon() < authored["levels"].Int(1);
    return hasPaid ? 0 : int(authored["toll"].Int());
}

// "in 5 hours": the time until the next span begins.
std::string In(const Calendar::Span& span, std::int64_t now) {
    // Rounded up to whole hours: one second more than an hour reads "in 2 hours", exactly one hour
    // "within the hour".
    const std::int64_t left = span.Left(now), hours = (left + Calendar::Hour - 1) / Calendar::Hour;
    return hours == 1 ? "within the hour" : "in " + std::to_string(hours) + " hours";
}

// The span of days in which the area is open, except for the last 12 hours.
Calendar::Span OpeningOf(const Json& authored) { return {authored["days"].Int() * Day.Length}; }

// Seconds until the area closes; 0 when it is closed.
std::int64_t SecondsOpen(const Json& authored, std::int64_t now) {
    constexpr std::int64_t Closed = Day.Length / 2;
    // With "days" 2 the span is 48 hours: open for the first 36, closed for the last 12. At its
    // start this gives 36 hours; with 10 hours left the difference is negative and becomes 0.
    return std::max<std::int64_t>(OpeningOf(authored).Left(now) - Closed, 0);
}

}  // namespace

Json Campaign::Terms(const Profile& profile, const Json& authored, std::int64_t now) const {
    const int area = int(authored["id"].Int());
    Json terms = Json::Object();
    // A player who has won a level of the area, but not all, has paid already.
    if (!IsOnHisWay(profile, area, LevelsOf(area))) {
        // The pair is tries used and tries allowed: 2 of 3 used today gives [2, 3]. "entry" comes
        // into being only if there are tries or a toll to show.
        if (const Json& tries = authored["triesOfDay"]; !tries.IsNull())
            terms["entry"]["attempts"] = Json::List({TriesToday(profile, area, now), tries});
        if (const int toll = TollOf(profile, authored); toll > 0) terms["entry"]["gemcost"] = toll;
    }
    if (const int hero = int(authored["hero"].Int()); hero > 0)
        terms.Merge({{"rhID", hero}, {"rhN", _heroes.NameOf(hero)}});
    if (const Json& size = authored["deck"]; !size.IsNull()) terms["dszm"] = size;
    if (const int card = int(authored["needs"].Int()); card > 0)
        terms.Merge({{"bc", _cards.Record(card, {1})}, {"ub", int(profile.CountOf(card) > 0)}});
    // Sent as 0 while the area is closed; areas without "days" have no such key.
    if (authored.Has("days")) terms["xpt"] = SecondsOpen(authored, now);
    if (authored["properties"].Text() == "gauntlet") {
        Json& rank = terms["rank"];
        rank = {{"ID", "AR" + std::to_string(area)}, {"a", 1}, {"dl", Week.Left(now)}};
        for (const auto& [worst, prizes] : authored["prizes"].AsMembers())
            rank["rrw"][worst] = Rewards(prizes);
        if (const int place = profile.Notes.GauntletRank; place > 0)
            rank.Merge({{"sc", profile.Notes.GauntletScore}, {"r", place - 1}, {"rs", place}});
    }
    return terms;
}

std::string Campaign::WhyClosed(const Profile& profile, const Json& authored, std::int64_t now) const {
    const int area = int(authored["id"].Int());
    // Asked before the tries, and without regard to progress: closing time also stops a player who
    // is halfway through.
    if (authored.Has("days") && SecondsOpen(authored, now) == 0)
        return "This area is closed. It opens again " + In(OpeningOf(authored), now) + ".";
    // An empty text means that he may enter. The daily limit binds only those who are not on their
    // way: with 3 tries a day, 2 used still pass and 3 do not.
    if (!authored.Has("triesOfDay") || IsOnHisWay(profile, area, LevelsOf(area)) ||
        TriesToday(profile, area, now) < authored["triesOfDay"].Int())
        return {};
    return "You have used your " + authored["triesOfDay"].Text() + " tries for today. You get new ones " +
           In(Day, now) + ".";
}

std::string Campaign::WhatHeLacks(const Profile& profile, const Json& authored) {
    // Compares the best of all heroes that the player owns, not of the party he picks. CheckTerms
    // has no test of levels.
    int best = 0;
    for (const auto& [id, hero] : profile.Heroes) best = std::max(best, hero.Level);
    const std::int64_t asked = authored["level"].Int(1);
    if (best >= asked) return {};
    return "You need a hero of level " + std::to_string(asked) + "; your best is level " +
           std::to_string(best) + ". Battles and some potions bring experience.";
}

void Campaign::AskToll(Profile& profile, int area, std::int64_t now) const {
    // Find's result is used unchecked, here and in TakeToll and CheckTerms, so the area must
    // exist.
    const Json& authored = *Find(area);
    if (const std::string why = WhyClosed(profile, authored, now); !why.empty())
        throw Refusal(authored.Has("days") ? "Closed" : "Enough for today", why);
    if (profile.Gems < TollOf(profile, authored)) throw Refusal("MONEY", "You cannot afford this.");
    // Reached only if nothing was refused, so a refusal leaves the profile unchanged. Nothing is
    // paid yet: TakeToll collects later. The mark is set for areas without a toll too, because
    // TakeToll also counts the try by it.
    profile.Areas[area].OwesToll = true;
}

void Campaign::TakeToll(Profile& profile, int area, std::int64_t now) const {
    const auto own = profile.Areas.find(area);
    // The mark is cleared as it is read, so a second call does nothing, and neither try nor toll
    // counts twice for one AskToll.
    if (own == profile.Areas.end() || !std::exchange(own->second.OwesToll, false)) return;
    profile.ChangedAreas.insert(area);
    const Json& authored = *Find(area);
    if (authored.Has("triesOfDay")) own->second.Tries.Add(Day.NumberAt(now));
    // Must be read before HasPaidToll is set, since TollOf gives 0 from then on.
    const int toll = TollOf(profile, authored);
    if (toll == 0) return;
    own->second.HasPaidToll = true;
    // The player may have spent gems since AskToll.
    profile.AddMoney("gems", -std::min(toll, profile.Gems));
}

void Campaign::CheckTerms(const Profile& profile, int area, int deck, const std::string& challenge) const {
    const Json& authored = *Find(area);
    const PlayerDeck& own = profile.Decks.at(deck);
    // Empty places in a party hold 0 and don't count: 0, 7, 0 is one hero.
    const auto heroes = std::ranges::count_if(own.Heroes, [](int hero) { return hero != 0; });
    if (challenge == "alone" && heroes > 1)
        throw Refusal("One hero only",
                      "This challenge is for a hero who fights alone. Choose a party with one hero in it.");
    // 0 stands for no demand. It has to be ruled out before the search, which would otherwise look
    // for an empty place.
    const int hero = int(authored["hero"].Int());
    if (hero > 0 && std::ranges::find(own.Heroes, hero) == own.Heroes.end())
        throw Refusal("Hero Required", "You need " + _heroes.NameOf(hero) + " in your party to enter.");
    // All copies count, not only different cards: two of one card and three of another make 5.
    if (own.Cards.Sum() < authored["deck"]["t"].Int())
        throw Refusal("The deck is too small",
                      "Your deck needs at least " + authored["deck"]["t"].Text() + " cards.");
    // The first battle is open without the card: it shows the player what he will need.
    const int needed = int(authored["needs"].Int());
    // The exception goes by the next level, not by visits: a player who has lost the first battle
    // may try it again without the card.
    if (needed == 0 || profile.CountOf(needed) > 0 || NextLevel(profile, area) == 1) return;
    // The id in "needs" must be in the card list, as the result of Find is used unchecked.
    const CardList::Card& card = *_cards.Find(needed);
    throw Refusal("Card Required", "To enter you need: " + card.Values["name"].Text() + "." +
                                       (card.IsFound() ? " You can make one in the Workshop." : ""));
}
