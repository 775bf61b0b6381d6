#pragma once
#include "base/Purse.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>

// What a player has changed on another device. Until a device loads the game anew, it may not show these
// changes, and its orders could do something that the player does not expect. Nothing is stored: after a
// restart of the server players with several devices have to load the game anew.
class OtherDevices {
  public:
    using Things = std::set<std::string>;  // by name: "deck2", "card101"

    // NoteLoad: the device has loaded the game, but not the board of a battle. NoteBoard: it has loaded that.
    void NoteLoad(int userID, const std::string& session);
    void NoteBoard(int userID, const std::string& session);
    // The device has changed these things, or the battle.
    void NoteChange(int userID, const std::string& session, const Things& changed);
    void NoteBattle(int userID, const std::string& session);
    void Forget(int userID, const std::string& session);

    // What other devices have changed since this one has loaded the game; none if that is not known or was
    // too much to note.
    std::optional<Things> MissedBy(int userID, const std::string& session) const;
    bool HasMissedMuch(int userID, const std::string& session) const;
    bool HasOldBoard(int userID, const std::string& session) const;

  private:
    struct Device {
        bool HasLoaded = false, HasMissedMuch = false, HasOldBoard = false;
        Things Missed{};
    };
    Device& Open(int userID, const std::string& session);
    const Device* Find(int userID, const std::string& session) const;
    void MakeRoom();

    std::map<int, std::map<std::string, Device>> _devices{};  // by player and session
    // Above this limit the oldest entry is forgotten. If the player has several devices, the forgotten device
    // has to load the game anew before its next order.
    Purse<std::pair<int, std::string>> _purse{4 << 20};
};
