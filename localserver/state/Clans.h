#pragma once
#include "base/vault/Shelf.h"
#include "state/NewerKeys.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>

struct Clan {
    struct Member {
        std::string Rank{};
        std::int64_t Since = 0;
    };
    int ID = 0;
    std::string Name{}, Description{}, Message{};
    std::string Invite{};  // "open", "approve" or "closed"
    int LeastScore = 0;    // the war score that new members need
    std::map<int, Member> Members{};
    std::map<int, std::int64_t> Applicants{};  // the time at which each has applied
    std::int64_t LeaderMissed = 0;  // when the leader's long absence was first noticed; 0 while he plays
    struct QuestRun {
        std::int64_t Start = 0;
        std::map<int, int> Added{};  // points that each user has won for the quest; clients call them "life"
        std::set<int> Shared{};      // users who have got the reward
        NewerKeys Newer{};
    };
    QuestRun Quest{};  // the last quest that the clan has begun
    NewerKeys Newer{};

    int Leader() const;  // the leader's id; 0 without one
};

// All clans, in the stored data. The first ones belong to villagers.
class Clans {
  public:
    static constexpr const char* Leader = "leader";
    static constexpr const char* Officer = "officer";

    // `authored` is clans.json: the rights of each rank, the highest first, and the clans that exist from the
    // beginning.
    Clans(Vault& vault, const Json& authored);

    const std::map<int, Clan>& All() const { return _clans.All(); }
    const Clan* Find(int id) const { return _clans.Find(id); }
    Clan* Find(int id) { return _clans.Open(id); }
    const Clan* OfMember(int userID) const;
    Clan* OfMember(int userID);
    bool AreTogether(int userID, int otherID) const;  // whether both are members of one clan

    // The founder leads the clan. Refuses a name that is taken.
    Clan& Found(const std::string& name, int leader, std::int64_t now);
    // The new member gets the lowest rank, and all his applications are deleted.
    void Join(Clan& clan, int userID, std::int64_t now);
    // A clan without members is deleted. If the leader leaves, the member with the next rank becomes leader.
    void Leave(int userID);
    // Marks a changed clan: its members are told at the end of the request.
    void Touch(int id) { _changed.insert(id); }
    std::set<int> TakeChanges() { return std::exchange(_changed, {}); }  // returns and clears the marks

    // The rank and the rights of a member; empty for other users.
    std::string RankOf(int userID) const;
    Json RightsOf(int userID) const;
    bool May(int userID, const std::string& right) const;
    // 0 for the highest rank; -1 for an unknown one.
    int PlaceOf(const std::string& rank) const;

  private:
    void Settle(const Json& authored);
    Clan& Add(Clan clan);  // gives the clan an id that no clan has ever had
    void NoteMembers();

    Json _rights;  // the rights of each rank
    Shelf<int, Clan> _clans;
    Shelf<std::string, Json> _numbers;  // "last": the id of the last clan that was founded
    std::map<int, int> _members{};      // clan ids by user id
    std::set<int> _changed{};
};
