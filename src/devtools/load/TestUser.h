#pragma once
#include "engine/core/Component.h"

#include <functional>
#include <string>

// A generated player, who signs up, loads the player's data and plays one battle after another. Each step
// begins with the reply to the previous one: after a failed request the player stops, but still counts as
// active.
class TestUser : public engine::Component {
  public:
    int32_t UserID = 0;  // 0 until the user has signed up
    std::string Username{}, Email{}, Password{};
    std::string SharedKey{};   // signs the user's requests
    std::string SessionKey{};  // empty without a session
    int32_t GamesLeftToStart = 0;
    float StartGameDelay = 1;  // seconds of game time between two battles
    bool IsActive = false;

    void Init(std::function<void()> gamesDone);
    void CreateOnServer();
    void StartSession();
    void GetFullInfo();
    void StartGame();
    void GameDone();
    void TellStop(const std::string& why) const;  // logs why the player stops

  private:
    std::function<void()> _gamesDone{};
};
