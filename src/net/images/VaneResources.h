#pragma once
#include "engine/core/Component.h"

#include <string>

// Fetches single pictures that the game server publishes beside the bundles. They are looked at and dropped:
// the log tells of them.
class VaneResources : public engine::Component {
  public:
    static engine::Ref<VaneResources> Instance;
    void RegisterResourceImage(const std::string& name);

    void OnCreated() override;
    void OnStarted() override { RegisterResourceImage("prodHouse"); }
};
