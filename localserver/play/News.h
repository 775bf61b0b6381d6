#pragma once
#include "base/Purse.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <set>
#include <string>

class Json;

// What has changed for each player. No change counts as told until a client has said that it has arrived:
// changes are numbered, an answer names those that it tells, and a refresh names the last one up to which all
// have come. So each device of a player hears of everything. Nothing of it is kept: after a restart of the
// server everything is news.
class News {
  public:
    using Number = std::int64_t;
    // An answer tells all that has changed after the one and up to the other.
    struct Span {
        Number After = 0, Last = 0;
    };
    // What would be too much to look through in each minute: it is noted when it changes.
    enum Things : std::size_t { Cards, Decks, Gifts };

    News();
    Number LastOf(int userID);
    // Tells the subject as it is now, and gives the number of its last change. A number in it that has only
    // gone by the seconds has not changed, as clients count them themselves.
    Number Tell(int userID, const std::string& subject, const Json& value, std::int64_t now);
    void Tell(int userID, Things things, const std::set<int>& changed);
    std::set<int> ChangedAfter(int userID, Things things, Number heard);

    // The number that a client says, or 0 if the server has forgotten since what came after it: then it hears
    // everything. A client that never says one has heard whatever it was sent.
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
        std::array<std::map<int, Number>, 3> Changed{};  // by kind of things
        std::map<std::string, Number> Sent{};            // by session
    };
    Player& Open(int userID);
    void Grow(int userID, std::size_t bytes);

    Number _last = 0;
    std::map<int, Player> _players{};
    // Room for some 2,500 players. One whose news had to go hears everything again, with each refresh if all
    // are there at once.
    Purse<int> _purse{64 << 20};
};
