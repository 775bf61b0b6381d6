#pragma once
#include "foundation/records/JSONSerializable.h"

// A harder way to play an area. ServerRules holds all modes; areas and battles make copies of them.
class ChallengeMode : public IJSONSerializable {
  public:
    ChallengeMode() = default;
    ChallengeMode(const ChallengeMode& mode, bool completed) : ChallengeMode(mode) { Completed = completed; }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    std::string ID{}, Title{}, Desc{};
    bool Completed = false;
    int32_t Level = 0;
};
