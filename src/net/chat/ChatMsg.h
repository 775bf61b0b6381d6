#pragma once
#include "engine/core/Clock.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <string>

// One chat message. Messages of the server itself have user ids below 1.
struct ChatMsg : IJSONSerializable {
    int32_t UserID = 0;
    std::string Username{}, Channel{}, Text{};
    int32_t Time = 0;                   // server time, in seconds since 1970
    engine::Clock::Ticks RealTime = 0;  // `Time` as a local date
    bool ServerMessage = false;
    bool IsIdle = false;  // such a message is dropped first when the channel is full

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    friend bool operator==(const ChatMsg& a, const ChatMsg& b) {
        return a.Time == b.Time && a.Text == b.Text && a.Username == b.Username;
    }
};
