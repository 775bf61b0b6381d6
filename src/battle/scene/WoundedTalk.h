#pragma once
#include <cstdint>

class LevelManager;

// Wounded heroes ask for a potion while the player thinks.
class WoundedTalk {
  public:
    void Begin();  // the player's turn, or a battle that goes on
    void BeginAfterOrders();
    void Stop() { _pause = -1; }
    void Forget() { _times = 0; }
    void Count(const LevelManager& board);  // each frame

  private:
    void Speak(const LevelManager& board);

    float _pause = -1;  // seconds; below 0: nobody speaks
    int32_t _times = 0;
    double _next = -1;
};
