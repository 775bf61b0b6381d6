#pragma once
#include "ActionTest.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/reporting/ErrorReporter.h"
#include "state/cards/ServerCard.h"
#include "support/LocalServer.h"
#include "support/Until.h"

// A signed-in player whose battles run on the local server. Figures and boards have no models, so a battle
// loads at once.
class ServerBattleTest : public testing::Test {
  protected:
    struct Loaded : BareBoard {
        void LoadBattle(const engine::Json& reply) override {
            Stand(reply);
            IsLoading = false;
        }
        bool IsLoading = false;
    };
    // Loads the battle again after a lost answer, or if its board may differ from the server's.
    struct Reloads : Twins::Exits {
        void ReloadBattle(int32_t gameID) override {
            Board->IsLoading = true;
            Quillvane::GameManager::Instance->Battles.LoadGame(gameID);
        }
        Loaded* Board = nullptr;
    };

    // `profile`: JSON members that change this new player's data on the server.
    void SignIn(Reloads& exits, const std::string& profile = {}) {
        engine::StartEngine();
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        VaneConnector::OverrideAddress = Server.Url();
        engine::Object& object = engine::Object::Create("Network");
        object.SetActive(false);
        Network = &object.Add<VaneNetwork>();
        Network->Connector = Connector = &object.Add<VaneConnectorHTTP>();
        object.Add<ErrorReporter>();
        object.SetActive(true);
        engine::Object& records = engine::Object::Create("Player");
        records.SetActive(false);
        Hub = &records.Add<Quillvane::GameManager>();
        Hub->ServerCampaign = &records.Add<ServerCampaign>();
        records.SetActive(true);
        engine::Object& place = engine::Object::Create("Board");
        place.Add<TileManager>();
        Board = exits.Board = &place.Add<Loaded>();
        Network->SignIn.GooglePlay_LoginByDevice();
        ASSERT_TRUE(Until([&] { return Network->UserID >= 1000; }));
        if (!profile.empty()) Profile(profile);
        Network->SetInitialUsername("Ann");
        ASSERT_TRUE(Until([&] { return Hub->ReadyToPlay(); }));
    }
    void TearDown() override {
        engine::ResetEngine();
        VaneConnector::OverrideAddress.clear();
    }

    // Changes the player's data on the server, and returns all of them.
    engine::Json Profile(const std::string& changes = {}) const {
        return engine::Json::Parse(Server.Control(
            "profile",
            fmt::format(R"({{"uid":{}{}{}}})", Network->UserID, changes.empty() ? "" : ",", changes)));
    }
    bool TakesOrders() const {
        return Board->ReadyForPlay() && !Board->IsLoading && !Board->PerformingActions() &&
               !Board->Link.SendingActions();
    }

    LocalServer Server{};
    VaneNetwork* Network = nullptr;
    VaneConnectorHTTP* Connector = nullptr;
    Quillvane::GameManager* Hub = nullptr;
    Loaded* Board = nullptr;
    Twins::Panel Panel{};
    Twins::Texts Texts{};
    Twins::Story Story{};
    Twins::Boxes Boxes{};
    Twins::Banners Banners{};
};
