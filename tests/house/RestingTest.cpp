// An unchanged screen is not drawn again, and still shows what a fresh drawing would.
#include "house/Traveller.h"

#include <gtest/gtest.h>

#include <sstream>
#include <string>

namespace {

class Resting : public testing::Test, protected Traveller {
  protected:
    struct Seen {
        int Stale = -1, Frames = -1;
    };
    Seen Look() {
        Seen seen;
        std::istringstream(Ask("stale").substr(2)) >> seen.Stale >> seen.Frames;
        return seen;
    }
};

TEST_F(Resting, ScreensShowWhatAFreshDrawingWould) {
    SignIn();
    AcceptName();
    StartRich();
    Do("paint Changes; skip 1");
    EXPECT_EQ(Look().Stale, 0) << "the menu, whose button pulses";
    for (const auto& [way, screen] : {std::pair("ButtonDecks/Button", "PanelDeckManagerSelect"),
                                      {"ButtonQuests/Button", "PanelQuests"},
                                      {"ButtonShop/Button; skip 2; tap TabOffers", "ShopOffers"},
                                      {"ButtonShop/Button; skip 2; tap TabGems", "ShopGems"},
                                      {"ButtonShop/Button; skip 2; tap TabWar", "ShopWar"},
                                      {"ButtonInventory/Button; skip 10", "PanelInventory"},
                                      {"ButtonClan/Button", "PanelNoClan"},
                                      {"ButtonOptions/Button", "PanelMainOptions"}}) {
        Do("tap " + std::string(way) + "; skip 3");
        EXPECT_EQ(Ask("screen"), "ok " + std::string(screen));
        const int before = Look().Frames;
        Do("skip 10");
        const Seen seen = Look();
        EXPECT_EQ(seen.Stale, 0) << screen;
        // Of the 100 frames only few are drawn: by the last Look(), and for each new second of a clock.
        EXPECT_LE(seen.Frames - before, 20) << screen;
        for (int i = 0; i < 5 && Ask("screen") != "ok PanelReady"; ++i) Do("key Escape; skip 2");
    }
}

}  // namespace
