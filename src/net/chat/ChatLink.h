#pragma once

// What the player's records ask of the chat. Without one nothing happens.
class ChatLink {
  public:
    virtual ~ChatLink() = default;
    virtual void RequestChannelListUpdate() {}  // the player has joined or left a clan

    static ChatLink& Instance();
    static void Use(ChatLink* chat);
};
