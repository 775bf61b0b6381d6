#pragma once
#include "engine/data/Json.h"

#include <string>

// What the player has changed and the server has not confirmed yet, kept on this device: whoever closes the
// game before the line is back, or is behind another device, finds it at the next start, or reads that it was
// not saved.
class UnsavedEdits {
  public:
    explicit UnsavedEdits(std::string name) : _name(std::move(name)) {}

    // What the last start has left behind, once for each player; absent if there is nothing. Ask as soon as
    // the server has told what it has itself.
    engine::Json TakeLeft();
    // He was at it until a few minutes ago: it is newer than what another device has made of the same.
    bool AreRecent() const { return _areRecent; }
    void Keep(const std::string& json);  // as it stands now, empty for nothing; only after TakeLeft
    static void TellLost(const std::string& title, const std::string& changed);
    static void TellPartlyLost(const std::string& title, const std::string& changed);  // to another device

  private:
    std::string _name;
    std::string _key{}, _kept{};  // of this player, and as it stands on the device
    bool _areRecent = false;
};
