#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

// What there is to see of other players. Each call says whether something was shown.
class Neighbours : public engine::Upward<Neighbours> {
  public:
    virtual ~Neighbours() = default;
    virtual bool HasProfiles() const { return false; }  // else names can't be tapped
    virtual bool ShowProfile(int32_t /*userID*/, const std::string& /*name*/) { return false; }
    virtual bool ShowClan(int32_t /*clanID*/, const std::string& /*name*/) { return false; }
    virtual bool ShowClanScreen() { return false; }  // the player's own clan, or those that he can join
    virtual bool ShowNewRaids() { return false; }    // on the player's defence; not while the report is open
    // What each member has done for a quest or an event of the clan.
    enum class ClanEffort { Area, Event };
    virtual bool ShowClanScores(ClanEffort, const std::string& /*id*/, const std::string& /*title*/) {
        return false;
    }
};
