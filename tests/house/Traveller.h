#pragma once
#include "house/DrivenClient.h"
#include "support/Riches.h"

#include <sstream>
#include <string>

// A player who goes through the world. Each battle is won at the end of its first turn, and boxes are closed
// as they come.
class Traveller : public DrivenClient {
  public:
    using DrivenClient::DrivenClient;

    void SignIn() { Do("wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Consent/Box"); }
    void AcceptName() {
        Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2");
    }
    // Restarts the client, with a player who has five heroes, many cards and today's login reward.
    void StartRich() {
        Do("quit");
        EXPECT_EQ(Client->End(), 0);
        Server.Control("profile", R"({"uid":1000,)" + std::string(Riches) +
                                      R"(,"notes":{"battles":1,"login":{"streak":1,"day":)" + Server.Today() +
                                      "}}}");
        StartClient();
        Do("wait ButtonDecks 20; skip 2");
    }
    void Fight() {
        for (int i = 0; i < 400; ++i) {
            if (Ask("screen") == "ok PanelCampaignMap") return;
            GoOn();
            Do("skip 1");
        }
        FAIL() << "no way leads to the map: " << Ask("battle");
    }
    // Taps where a tutorial points, or else a control that leads on.
    void GoOn() {
        std::string point = DeckHint();
        if (const std::string controls = Ask("controls"); point.empty() && controls != "ok")
            point = NextPoint(controls);
        if (!point.empty()) Ask("tap " + point);
    }
    void Open(const std::string& area) {
        Do("wait Area: " + area + " 10; skip 14");
        for (int i = 0; i < 10 && Ask("screen") != "ok CampaignMapAreaBox"; ++i) {
            // First cancels the messages that the map shows, since they lead elsewhere.
            const bool isFree = Ask("battle").starts_with("ok PanelCampaignMap - ");
            if (isFree || Ask("tap MessageBox/Panel/Buttons/ButtonCancel") != "ok")
                Ask("tap " + (isFree ? "Area: " + area : NextPoint(Ask("controls"))));
            Do("skip 2");
        }
        EXPECT_EQ(Ask("screen"), "ok CampaignMapAreaBox") << area << ": " << Ask("battle");
    }

  protected:
    // The point of a control that leads on; never one that leaves the battle. If it is the button that ends
    // the turn, the server will end the battle as won.
    std::string NextPoint(const std::string& controls) {
        for (const char* wanted : {"ButtonContinue", "ButtonCardsDone", "ButtonDeck", "ButtonAlone",
                                   "ButtonOK", "ButtonSubmit", "ButtonEndTurn", ""}) {
            std::istringstream list(controls);
            for (std::string each; std::getline(list >> std::ws, each, ';');) {
                const size_t y = each.rfind(' '), x = each.rfind(' ', y - 1);
                const std::string name = each.substr(0, x).substr(each.rfind('/', x) + 1);
                const bool leaves = name == "ButtonBack" || name == "ButtonMenu" || name == "ButtonResign" ||
                                    name == "ButtonChat";
                if (*wanted ? name != wanted : leaves) continue;
                if (name == "ButtonEndTurn") Server.Control("battle", R"({"end":"won"})");
                return each.substr(x + 1);
            }
        }
        return {};
    }
};
