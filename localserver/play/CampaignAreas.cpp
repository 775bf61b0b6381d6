// The areas of the world: which of them are open, and the player's progress.
#include "battle/cards/CardList.h"
#include "battle/story/LevelID.h"
#include "play/Campaign.h"

#include <algorithm>

namespace {

bool IsOfClans(const Json& area) { return area["type"].Text() == "Clan"; }
// Areas beside the main road: the next main area opens without them.
bool IsAside(const Json& area) {
    return area["type"].Text() == "Side" || area["type"].Text() == "Expedition" || IsOfClans(area);
}

// The player's progress in the area.
const AreaProgress& ProgressOf(const Profile& profile, int area) {
    static const AreaProgress None{};
    const auto own = profile.Areas.find(area);
    return own == profile.Areas.end() ? None : own->second;
}

// The text of a completed area, which depends on the end that the player has chosen.
std::string After(const Json& area, const AreaProgress& progress) {
    const Json& end = area["ends"][progress.End];
    return (end.IsNull() ? area["after"] : end).Text();
}

}  // namespace

const Json* Campaign::Find(int area) const {
    const auto& areas = _areas.AsItems();
    const auto found =
        std::ranges::find_if(areas, [area](const Json& one) { return one["id"].Int() == area; });
    return found == areas.end() ? nullptr : &*found;
}

int Campaign::Gauntlet() const {
    for (const Json& area : _areas.AsItems())
        if (area["properties"].Text() == "gauntlet") return int(area["id"].Int());
    return 0;
}

int Campaign::ClanArea() const {
    const auto area = std::ranges::find_if(_areas.AsItems(), IsOfClans);
    return area == _areas.AsItems().end() ? 0 : int((*area)["id"].Int());
}

int Campaign::LifeOf(int area) const {
    const Json* authored = Find(area);
    return authored ? int((*authored)["life"].Int()) : 0;
}

int Campaign::ClanCostOf(int area) const {
    const Json* authored = Find(area);
    return authored ? int((*authored)["attacks"].Int()) : 0;
}

int Campaign::OrderOf(int area) const {
    const auto isThis = [&](const Json& authored) { return authored["id"].Int() == area; };
    return int(std::ranges::find_if(_areas.AsItems(), isThis) - _areas.AsItems().begin()) + 1;
}

int Campaign::ParentOf(int area) const {
    int parent = 0;
    for (const Json& before : _areas.AsItems()) {
        if (before["id"].Int() == area) return int(before["parent"].Int(parent));
        if (!IsAside(before)) parent = int(before["id"].Int());
    }
    return parent;
}

std::set<int> Campaign::OpenAreas(const Profile& profile) const {
    std::set<int> open;
    bool leadsOn = true;
    for (const Json& authored : _areas.AsItems()) {
        const int id = int(authored["id"].Int());
        const AreaProgress& progress = ProgressOf(profile, id);
        if (IsOfClans(authored)) {
            if (profile.Clan != 0) open.insert(id);
            continue;
        }
        if (leadsOn || progress.IsOpen) open.insert(id);
        leadsOn = leadsOn && (IsAside(authored) || progress.IsDone);
    }
    return open;
}

const Json* Campaign::FindArea(const Profile& profile, int id) const {
    return OpenAreas(profile).contains(id) ? Find(id) : nullptr;
}

int Campaign::CurrentArea(const Profile& profile) const {
    // Clients offer the next battle in this area, also in a side quest.
    const int last = profile.Notes.Area;
    if (last != 0 && last != ClanArea() && ProgressOf(profile, last).LevelsWon() < LevelsOf(last))
        return last;
    for (const Json& authored : _areas.AsItems())
        if (const int id = int(authored["id"].Int()); !IsAside(authored) && !ProgressOf(profile, id).IsDone)
            return id;
    return 0;
}

int Campaign::LevelsOf(int area) const {
    const Json* authored = Find(area);
    return authored ? std::max(int((*authored)["levels"].Int()), 1) : 1;
}

int Campaign::LevelOf(int area) const {
    const Json* authored = Find(area);
    return authored ? int((*authored)["level"].Int(1)) : 1;
}

int Campaign::NextLevel(const Profile& profile, int area) const {
    const int won = ProgressOf(profile, area).LevelsWon();
    return LevelAfter(profile, area, won < LevelsOf(area) ? won : 0);
}

int Campaign::LevelAfter(const Profile& profile, int area, int level) {
    do ++level;
    while (profile.Notes.SkippedLevels.contains(LevelID(area, level).Name()));
    return level;
}

