#pragma once
#include "engine/core/Component.h"

#include <string>

// Tells the attribution service of the milestones of a player. Unless EnableAttribution is set and there is a
// key, nothing is sent and nothing counted.
class AttributionManager : public engine::Component {
  public:
    static engine::Ref<AttributionManager> Instance;

    bool EnableAttribution = false;
    std::string AttributionKey{};

    void Event_Progress(int32_t progress);  // reports the player's progress in the campaign, each step once
    void Event_VideoWatchStart();
    void Event_VideoWatchCompleted();
    void Event_IAP(const std::string& /*product*/) {}

    void OnCreated() override;
    void OnStarted() override;

  private:
    void CountVideo(const char* counter, const char* event);

    bool _initialized = false;
};
