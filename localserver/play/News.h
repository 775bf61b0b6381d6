#pragma once
#include "base/Purse.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <set>
#include <string>

class Json;

// The changes that each player's devices have to be told. Changes are numbered. A reply names the changes
// that it has, and a refresh names the last change up to which the device has received all; later ones are
// sent again. Nothing is stored: after a restart of the server all is sent again.
class News {
  public:
    using Number = std::int64_t;
    // The changes that a reply has: those after `After`, up to `Last`.
    struct Span {
        Number After = 0, Last = 0;
    };
    // Things of which a player has too many to compare them each minute: their changes are noted when they
    // happen.
    enum Things : std::size_t { Cards, Decks, Gifts };

    News();
    Number LastOf(int userID);
    // Compares the subject with its last value and returns the number of its last change. A countdown is no
    // change, since clients count down on their own.
    Number Tell(int userID, const std::string& subject, const Json& value, std::int64_t now);
    void Tell(int userID, Things things, const std::set<int>& changed);
    std::set<int> ChangedAfter(int userID, Things things, Number heard);

    // The last change that the device has received: the number that it says, or if it says none, the last one
    // that it was sent. 0 if the server does not know all later changes any more: then the device gets
    // everything.
    Number HeardBy(int userID, const std::string& session, Number said);
    void NoteSent(int userID, const std::string& session, const Span& span);
    void Forget(int userID, const std::string& session);

  private:
    struct Subject {
        std::string Text{};
        std::int64_t Time = 0;
        Number Changed = 0;
    };
    struct Player {
        Number First = 0, Last = 0;
        std::map<std::string, Subject> Subjects{};
        std::array<std::map<int, Number>, 3> Changed{};  // for each of `Things`: the last change by id
        std::map<std::string, Number> Sent{};            // the last change that was sent, by session
    };
    Player& Open(int userID);
    void Grow(int userID, std::size_t bytes);

    Number _last = 0;
    std::map<int, Player> _players{};
    // Has room for about 2,500 players. A player who was removed gets everything again at the next refresh.
    Purse<int> _purse{64 << 20};
};
