// The player makes a card, skips the rest of the time for gems, and claims it: the server has it. With a
// premium account he makes two at once.
#include "engine/data/Json.h"
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <string>

namespace {

class MakingACard : public testing::Test, protected DrivenClient {
  protected:
    void SetUp() override {
        Do("wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Consent/Box");
        Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2; quit");
        EXPECT_EQ(Client->End(), 0);
        // The player has fought a battle, and has had today's login reward.
        Server.Control("profile", R"({"uid":1000,"gems":50,"notes":{"battles":1,"login":{"streak":1,"day":)" +
                                      Server.Today() + "}}}");
        OpenWorkshop();
    }
    void OpenWorkshop() {
        StartClient();
        Do("wait ButtonWorkshop 20; skip 2; tap ButtonWorkshop/Button; skip 2");
    }
    // "COPIES, VELLUM, GEMS": what the player has on the server; COPIES are those of this card.
    std::string Owned(const std::string& card) {
        const engine::Json player = engine::Json::Parse(Server.Control("profile", R"({"uid":1000})"));
        return player["cards"][card][0].TextOr("0") + ", " + player["cards"]["401"][0].TextOr("0") + ", " +
               player["gems"].TextOr("0");
    }
};

TEST_F(MakingACard, ByTapGoesOnAfterARestart) {
    Do("tap ButtonCraft; skip 1; tap ButtonAbilities; skip 2; tap Cards/CR: 0; skip 2");
    Do("tap Slot1/Result/ResultCard/ResultCard; skip 2");
    EXPECT_EQ(Owned("105"), "0, 18, 50");
    Do("quit");
    EXPECT_EQ(Client->End(), 0);

    OpenWorkshop();
    Do("tap Slot1/Result/Skip/ButtonSkip; gone Slot1/Result/Skip/ButtonSkip 20; skip 2");
    Do("tap Slot1/Result/ResultCard/ResultCard; skip 2");
    EXPECT_EQ(Owned("105"), "1, 18, 49");
    EXPECT_EQ(Ask("text Slot1/Result/ResultCard/ResultCard/Banner/Text").substr(0, 5), "error")
        << "it is free";
}

TEST_F(MakingACard, AtTheSecondPlaceNeedsThePremiumAccount) {
    const std::string toDecks = "tap ButtonBack; skip 2; tap ButtonDecks/Button; skip 2";
    Do(toDecks);
    EXPECT_EQ(Ask("at ButtonPageRight").substr(0, 5), "error") << "one page of decks";
    Do("tap ButtonBack; skip 2; tap ButtonWorkshop/Button; skip 2; tap Slot2/Result/ResultCard/ResultCard; "
       "skip 1");
    Do("tap ButtonBuyOffer; wait MessageBox/Panel/Buttons/ButtonOK 10; skip 1");
    Do("tap MessageBox/Panel/Buttons/ButtonOK; skip 1; tap ButtonCraft; skip 1; tap ButtonAbilities; skip 2");
    for (const char* place : {"Slot1", "Slot2"})
        Do("tap Cards/CR: 0; skip 2; tap " + std::string(place) + "/Result/ResultCard/ResultCard; skip 2");
    EXPECT_EQ(Owned("105"), "0, 16, 50");
    Do("at Slot1/Result/Skip/ButtonSkip; at Slot2/Result/Skip/ButtonSkip");

    Do("tap ButtonBack; skip 2; " + toDecks + "; at ButtonPageRight");
}

}  // namespace
