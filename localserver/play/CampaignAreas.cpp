// The records of areas, as clients read them.
#include "base/Calendar.h"
#include "battle/cards/CardList.h"
#include "play/Campaign.h"
#include "play/HeroList.h"
#include "play/Rewards.h"
#include "play/Tolls.h"

#include <algorithm>

namespace {

// The text of a completed area, which depends on the end that the player has chosen.
std::string After(const Json& authored, const AreaProgress& progress) {
    // An end without a text of its own falls back to the area's common "after".
    const Json& end = authored["ends"][progress.End];
    return (end.IsNull() ? authored["after"] : end).Text();
}

// Whether clients let the player choose a party. They do so also when the area has conditions: the choice
// shows why a party is refused.
bool OffersParties(const Profile& profile, const Area& area) {
    const bool isDone = profile.ProgressIn(area.ID).IsDone;
    // With a best level of 6 in the only party, an area of level 5 offers no choice and one of
    // level 8 does. For a completed area the limit is 1, so the level alone brings up the choice
    // only if LevelOfOnlyParty gives 0.
    return area.Hero != 0 || area.Authored.Has("deck") ||
           Campaign::LevelOfOnlyParty(profile) < (isDone ? 1 : area.Level);
}

}  // namespace

int Campaign::LevelOfOnlyParty(const Profile& profile) {
    const auto isValid = [](const auto& deck) { return deck.second.IsValid; };
    // No valid deck and several valid decks both give 0, which is below the level of any area from
    // level 1 on, so OffersParties then says yes.
    if (std::ranges::count_if(profile.Decks, isValid) != 1) return 0;
    int best = 0;
    // find_if cannot miss here, as exactly one deck is valid. Places without a hero, or with one
    // that the player does not own, are passed over.
    for (const int hero : std::ranges::find_if(profile.Decks, isValid)->second.Heroes)
        if (const auto own = profile.Heroes.find(hero); own != profile.Heroes.end())
            best = std::max(best, own->second.Level);
    return best;
}

Json Campaign::Terms(const Profile& profile, const ::Area& area, std::int64_t now) const {
    Json terms = Json::Object();
    // Each key is added only if the area has that condition, so an area without conditions gives
    // an empty object.
    if (const Json entry = Tolls::Entry(profile, area, now); !entry.IsNull()) terms["entry"] = entry;
    if (area.Hero > 0) terms.Merge({{"rhID", area.Hero}, {"rhN", _heroes.NameOf(area.Hero)}});
    if (const Json& size = area.Authored["deck"]; !size.IsNull()) terms["dszm"] = size;
    if (area.Card > 0)
        terms.Merge({{"bc", _cards.Record(area.Card, {1})}, {"ub", int(profile.CountOf(area.Card) > 0)}});
    if (area.Days > 0) terms["xpt"] = Tolls::SecondsOpen(area, now);
    if (area.IsGauntlet) {
        Json& rank = terms["rank"];
        // This assignment replaces the whole object, so it must come before the prizes and the
        // player's place are added.
        rank = {{"ID", "AR" + std::to_string(area.ID)}, {"a", 1}, {"dl", Calendar::Week.Left(now)}};
        for (const auto& [worst, prizes] : area.Authored["prizes"].AsMembers())
            rank["rrw"][worst] = Rewards(prizes);
        // Place 0 means that there is none to show. The first place is sent as "r" 0 and "rs" 1.
        if (const int place = profile.Notes.GauntletRank; place > 0)
            rank.Merge({{"sc", profile.Notes.GauntletScore}, {"r", place - 1}, {"rs", place}});
    }
    return terms;
}

