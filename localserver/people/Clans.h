#pragma once
#include "base/Files.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>

struct Clan {
    struct Member {
        std::string Rank{};
        std::int64_t Since = 0;
    };
    int ID = 0;
    std::string Name{}, Description{}, Message{};
    std::string Invite = "open";  // or "approve" or "closed"
    int LeastScore = 0;           // in the war, of whoever wants to join
    std::map<int, Member> Members{};
    std::map<int, std::int64_t> Applicants{};  // since when they wait
    Json Quest{};                              // the last that the clan has begun; null without one

    int Leader() const;  // 0 without one
};

// All clans, kept over a restart. The first ones are the villagers'.
class Clans {
  public:
    // The authored world tells what each rank may do, and which clans there are from the beginning.
    Clans(Document document, const Json& authored);

    const std::map<int, Clan>& All() const { return _clans; }
    Clan* Find(int id);
    const Clan* Find(int id) const { return const_cast<Clans*>(this)->Find(id); }
    Clan* OfMember(int userID);
    const Clan* OfMember(int userID) const { return const_cast<Clans*>(this)->OfMember(userID); }
    Clan& Found(const std::string& name);  // refuses a name that is taken
    // Empty for who is no member.
    std::string RankOf(int userID) const;
    Json RightsOf(int userID) const;
    bool May(int userID, const std::string& right) const;
    void Save();

  private:
    Document _document;
    Json _rights;
    std::map<int, Clan> _clans{};
    int _nextID = 1;
};
