#pragma once
#include "base/Files.h"

#include <cstdint>
#include <map>
#include <string>

// What each player's quests have counted: three a day and one for all of them, and achievements that last.
class Quests {
  public:
    explicit Quests(Document document);

    // Everything, as the client asks for it when a day has ended.
    Json Section(int userID, std::int64_t now);
    // The player has done what quests count: "win", "area", "craft", "raid", "potion", "gauntlet". Returns
    // what has changed, for the key "qUpd"; null when nothing has.
    Json Count(int userID, const std::string& deed, int times, std::int64_t now);
    // The reward of a daily quest ("d") or achievement ("a"), once. Refuses when none is waiting.
    Json Claim(int userID, const std::string& kind, const std::string& id, std::int64_t now);

  private:
    struct Progress {
        int Count = 0;
        int Taken = 0;  // rewards
    };
    struct Book {
        std::int64_t Day = 0;
        int Streak = 0;          // days in a row with all quests done
        bool IsRenewed = false;  // a new day has come that the client has not been told of
        std::map<std::string, Progress> Daily{}, Lasting{};
    };

    Book& Open(int userID, std::int64_t now);
    void Save();

    Document _document;
    std::map<int, Book> _books{};
};
