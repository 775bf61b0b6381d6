#pragma once
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

// A place that a whole clan conquers together. Its map data is the campaign's area of the same id.
class ServerClanArea : public IJSONSerializable {
  public:
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    bool IsActive() const { return Life >= 1 && Life < LifeTotal; }  // begun by the clan, but not beaten

    int32_t AreaID = 0;
    std::string Name{};
    int32_t DiffLevel = 0;
    int32_t LifeTotal = 0, Life = 0;
    bool LockedForUser = false;  // the player may not take part
    std::string LockedMessage{};
    std::shared_ptr<Timer> DeadlineTimer{};
};
