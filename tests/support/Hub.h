#pragma once
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "support/ScriptedServer.h"

// A GameManager with rules and a campaign, for tests of code that reads them.
class HubTest : public ScriptedServer {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        engine::Object& object = engine::Object::Create("Hub");
        object.SetActive(false);  // so it sends no requests
        Hub = &object.Add<Quillvane::GameManager>();
        Hub->ServerRules = std::make_shared<ServerRules>();
        Hub->ServerCampaign = Campaign = &object.Add<ServerCampaign>();
        Hub->MakeCurrent();
        LostPayments::Use(&Hub->Payments);
        Rules = Hub->ServerRules.get();
    }
    void TearDown() override {
        LostPayments::Use(nullptr);
        ScriptedServer::TearDown();
    }

    // Refuses the last request. If that was a payment or a claim, the client loads the player's data again,
    // which have not changed.
    void Refuse(const std::string& reply) {
        Answer(reply);
        Frames();
        if (Connector->Sent.back()->QueryValues().Get("a") == "fullinfo") AnswerWithoutNews();
    }

    Quillvane::GameManager* Hub = nullptr;
    ServerRules* Rules = nullptr;
    ServerCampaign* Campaign = nullptr;
};
