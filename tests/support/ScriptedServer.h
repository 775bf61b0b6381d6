#pragma once
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

// Keeps what is sent and answers when the test wants it.
struct ScriptedConnector : VaneConnector {
    std::vector<PackagePointer> Sent{};
    // If true, the player's data are loaded when a reply lacks what its order has changed, as in the game.
    bool IsPlain = false;
    void DoSend(const PackagePointer& package) override { Sent.push_back(package); }
    void Answer(size_t n, const std::string& reply) {
        const PackagePointer package = Sent[n];
        if (!IsPlain) {
            package->Shows.clear();
            package->ShowsPack.clear();
        }
        package->ResponseString = reply;
        try {
            package->ResponseJSON = engine::Json::Parse(package->ResponseString);
        } catch (const engine::JsonError&) {
            package->Error = true;
            package->ErrorCode = "JSON";
        }
        ProcessReceivedPackage(package);
    }
    // Answers that nothing has changed. A player's data ("fullinfo") are never empty, even without news.
    void AnswerWithoutNews(size_t n) {
        Answer(n, Sent[n]->QueryValues().Get("a") == "fullinfo" ? R"({"campaign":{"lr":0}})" : "{}");
    }
};

// A signed-in player whose server is the test.
class ScriptedServer : public testing::Test {
  protected:
    void SetUp() override {
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        engine::Object& object = engine::Object::Create("Network");
        object.SetActive(false);
        Network = &object.Add<VaneNetwork>();
        Connector = &object.Add<ScriptedConnector>();
        Network->Connector = Connector;
        object.SetActive(true);
        Network->UserID = 55;
        Network->SharedID = "ab12";
        Network->SharedKey = "00ff";
    }
    void TearDown() override { engine::World::Instance().Reset(); }
    void Connect() { Network->SetupConnection(); }

    static void Frames(int count = 1, double seconds = 0.1) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }
    // The last request that has this value, such as Sent("a", "deck"); null if there is none.
    VanePackage* Sent(std::string_view key, std::string_view value) const {
        for (auto package = Connector->Sent.rbegin(); package != Connector->Sent.rend(); ++package)
            if ((*package)->QueryValues().Get(key) == value) return package->get();
        return nullptr;
    }
    // Answers the last request.
    void Answer(const std::string& reply) { Connector->Answer(Connector->Sent.size() - 1, reply); }
    void AnswerWithoutNews() { Connector->AnswerWithoutNews(Connector->Sent.size() - 1); }

    VaneNetwork* Network = nullptr;
    ScriptedConnector* Connector = nullptr;
};
