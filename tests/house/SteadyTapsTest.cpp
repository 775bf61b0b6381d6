// A player who knows the game taps about twice a second, often on controls that have only just appeared.
#include "house/Customer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>

namespace {

class SteadyTaps : public testing::Test, protected Customer {
  protected:
    // Taps while `next` gives a point, fewer than 40 times. Returns the highest number of taps in a row that
    // had no effect.
    int TapOn(const std::function<std::string()>& next) {
        constexpr int Patience = 40;
        int unheard = 0, most = 0, taps = 0;
        for (std::string at = next(); !at.empty() && ++taps < Patience; at = next()) {
            unheard = Ask("poke " + at) == "ok" ? 0 : unheard + 1;
            most = std::max(most, unheard);
            Pass(0.35);
        }
        EXPECT_LT(taps, Patience) << "he is stuck";
        return most;
    }
};

TEST_F(SteadyTaps, WorkSoonAfterTheirTargetHasAppeared) {
    SignUp();
    Do("tap ButtonShop/Button; skip 2; tap TabGold; skip 1");
    const auto pack = [&] { return PointIn(Ask("controls"), "PackCards/Cards/GUICard"); };
    // The second tap on the same place buys, so it only works once the player can have seen the price.
    EXPECT_LE(TapOn([&] { return Ask("at PackCards").starts_with("ok") ? "" : "404 208"; }), 2);
    ASSERT_TRUE(Within(10, [&] { return !pack().empty(); }));
    const auto leadsOn = [&]() -> std::string {
        if (!Ask("at PackCards").starts_with("ok")) return {};
        const std::string card = pack(), done = PointIn(Ask("controls"), "ButtonCardsDone");
        return !done.empty() ? done : !card.empty() ? card : "640 650";
    };
    EXPECT_LE(TapOn(leadsOn), 1) << "nobody need think about these";

    Do("skip 1; tap ButtonBack; skip 2");
    Do("tap ButtonDecks/Button; skip 2; tap DeckSelectItem/Content/Back; skip 2");
    Ask("tap MessageBoxInfo/Panel/ButtonOK");
    Do("skip 1");
    int left = 8;
    const auto changes = [&]() -> std::string {
        if (--left < 0) return {};
        const std::string controls = Ask("controls"), name = left % 2 == 0 ? "ButtonAdd" : "ButtonRemove";
        const std::string button = PointIn(controls, name);
        return !button.empty() ? button : PointIn(controls, "CardList/CR: 0");
    };
    EXPECT_LE(TapOn(changes), 1);
}

}  // namespace
