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
    std::string Invite = "open";  // or "approve" or "closed"
    int LeastScore = 0;           // in the war, of a player who wants to join
    std::map<int, Member> Members{};
    std::map<int, std::int64_t> Applicants{};  // since when they wait
    std::int64_t LeaderMissed = 0;  // since when members play without their leader; 0 if they don't
    struct QuestRun {
        std::int64_t Start = 0;
        std::map<int, int> Added{};  // by user: who has added how much
        std::set<int> Shared{};      // who has got a share
        NewerKeys Newer{};
    };
    QuestRun Quest{};  // the last that the clan has begun
    NewerKeys Newer{};

    int Leader() const;  // 0 without one
};

// All clans, kept over a restart. The first ones are the villagers'.
class Clans {
  public:
    static constexpr const char* Leader = "leader";
    static constexpr const char* Officer = "officer";

    // The authored world tells what each rank may do, the highest first, and which clans there are from the
    // beginning.
    Clans(Vault& vault, const Json& authored);

    const std::map<int, Clan>& All() const { return _clans.All(); }
    const Clan* Find(int id) const { return _clans.Find(id); }
    Clan* Find(int id) { return _clans.Open(id); }
    const Clan* OfMember(int userID) const;
    Clan* OfMember(int userID);
    bool AreTogether(int userID, int otherID) const;  // in one clan

    // The founder leads the clan. Refuses a name that is taken.
    Clan& Found(const std::string& name, int leader, std::int64_t now);
    // As the lowest rank. The new member applies nowhere any more.
    void Join(Clan& clan, int userID, std::int64_t now);
    // A clan without members ends. One that its leader has left is led by the next in rank.
    void Leave(int userID);
    // Something about it is new: its members hear of it once the request has done its work.
    void Touch(int id) { _changed.insert(id); }
    std::set<int> TakeChanges() { return std::exchange(_changed, {}); }  // of which clans

    // Of a member; empty and nothing for everybody else.
    std::string RankOf(int userID) const;
    Json RightsOf(int userID) const;
    bool May(int userID, const std::string& right) const;
    // 0: the highest; -1 for one that there is not.
    int PlaceOf(const std::string& rank) const;

  private:
    void Settle(const Json& authored);
    Clan& Add(Clan clan);  // with a number that no clan has ever had
    void NoteMembers();

    Json _rights;  // by rank
    Shelf<int, Clan> _clans;
    Shelf<std::string, Json> _numbers;  // "last": of the clan that has been founded last
    std::map<int, int> _members{};      // user to clan
    std::set<int> _changed{};
};
