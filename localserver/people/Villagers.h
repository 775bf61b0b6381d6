#pragma once
#include "play/Profile.h"

#include <map>
#include <optional>
#include <string>

class Campaign;

// Sixty people who live on this server, so that nobody plays alone. All that one is and owns follows from his
// number.
class Villagers {
  public:
    static constexpr int FirstID = 1'000'000, Number = 60;

    // The names that they are made of, and what they say.
    Villagers(Json authored, const Campaign& campaign);

    static bool IsOne(int userID) { return userID >= FirstID && userID < FirstID + Number; }
    std::string NameOf(int userID) const;
    void Rename(int userID, const std::string& name) { _names[userID] = name; }
    // With heroes, a deck and a keep.
    Profile ProfileOf(int userID) const;
    const Json& Authored() const { return _authored; }

  private:
    Json _authored;
    const Campaign& _campaign;
    std::map<int, std::string> _names{};  // that a test has given
};
