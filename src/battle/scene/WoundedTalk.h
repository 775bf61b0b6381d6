#pragma once
#include <cstdint>

class LevelManager;

// Wounded heroes ask for a potion while the player thinks.
class WoundedTalk {
  public:
    void Begin();             // called when a loaded battle waits for the player's first order
    void BeginAfterOrders();  // called when a batch of actions has played
    void Stop() { _pause = -1; }
    void Forget() { _times = 0; }
    void Count(const LevelManager& board);  // called in each frame

  private:
    void Speak(const LevelManager& board);

    float _pause = -1;  // seconds until a hero speaks; below 0: none will speak
    int32_t _times = 0;
    double _next = -1;
};
