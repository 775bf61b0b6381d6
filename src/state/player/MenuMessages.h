#pragma once
#include "state/upward/Records.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

// The messages that the player is shown in the menu, oldest first. This device keeps them, also over a
// restart, until he has seen them. Those about gifts are not kept: the server sends them again.
class MenuMessages {
  public:
    using Message = Records::Message;

    void Load();                             // those that this device has kept for the player
    void Read(const engine::Json& section);  // those in a reply
    void Tell(Message message);
    std::optional<Message> GetMessage(std::string_view type = {}) const;  // an empty type means any
    void MessageShownCorrectly(const Message& message);
    void PacksSeen();  // drops the messages about packs
    // The server numbers its messages, and repeats them until a refresh tells it the last number. 0: none.
    int32_t LastArrived() const { return _lastArrived; }

  private:
    void Queue(Message message);
    void Keep() const;

    std::vector<Message> _messages{};
    int32_t _lastArrived = 0;
};
