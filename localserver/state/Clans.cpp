/*
 * Keeps the clans in stored shelves and finds a user's clan through the index `_members`. The
 * index is not stored: it is rebuilt from the clans at the start and whenever the shelf takes a
 * clan back, and between those times Join and Leave change it along with the clan's own list. The
 * authored rights supply the ranks, and their order decides who stands above whom. Ids of touched
 * clans gather in `_changed` until TakeChanges fetches them.
 */
#include "state/Clans.h"

#include "base/Call.h"
#include "base/Names.h"
#include "state/Stored.h"
#include "state/Villagers.h"

#include <algorithm>
#include <utility>
#include <vector>

// Stored as [rank, since].
template <>
struct Stored::Kind<Clan::Member> {
    static void Read(Clan::Member& member, const Json& kept) {
        member = {kept.At(0).Text(), kept.At(1).Int()};
    }
    static Json Write(const Clan::Member& member) { return Json::List({member.Rank, member.Since}); }
};

template <>
constexpr auto Stored::Fields<Clan::QuestRun> = std::tuple(Field{"start", &Clan::QuestRun::Start},
                                                           Field{"added", &Clan::QuestRun::Added},
                                                           Field{"shared", &Clan::QuestRun::Shared});

template <>
constexpr auto Stored::Fields<Clan> = std::tuple(
    Field{"name", &Clan::Name}, Field{"desc", &Clan::Description}, Field{"message", &Clan::Message},
    Field{"invite", &Clan::Invite}, Field{"score", &Clan::LeastScore}, Field{"missed", &Clan::LeaderMissed},
    Field{"members", &Clan::Members}, Field{"applicants", &Clan::Applicants}, Field{"quest", &Clan::Quest});

namespace {

// The id is not among the stored fields, so it is set here from the key.
Clan ReadClan(const int& id, const Json& kept) {
    Clan clan;
    clan.ID = id;
    Stored::ReadFields(clan, kept);
    return clan;
}

}  // namespace

int Clan::Leader() const {
    const auto leader =
        std::ranges::find_if(Members, [](const auto& member) { return member.second.Rank == Clans::Leader; });
    return leader == Members.end() ? 0 : leader->first;
}

Clans::Clans(Vault& vault, const Json& authored)
    : _rights(authored["rights"]),
      _clans(vault, "clans", ReadClan, Stored::WriteFields<Clan>),
      _numbers(
          vault, "clanNumbers", [](const std::string&, const Json& kept) { return kept; },
          [](const Json& number) { return number; }) {
    // Adding a clan stores "last", so the authored clans are not settled again at a later start,
    // even if all clans have been deleted since.
    if (_numbers.All().empty()) Settle(authored["clans"]);
    NoteMembers();
    // Without this the index could still name members or clans that the shelf no longer holds in
    // that form.
    _clans.WhenTakenBack([this](int id) {
        _changed.erase(id);
        NoteMembers();
    });
}

void Clans::NoteMembers() {
    _members.clear();
    for (const auto& [id, clan] : _clans.All())
        for (const auto& [userID, member] : clan.Members) _members[userID] = id;
}

Clan& Clans::Add(Clan clan) {
    // The last id is stored apart from the clans, so deleting a clan does not free its id: after 7
    // comes 8, even if clan 7 is gone.
    const Json* last = _numbers.Find("last");
    const int id = last ? int(last->Int()) + 1 : 1;
    _numbers.Put("last", id);
    clan.ID = id;
    return _clans.Put(id, std::move(clan));
}

