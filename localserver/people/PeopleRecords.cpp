/*
 * Builds the JSON records of people and clans in layers: Member is the short form of a person, and
 * his Profile adds progress, collection and keep to it. For clans, Listed is the base, Profile
 * adds the members, and Own adds what only members may see. The records of one object share two
 * war rankings that its constructor computes, so their places agree with each other.
 * AnswerObjectInfo picks the fitting layer for each id that a client asks for.
 */
#include "people/PeopleRecords.h"

#include "base/Calendar.h"
#include "base/Call.h"
#include "battle/cards/CardList.h"
#include "chat/Chat.h"
#include "people/ClanQuest.h"
#include "play/Areas.h"
#include "play/HeroList.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Keeps.h"

#include <algorithm>
#include <array>
#include <sstream>
#include <utility>

namespace {

constexpr std::size_t Rarities = 5;

// How many different cards of each rarity the player has: abilities as "a", equipment as "e".
Json Collection(const Profile& profile, const CardList& cards) {
    std::array<int, Rarities> abilities{}, equipment{};
    for (const auto& [id, copies] : profile.Cards) {
        const CardList::Card* card = cards.Find(id);
        // The rarity becomes an index into the arrays, so only 0 to 4 may pass. Cards that the
        // list does not know, or of which no copy is left, do not count.
        if (!card || copies.Number < 1 || card->Rarity < 0 || std::size_t(card->Rarity) >= Rarities) continue;
        const std::string kind = card->Values["main"].Text();
        if (kind == "a") ++abilities[std::size_t(card->Rarity)];
        if (kind == "e") ++equipment[std::size_t(card->Rarity)];
    }
    // The two kinds differ in shape: equipment is a flat list such as [2,0,1,0,0], while each
    // count of abilities stands in a list of its own, [[2],[0],[1],[0],[0]].
    Json collection{{"a", Json::List()}, {"e", Json::ListOf(equipment)}};
    for (const int count : abilities) collection["a"].Add(Json::List({count}));
    return collection;
}

int ChallengesMet(const Profile& profile) {
    int met = 0;
    for (const auto& [id, area] : profile.Areas) met += int(area.ChallengesMet.size());
    return met;
}

}  // namespace

// Both rankings go through all people, so create one object per request and use it for all
// records. It keeps a reference to the world, which must outlive it, and does not notice scores
// that change later.
PeopleRecords::PeopleRecords(const World& world, std::int64_t now)
    : _world(world), _now(now), _people(Ranking::OfWar(world)), _clans(Ranking::OfClans(world)) {}

// ---- people -----------------------------------------------------------------------------------------------

int PeopleRecords::LastSeen(const Person& person) const {
    constexpr std::int64_t Hour = Calendar::Hour, Day = Calendar::Day.Length;
    // The client has a text "lastOnline" for each of these times: up to an hour ago, up to 6 hours ago ...
    constexpr std::array Steps{Hour, 6 * Hour, Day, 2 * Day, 3 * Day, 4 * Day, 7 * Day, 14 * Day, 30 * Day};
    // 0 means online now; the other results run from 1 to 10.
    if (_world.Chat->IsConnected(person.UserID)) return 0;
    const auto profile = _world.Profiles->All().find(person.UserID);
    // A player without a profile counts as away for 30 days, which gives the last text. Notes.Seen
    // is in hours, hence the factor.
    const std::int64_t ago = Villagers::IsOne(person.UserID) ? Villagers::LastSeen(person.UserID, _now)
                             : profile == _world.Profiles->All().end()
                                 ? Steps.back()
                                 : _now - profile->second.Notes.Seen * Hour;
    // Finds the first step that is longer than the absence. 5 hours lie below the second step, 6
    // hours, so the result is 2; exactly one hour also gives 2, and 30 days or more pass all nine
    // steps and give 10.
    return int(std::ranges::upper_bound(Steps, ago) - Steps.begin()) + 1;
}

