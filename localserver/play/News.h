#pragma once
#include <cstdint>
#include <map>
#include <string>

class Json;

// What each open game has been told, so that it hears of whatever has changed since. Nothing of it is kept:
// after a restart of the server everything is news.
class News {
  public:
    // The game has started, and hears all of it until it has answered.
    void Start(const std::string& session, std::int64_t now);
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
    struct Game {
        std::int64_t Asked = 0;
        std::map<std::string, Told> Subjects{};
    };
    std::map<std::string, Game> _games{};  // by session
};
