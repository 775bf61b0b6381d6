#pragma once
#include "base/Purse.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>

// A player may have his game open on two devices. What he does on one of them the other does not show until
// it loads everything anew; an order that was given there may not mean what its player has seen. Nothing of
// it is kept over a restart of the server: a player who has several devices loads anew then.
class OtherDevices {
  public:
    using Things = std::set<std::string>;  // by name: "deck2", "card101"

    // This one knows everything now but the board of the battle, or that.
    void NoteLoad(int userID, const std::string& session);
    void NoteBoard(int userID, const std::string& session);
    // This one has changed something.
    void NoteChange(int userID, const std::string& session, const Things& changed);
    void NoteBattle(int userID, const std::string& session);
    void Forget(int userID, const std::string& session);

    // What others have changed since it has loaded; none if the server can't know, or if it was too much to
    // be kept.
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
    // The device that has not loaded for the longest has to do it before it gives an order.
    Purse<std::pair<int, std::string>> _purse{4 << 20};
};
