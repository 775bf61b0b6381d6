#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>
#include <vector>

class GUIButton;
class LogWidget;
class StatWidget;
class TestUser;
class TimeWidget;
class ValueWidget;

// Puts generated players on a server, one after another, and shows how fast it answers them. Players start
// only if --server names the server and QUILLVANE_LOAD_PASSWORD holds the password that the new players get.
class TestUserManager : public engine::Component {
  public:
    static engine::Ref<TestUserManager> Instance;

    int32_t ConcurrentUsers = 10;  // players in a run; QUILLVANE_LOAD_PLAYERS replaces this number
    int32_t GamesPerUser = 2;
    std::vector<int32_t> TestAreaIDs{};
    engine::Ref<engine::Object> UserTemplate{}, GameTemplate{};
    std::string MailDomain{};

    engine::Ref<GUIButton> StartButton{};
    engine::Ref<engine::Object> ActiveIcon{};
    engine::Ref<::LogWidget> LogWidget{};
    engine::Ref<ValueWidget> CountUsers{}, CountActiveUsers{}, CountGames{}, CountRequests{};
    engine::Ref<StatWidget> StatCreateGame{}, StatEndTurn{}, StatEndTurn2{};
    engine::Ref<TimeWidget> TimeEndTurn{};

    // Begins the run, once.
    void StartNewUserIfNeeded();
    void CreateSingleTestUser();
    void UserDoneWithGames() { ShowActive(); }
    void Log(const std::string& line);

    void OnCreated() override;

  private:
    bool MayStart();
    void CheckUsers();
    void CreateUser();
    void ShowActive();
    std::string Describe() const;

    int32_t _index = 0;
    bool _isRunning = false;
    std::vector<engine::Ref<TestUser>> _testUsers{};
};