Json Campaign::Area(const Profile& profile, const ::Area& area, std::int64_t now) const {
    const Json& authored = area.Authored;
    const AreaProgress& progress = profile.ProgressIn(area.ID);
    // Two measures of progress: `won` comes from the levels recorded as won, `behind` is the
    // number of levels before the next one to play.
    const int levels = area.Levels, won = progress.LevelsWon(), behind = Areas::NextLevel(profile, area) - 1;
    // Progress in the clan's area belongs to the clan: no player completes it.
    const bool isOfClans = area.Is == ::Area::Kind::Clan, hasStarted = progress.Won.has_value();
    const bool isDone = !isOfClans && progress.IsDone;
    const Json left = isDone ? Json::List() : Rewards::LeftIn(profile, area, _cards);
    // "xpl" is a percentage, rounded down: 3 of 8 levels give 37. A completed area stays at 100
    // even while it is played again. Levels must not be 0, as it is the divisor.
    Json record{{"ID", area.ID},
                {"pID", area.Parent},
                // Clients reveal new areas in the order of their places, the clan's area first.
                {"p", isOfClans ? 0 : area.Order},
                {"name", authored["name"]},
                {"desc", isDone ? After(authored, progress) : authored["text"].Text()},
                {"sg", authored["goal"].Text()},
                {"type", authored.Has("type") ? authored["type"].Text() : "Main"},
                {"icon", authored["icon"]},
                {"pos", authored["pos"]},
                {"ds", int(OffersParties(profile, area))},
                {"acc", int(_areas.OpenTo(profile).contains(area.ID))},
                {"st", int(hasStarted)},
                {"cpl", int(isDone)},
                {"og", int(behind > 0 || (hasStarted && won < levels))},
                {"lvl", authored["level"]},
                {"lvls", levels},
                {"prg", behind},
                {"cmb", won < levels ? won : 0},
                {"xpl", (won < levels && !isDone ? behind : levels) * 100 / levels},
                {"rfr", 0},
                {"rws", {{"s", Rewards(left)}}},
                {"md", progress.Challenge}};
    // Tells an area whose rewards are used up from one that never had any: only the first gets
    // "had".
    if (left.Size() == 0 && authored["rewards"].Size() > 0) record["rws"]["had"] = 1;
    if (const std::vector<std::string> challenges = area.Challenges(); !challenges.empty()) {
        Json met = Json::List();
        // A challenge counts as met if either the area's progress or the player's notes have it;
        // the notes use keys like "12.alone". The results stand in the same order as the names in
        // "t".
        for (const std::string& challenge : challenges)
            met.Add(int(progress.ChallengesMet.contains(challenge) ||
                        profile.Notes.Explored.contains(std::to_string(area.ID) + "." + challenge)));
        record["chl"] = {{"t", Json::ListOf(challenges)}, {"c", met}};
    }
    if (const Json& prize = authored["challenge"]; !prize.IsNull())
        record["rws"]["ch"] = {
            {"id", prize["id"]}, {"n", prize["n"]}, {"card", _cards.Record(int(prize["id"].Int()))}};
    if (authored.Has("properties")) record["cp"] = authored["properties"];
    // The reasons are added below the description, closing first. A completed area is not checked
    // for what the player lacks.
    for (const std::string& why :
         {Tolls::WhyClosed(profile, area, now), isDone ? std::string() : Tolls::WhatHeLacks(profile, area)})
        if (!why.empty()) record["desc"] = record["desc"].Text() + "\n\n" + why;
    record.Merge(Terms(profile, area, now));
    // Must follow the loop above: it starts again from the authored text, so the reasons added
    // there are dropped and only this one is shown. The rewards are emptied too.
    if (isOfClans && !profile.WhyNoClanShare.empty()) {
        record["desc"] = authored["text"].Text() + "\n\n" + profile.WhyNoClanShare;
        record["rws"]["s"] = Json::List();
    }
    // Comes last to overwrite the player's own progress that the record was filled with.
    if (isOfClans)
        record.Merge({{"prg", 0}, {"cmb", 0}, {"xpl", 0}, {"lt", area.Life}, {"cc", area.Attacks}});
    return record;
}
