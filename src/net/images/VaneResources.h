#pragma once
#include "engine/core/Component.h"

#include <string>

// Fetches single pictures that the game server publishes beside the bundles. The pictures are decoded and
// dropped; only the log mentions them.
class VaneResources : public engine::Component {
  public:
    static engine::Ref<VaneResources> Instance;
    void RegisterResourceImage(const std::string& name);

    void OnCreated() override;
    void OnStarted() override { RegisterResourceImage("prodHouse"); }
};
