#include "state/Clans.h"

#include "base/Call.h"
#include "base/Names.h"
#include "state/Villagers.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

Json ToJson(const Clan::QuestRun& quest) {
    Json saved{{"start", quest.Start}};
    for (const auto& [userID, life] : quest.Added) saved["added"][std::to_string(userID)] = life;
    for (const int userID : quest.Shared) saved["shared"][std::to_string(userID)] = 1;
    saved.Merge(quest.Newer.Members);
    return saved;
}

Clan::QuestRun QuestFromJson(const Json& saved) {
    Clan::QuestRun quest{.Start = saved["start"].Int(), .Newer = {saved, {"start", "added", "shared"}}};
    for (const auto& [userID, life] : saved["added"].AsMembers())
        quest.Added[std::stoi(userID)] = int(life.Int());
    for (const auto& [userID, isPaid] : saved["shared"].AsMembers()) quest.Shared.insert(std::stoi(userID));
    return quest;
}

Json ToJson(const Clan& clan) {
    Json saved{{"name", clan.Name},         {"desc", clan.Description},    {"message", clan.Message},
               {"invite", clan.Invite},     {"score", clan.LeastScore},    {"missed", clan.LeaderMissed},
               {"members", Json::Object()}, {"applicants", Json::Object()}};
    if (clan.Quest.Start != 0) saved["quest"] = ToJson(clan.Quest);
    for (const auto& [userID, member] : clan.Members)
        saved["members"][std::to_string(userID)] = Json::List({member.Rank, member.Since});
    for (const auto& [userID, since] : clan.Applicants) saved["applicants"][std::to_string(userID)] = since;
    saved.Merge(clan.Newer.Members);
    return saved;
}

Clan FromJson(const int& id, const Json& saved) {
    Clan clan;
    clan.ID = id;
    clan.Name = saved["name"].Text();
    clan.Description = saved["desc"].Text();
    clan.Message = saved["message"].Text();
    clan.Invite = saved["invite"].Text();
    clan.LeastScore = int(saved["score"].Int());
    clan.LeaderMissed = saved["missed"].Int();
    clan.Quest = QuestFromJson(saved["quest"]);
    clan.Newer = {saved,
                  {"name", "desc", "message", "invite", "score", "missed", "members", "applicants", "quest"}};
    for (const auto& [userID, member] : saved["members"].AsMembers())
        clan.Members[std::stoi(userID)] = {member.At(0).Text(), member.At(1).Int()};
    for (const auto& [userID, since] : saved["applicants"].AsMembers())
        clan.Applicants[std::stoi(userID)] = since.Int();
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
      _clans(vault, "clans", FromJson, ToJson),
      _numbers(
          vault, "clanNumbers", [](const std::string&, const Json& kept) { return kept; },
          [](const Json& number) { return number; }) {
    if (_numbers.All().empty()) Settle(authored["clans"]);
    NoteMembers();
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
    const Json* last = _numbers.Find("last");
    const int id = last ? int(last->Int()) + 1 : 1;
    _numbers.Put("last", id);
    clan.ID = id;
    return _clans.Put(id, std::move(clan));
}

void Clans::Settle(const Json& authored) {
    constexpr int Officers = 2, Veterans = 4, Regulars = 6;  // the last place of each rank; recruits follow
    for (const Json& entry : authored.AsItems()) {
        Clan& clan = Add(FromJson(0, entry));
        std::vector<int> villagers;
        for (int id = Villagers::FirstID; id < Villagers::FirstID + Villagers::Number; ++id)
            if (Villagers::ClanOf(id) == clan.ID) villagers.push_back(id);
        std::ranges::sort(villagers, std::greater(), &Villagers::ScoreOf);
        int place = 0;
        for (const int id : villagers) {
            const int rank = place == 0          ? 0
                             : place <= Officers ? 1
                             : place <= Veterans ? 2
                             : place <= Regulars ? 3
                                                 : 4;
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
    Join(clan, leader, now);
    clan.Members[leader].Rank = Leader;
    return clan;
}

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
        _clans.Remove(clan->ID);
        return;
    }
    if (clan->Leader() != 0) return;
    const auto next = std::ranges::min_element(clan->Members, {}, [this](const auto& member) {
        return std::pair(PlaceOf(member.second.Rank), member.second.Since);
    });
    next->second.Rank = Leader;
}