Json PeopleRecords::Member(const Person& person) const {
    Json record{{"uid", person.UserID}, {"un", person.Name}, {"p", _world.Heroes->FigureOf(person.Hero)},
                {"s", person.Score},    {"l", person.Level}, {"lo", LastSeen(person)}};
    // Without a score in the war there is no place, and the key "r" is left out rather than sent
    // as 0.
    if (const int place = _people.PlaceOf(person.UserID); place > 0) record["r"] = place;
    if (const Clan* clan = _world.Clans->Find(person.Clan))
        record.Merge({{"cid", clan->ID}, {"cn", clan->Name}, {"cr", _world.Clans->RankOf(person.UserID)}});
    return record;
}

Json PeopleRecords::Profile(const Person& person) const {
    Json record = Member(person);
    const auto profile = People::ProfileOf(_world, person.UserID);
    // Without a profile the short record has to do; "st" and "di" are then absent.
    if (!profile) return record;
    record["st"] = {{"cp", _world.Areas->ExploredBy(*profile)},
                    {"chl", ChallengesMet(*profile)},
                    {"cs", Collection(*profile, *_world.Cards)}};
    record["di"] = _world.Keeps->PictureOf(*profile);
    return record;
}

// ---- clans ------------------------------------------------------------------------------------------------

Json PeopleRecords::Listed(const Clan& clan) const {
    const auto& ranking = _clans.Rows();
    // The ranking holds only clans with points, so a clan may be missing from it. With 4 ranked
    // clans, any other gets the place 4 + 1 = 5, the score 0 and the mark "unranked".
    const auto place = std::ranges::find(ranking, clan.ID, &Ranking::Row::Clan);
    Json listed{{"ID", clan.ID},
                {"name", clan.Name},
                {"desc", clan.Description},
                {"mc", clan.Members.size()},
                {"lid", clan.Leader()},
                {"invite", clan.Invite},
                {"rws", std::to_string(clan.LeastScore)},
                // Clans without a score share the place after the last one.
                {"wr", place - ranking.begin() + 1},
                {"ws", place == ranking.end() ? 0 : place->Score}};
    if (place == ranking.end()) listed["unranked"] = 1;
    return listed;
}

// Members whom People::Find does not know, such as players without a name, are left out here,
// though "mc" in Listed counts them. The list can therefore be shorter than that number.
Json PeopleRecords::MembersOf(const Clan& clan) const {
    Json members = Json::Object();
    for (const auto& [userID, member] : clan.Members)
        if (const auto person = People::Find(_world, userID))
            members[std::to_string(userID)] = Member(*person);
    return members;
}

Json PeopleRecords::Profile(const Clan& clan) const {
    Json record = Listed(clan);
    record["ms"] = MembersOf(clan);
    return record;
}

Json AnswerObjectInfo(const World& world, const Call& call, std::int64_t now) {
    constexpr std::size_t Most = 50;
    const PeopleRecords records(world, now);
    Json reply{{"d", Json::Object()}};
    std::istringstream ids(call.Text("ids"));
    // The limit counts records in the reply, not ids in the request: unknown and repeated ids use
    // up none of the 50. Once it is reached, the remaining ids are not read.
    for (std::string id; reply["d"].Size() < Most && std::getline(ids, id, ',');) {
        // A repeated id would give the same record, so it is not built again.
        if (reply["d"].Has(id)) continue;
        const int number = int(Json(id).Int());
        if (call.Text("type") == "clan") {
            if (const Clan* clan = world.Clans->Find(number)) reply["d"][id] = records.Profile(*clan);
        } else if (const auto person = People::Find(world, number)) {
            reply["d"][id] = records.Profile(*person);
        }
    }
    return reply;
}

Json PeopleRecords::Own(const Clan& clan, int userID) const {
    Json section = Profile(clan);
    section.Merge({{"msg", clan.Message},
                   {"up", _world.Clans->RightsOf(userID)},
                   {"as", ClanQuest::Section(_world, clan, _now)}});
    // Only members with the right "approve" learn who has applied; for the others the key "us" is
    // not added here.
    if (!_world.Clans->May(userID, "approve")) return section;
    section["us"]["approving"] = Json::Object();
    for (const auto& [applicant, since] : clan.Applicants)
        if (const auto person = People::Find(_world, applicant))
            section["us"]["approving"][std::to_string(applicant)] = Member(*person);
    return section;
}
