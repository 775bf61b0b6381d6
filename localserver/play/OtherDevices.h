#pragma once
#include <cstdint>
#include <map>
#include <string>

// A player may have his game open on two devices. What he does on one of them the other does not show, and an
// order that was given there would undo it: it has to load everything anew first. Nothing of it is kept: whom
// the server does not know is taken for up to date.
class OtherDevices {
  public:
    // This one knows everything now.
    void NoteLoad(int userID, const std::string& session);
    // This one has changed something.
    void NoteChange(int userID, const std::string& session);
    bool HaveChanged(int userID, const std::string& session) const;

  private:
    struct Player {
        std::int64_t Changes = 0;
        std::map<std::string, std::int64_t> Known{};  // how many of them, by session
    };
    std::map<int, Player> _players{};
};