bool Campaign::LiesAhead(const Profile& profile, const std::string& level) const {
    const LevelID id(level);
    const int won = ProgressOf(profile, id.Area).LevelsWon();
    return !profile.Notes.SkippedLevels.contains(level) && (won < id.Number || won >= LevelsOf(id.Area));
}

int Campaign::LevelOfOnlyParty(const Profile& profile) {
    const auto isValid = [](const auto& deck) { return deck.second.IsValid; };
    if (std::ranges::count_if(profile.Decks, isValid) != 1) return 0;
    int best = 0;
    for (const int hero : std::ranges::find_if(profile.Decks, isValid)->second.Heroes)
        if (const auto own = profile.Heroes.find(hero); own != profile.Heroes.end())
            best = std::max(best, own->second.Level);
    return best;
}

// Whether clients let the player choose a party. They do so also when the area has conditions: the choice
// shows why a party is refused.
bool Campaign::OffersParties(const Profile& profile, const Json& authored) {
    const bool isDone = ProgressOf(profile, int(authored["id"].Int())).IsDone;
    return authored.Has("hero") || authored.Has("deck") ||
           LevelOfOnlyParty(profile) < (isDone ? 1 : authored["level"].Int(1));
}

Json Campaign::ChallengesOf(const Json& authored) {
    return IsAside(authored) ? Json::List() : Json::List({"swift", "unhurt", "alone"});
}

Json Campaign::RewardsLeftIn(const Profile& profile, const Json& authored) const {
    if (IsOfClans(authored) || !profile.Notes.Explored.contains(authored["id"].Text()))
        return authored["rewards"];
    Json::Items left = authored["rewards"].AsItems();
    std::erase_if(left, [&](const Json& reward) { return !_cards.IsOfStory(reward); });
    return left;
}

Json Campaign::Area(const Profile& profile, int id, std::int64_t now) const {
    const Json* found = Find(id);
    if (!found) return {};
    const Json& authored = *found;
    const AreaProgress& progress = ProgressOf(profile, id);
    const int levels = LevelsOf(id), won = progress.LevelsWon(), behind = NextLevel(profile, id) - 1;
    // Progress in the clan's area belongs to the clan: no player completes it.
    const bool isOfClans = IsOfClans(authored), hasStarted = progress.Won.has_value();
    const bool isDone = !isOfClans && progress.IsDone;
    const Json challenges = ChallengesOf(authored);
    Json met = Json::List();
    const std::set<std::string>& paid = profile.Notes.Explored;
    const Json left = isDone ? Json::List() : RewardsLeftIn(profile, authored);
    for (const Json& challenge : challenges.AsItems())
        met.Add(int(progress.ChallengesMet.contains(challenge.Text()) ||
                    paid.contains(std::to_string(id) + "." + challenge.Text())));
    Json area{{"ID", id},
              {"pID", ParentOf(id)},
              // Clients reveal new areas in the order of their places, the clan's area first.
              {"p", isOfClans ? 0 : OrderOf(id)},
              {"name", authored["name"]},
              {"desc", isDone ? After(authored, progress) : authored["text"].Text()},
              {"sg", authored["goal"].Text()},
              {"type", authored.Has("type") ? authored["type"].Text() : "Main"},
              {"icon", authored["icon"]},
              {"pos", authored["pos"]},
              {"ds", int(OffersParties(profile, authored))},
              {"acc", int(OpenAreas(profile).contains(id))},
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
    if (left.Size() == 0 && authored["rewards"].Size() > 0) area["rws"]["had"] = 1;
    if (challenges.Size() > 0) area["chl"] = {{"t", challenges}, {"c", met}};
    if (const Json& prize = authored["challenge"]; !prize.IsNull())
        area["rws"]["ch"] = {
            {"id", prize["id"]}, {"n", prize["n"]}, {"card", _cards.Record(int(prize["id"].Int()))}};
    if (authored.Has("properties")) area["cp"] = authored["properties"];
    for (const std::string& why :
         {WhyClosed(profile, authored, now), isDone ? std::string() : WhatHeLacks(profile, authored)})
        if (!why.empty()) area["desc"] = area["desc"].Text() + "\n\n" + why;
    area.Merge(Terms(profile, authored, now));
    if (isOfClans && !profile.WhyNoClanShare.empty()) {
        area["desc"] = authored["text"].Text() + "\n\n" + profile.WhyNoClanShare;
        area["rws"]["s"] = Json::List();
    }
    if (isOfClans)
        area.Merge({{"prg", 0}, {"cmb", 0}, {"xpl", 0}, {"lt", LifeOf(id)}, {"cc", ClanCostOf(id)}});
    return area;
}
