/*
 * A component that serves as the Neighbours in use during its lifetime, so that other screens can
 * open social boxes without including them.
 */
#pragma once
#include "engine/core/Component.h"
#include "screens/shared/Neighbours.h"

// Opens the profiles, scores and raids of other players.
class ShownNeighbours : public engine::Component, public Neighbours {
  public:
    void OnCreated() override { Neighbours::Use(this); }
    void OnDestroyed() override { Neighbours::Forget(*this); }

    // ShowProfile and ShowClan need this to be true; the other methods check their own panels.
    bool HasProfiles() const override;
    bool ShowProfile(int32_t userID, const std::string& name) override;
    bool ShowClan(int32_t clanID, const std::string& name) override;
    bool ShowClanScreen() override;
    bool ShowNewRaids() override;
    bool ShowClanScores(ClanEffort effort, const std::string& id, const std::string& title) override;
};
