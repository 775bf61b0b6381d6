#pragma once
#include "base/Purse.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>

class Json;

// What each open game has been told, so that it hears of whatever has changed since. Nothing of it is kept:
// after a restart of the server everything is news.
class News {
  public:
    // The game has started, and hears all of it until it has answered.
    void Start(const std::string& session) { Forget(session); }
    void Forget(const std::string& session);
    void Tell(const std::string& session, const std::string& subject, const Json& value, std::int64_t now);
    // Whether the game has to hear of it, which is then done. Each change is told twice: the first reply may
    // be lost. A number that has only gone by the seconds is none, as clients count them themselves.
    bool Changes(const std::string& session, const std::string& subject, const Json& value, std::int64_t now);

  private:
    struct Told {
        std::string Text{};
        std::int64_t Time = 0;
        bool IsHeard = false;
    };
    using Game = std::map<std::string, Told>;  // by subject
    static std::size_t SizeOf(const Told& told);
    void Keep(const std::string& session, Told& told, Told now);

    std::map<std::string, Game> _games{};  // by session
    Purse<std::string> _purse{8 << 20};    // whoever comes back after that hears everything again
};
