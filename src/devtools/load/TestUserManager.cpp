#include "devtools/load/TestUserManager.h"

#include "devtools/load/LogWidget.h"
#include "devtools/load/StatWidget.h"
#include "devtools/load/TestUser.h"
#include "devtools/load/TestVaneNetwork.h"
#include "devtools/load/TimeWidget.h"
#include "devtools/load/ValueWidget.h"
#include "engine/app/Driver.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "engine/net/HttpClient.h"
#include "gui/buttons/GUIButton.h"
#include "net/connector/VaneConnector.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

AUTHORED(TestUserManager, Component, ConcurrentUsers, GamesPerUser, TestAreaIDs, UserTemplate, GameTemplate,
         MailDomain, StartButton, ActiveIcon, LogWidget, CountUsers, CountActiveUsers, CountGames,
         CountRequests, StatCreateGame, StatEndTurn, StatEndTurn2, TimeEndTurn, StartNewUserIfNeeded,
         CreateSingleTestUser);

namespace {

constexpr const char* IndexKey = "benchIndex";
constexpr double BetweenUsers = 7;
constexpr float PatientSeconds = 120;

std::string OfThisRun(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

}  // namespace

engine::Ref<TestUserManager> TestUserManager::Instance;

void TestUserManager::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    _index = engine::DevicePreferences().GetInt(IndexKey);
    if (const int players = std::atoi(OfThisRun("QUILLVANE_LOAD_PLAYERS").c_str()); players > 0)
        ConcurrentUsers = players;
    ActiveIcon->SetActive(false);
    engine::Driver::Tell("players", [] { return Instance ? Instance->Describe() : ""; });
}

void TestUserManager::Log(const std::string& line) { LogWidget->AddLine(line); }

// ---- users ------------------------------------------------------------------------------------------------

bool TestUserManager::MayStart() {
    std::string why;
    if (VaneConnector::OverrideAddress.empty())
        why = "name the server of this run with --server";
    else if (OfThisRun("QUILLVANE_LOAD_PASSWORD").empty())
        why = "the password of the new players belongs into QUILLVANE_LOAD_PASSWORD";
    if (why.empty()) return true;
    engine::LogInfo("NOT STARTED: " + why);
    Log("NOT STARTED: " + why);
    return false;
}

void TestUserManager::StartNewUserIfNeeded() {
    if (!MayStart() || std::exchange(_isRunning, true)) return;
    // Measures slow replies instead of cutting them off, with a connection for each player.
    TestVaneNetwork::Instance->Connector->TimeOut = PatientSeconds;
    engine::HttpSettings settings = engine::HttpClient::Shared().Settings();
    settings.MaxConnections = std::max(settings.MaxConnections, ConcurrentUsers);
    engine::HttpClient::Shared().Configure(settings);
    CheckUsers();
}

void TestUserManager::CheckUsers() {
    StartButton->SetInteractable(false);
    if (static_cast<int32_t>(_testUsers.size()) < ConcurrentUsers) CreateUser();
    ShowActive();
    CallLater(BetweenUsers, &TestUserManager::CheckUsers);
}

void TestUserManager::CreateSingleTestUser() {
    if (!MayStart()) return;
    CreateUser();
    ShowActive();
}

void TestUserManager::CreateUser() {
    const int32_t index = _index++;
    engine::DevicePreferences().SetInt(IndexKey, _index);
    engine::DevicePreferences().Save();
    engine::Object& object = engine::Copy(*UserTemplate, &Host());
    object.SetName("TU " + std::to_string(index));
    auto& user = *object.Get<TestUser>();
    _testUsers.emplace_back(user);
    user.Username = fmt::format("B{:06}", index);
    user.Email = user.Username + "@" + MailDomain;
    user.Password = OfThisRun("QUILLVANE_LOAD_PASSWORD");
    user.GamesLeftToStart = GamesPerUser;
    user.Init([this] { UserDoneWithGames(); });
    user.CreateOnServer();
}

void TestUserManager::ShowActive() {
    const auto active = static_cast<int32_t>(std::ranges::count_if(_testUsers, &TestUser::IsActive));
    CountActiveUsers->SetValue(active);
    ActiveIcon->SetActive(active > 0);
    if (active == 0) StartButton->SetInteractable(true);
}

// The number of players, and the names of the active ones: "3 B000001 B000002".
std::string TestUserManager::Describe() const {
    std::string text = std::to_string(_testUsers.size());
    for (const auto& user : _testUsers)
        if (user->IsActive) text += " " + user->Username;
    return text;
}