void Clans::Settle(const Json& authored) {
    constexpr int Officers = 2, Veterans = 4, Regulars = 6;  // the last place of each rank; recruits follow
    for (const Json& entry : authored.AsItems()) {
        Clan& clan = Add(ReadClan(0, entry));
        std::vector<int> villagers;
        // Villagers are matched by clan id, and ids are given out in the order of the authored
        // list, so reordering that list would move villagers to other clans.
        for (int id = Villagers::FirstID; id < Villagers::FirstID + Villagers::Number; ++id)
            if (Villagers::ClanOf(id) == clan.ID) villagers.push_back(id);
        std::ranges::sort(villagers, std::greater(), &Villagers::ScoreOf);
        int place = 0;
        for (const int id : villagers) {
            // With nine villagers sorted by score, the first gets rank 0, the next two rank 1,
            // then two rank 2, two rank 3 and the last two rank 4.
            const int rank = place == 0          ? 0
                             : place <= Officers ? 1
                             : place <= Veterans ? 2
                             : place <= Regulars ? 3
                                                 : 4;
            // Throws if the authored rights have no rank at this place.
            clan.Members[id].Rank = _rights.AsMembers().at(std::size_t(rank)).Key;
            ++place;
        }
    }
}

// ---- looking up -------------------------------------------------------------------------------------------

const Clan* Clans::OfMember(int userID) const {
    const auto clan = _members.find(userID);
    return clan == _members.end() ? nullptr : Find(clan->second);
}

Clan* Clans::OfMember(int userID) {
    const auto clan = _members.find(userID);
    return clan == _members.end() ? nullptr : Find(clan->second);
}

bool Clans::AreTogether(int userID, int otherID) const {
    const Clan* clan = OfMember(userID);
    // The first check keeps two users without a clan from counting as together, since both
    // pointers would be null.
    return clan && clan == OfMember(otherID);
}

std::string Clans::RankOf(int userID) const {
    const Clan* clan = OfMember(userID);
    return clan ? clan->Members.at(userID).Rank : "";
}

Json Clans::RightsOf(int userID) const { return _rights[RankOf(userID)]; }

bool Clans::May(int userID, const std::string& right) const {
    return std::ranges::any_of(RightsOf(userID).AsItems(),
                               [&](const Json& own) { return own.Text() == right; });
}

int Clans::PlaceOf(const std::string& rank) const {
    const auto& ranks = _rights.AsMembers();
    const auto place = std::ranges::find(ranks, rank, &Json::Member::Key);
    return place == ranks.end() ? -1 : int(place - ranks.begin());
}

// ---- members ----------------------------------------------------------------------------------------------

Clan& Clans::Found(const std::string& name, int leader, std::int64_t now) {
    if (Names::SoundsLikeServer(name) ||
        std::ranges::any_of(All(), [&](const auto& clan) { return Names::AreSame(clan.second.Name, name); }))
        throw Refusal("CLAN", "There is a clan of this name already.");
    Clan& clan = Add({});
    clan.Name = name;
    clan.Invite = "open";
    Join(clan, leader, now);
    // Has to follow Join, which gives every new member the lowest rank.
    clan.Members[leader].Rank = Leader;
    return clan;
}

// The user must not belong to another clan: Join moves his index entry but does not take him off
// an old clan's list. It marks only the clans that lose an application.
void Clans::Join(Clan& clan, int userID, std::int64_t now) {
    const Json::Members& ranks = _rights.AsMembers();
    if (ranks.empty()) throw Refusal("CLAN", "This server has no clans.");  // it runs without a world folder
    for (const auto& [id, other] : All()) {
        if (!other.Applicants.contains(userID)) continue;
        Find(id)->Applicants.erase(userID);
        Touch(id);
    }
    clan.Members[userID] = {ranks.back().Key, now};
    _members[userID] = clan.ID;
}

void Clans::Leave(int userID) {
    Clan* clan = OfMember(userID);
    if (!clan) return;
    clan->Members.erase(userID);
    _members.erase(userID);
    if (clan->Members.empty()) {
        // The clan must not be used after its removal, hence the return.
        _clans.Remove(clan->ID);
        return;
    }
    if (clan->Leader() != 0) return;
    // Compares the place of the rank first and the time of joining second. Among (2, 100), (1,
    // 500) and (1, 300) the last one becomes leader: the higher rank beats the longer membership,
    // which only settles ties.
    const auto next = std::ranges::min_element(clan->Members, {}, [this](const auto& member) {
        return std::pair(PlaceOf(member.second.Rank), member.second.Since);
    });
    next->second.Rank = Leader;
}
