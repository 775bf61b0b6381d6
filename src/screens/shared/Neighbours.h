#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

// Shows profiles, scores and raids of other players. Each call returns whether something was shown.
class Neighbours : public engine::Upward<Neighbours> {
  public:
    virtual ~Neighbours() = default;
    virtual bool HasProfiles() const { return false; }  // if false, names can't be tapped
    virtual bool ShowProfile(int32_t /*userID*/, const std::string& /*name*/) { return false; }
    virtual bool ShowClan(int32_t /*clanID*/, const std::string& /*name*/) { return false; }
    virtual bool ShowClanScreen() { return false; }  // the player's own clan, or those that he can join
    // Shows new raids on the player's keep. Returns false while the report is open already.
    virtual bool ShowNewRaids() { return false; }
    // The scores of each member in a quest or an event of the clan.
    enum class ClanEffort { Area, Event };
    virtual bool ShowClanScores(ClanEffort, const std::string& /*id*/, const std::string& /*title*/) {
        return false;
    }
};
