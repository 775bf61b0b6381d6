#pragma once
#include "engine/core/Clock.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <string>

// A private message, to the player or by him.
struct UserMsg : IJSONSerializable {
    int32_t MessageID = 0, FromUserID = 0, ToUserID = 0;
    std::string Username{}, Text{};
    int32_t Time = 0;                   // server time, in seconds since 1970
    engine::Clock::Ticks RealTime = 0;  // `Time` as a local date
    bool Read = false, CanReply = false;
    double Came = engine::Clock::UnscaledTime();  // when it reached this device

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
};
