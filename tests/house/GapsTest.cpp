// Packets get lost, and no connection does: what was ordered meanwhile reaches the server when the player has
// long been told that it was not done. Whatever he then sees is true, and stays so.
#include "house/Breaks.h"
#include "support/LossyWay.h"

namespace {

class Gaps : public Breaks {
  protected:
    static constexpr double Speed = 10;  // client, server and packets live so much faster than the test

    void SetUp() override {
        Way = _way.Url();
        Server.Control("fault", R"({"page":"play","a":"fullinfo","times":2,"do":"add",
                                    "values":{"network":{"to":1,"cto":1}}})");  // ten of its seconds
        Breaks::SetUp();
    }
    void Live(double seconds) {
        using Clock = std::chrono::steady_clock;
        const auto start = Clock::now();
        for (double lived = 0; lived < seconds;) {
            const std::chrono::duration<double> taken = Clock::now() - start;
            const double next = std::min(taken.count() * Speed, seconds) - lived;
            if (next > 0.2 || lived + next >= seconds) {
                Do("skip " + std::to_string(next));
                lived += next;
                _told += Ask("text ConnectionErrorLabel") + "\n";
            } else {
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        }
        Server.Control("clock", R"({"seconds":)" + std::to_string(static_cast<int>(seconds)) + "}");
    }
    bool Settles(const std::function<std::string()>& difference) {
        for (int i = 0; i < 40 && !difference().empty(); ++i) Live(1);
        return difference().empty();
    }
    size_t Effects() const { return Journal()["effects"].Size(); }
    // Returns whether he has what he wanted, in spite of all.
    bool Lose(const Order& order, const std::function<std::string()>& difference) {
        if (!order.Way.empty()) Do(order.Way);
        Live(2);
        const size_t before = Effects();
        size_t ordered = 1;
        _told.clear();
        _way.LosePackets(true);
        Do(order.Taps);
        Live(GetParam() / 2);
        if (order.Name == "purchase") {
            Do("tap 325 458");  // he is impatient
            ++ordered;
        }
        Live(GetParam() / 2);
        _way.LosePackets(false);
        Live(12);  // until he has given up what was sent last
        EXPECT_TRUE(Settles(difference)) << difference();
        const size_t done = Effects() - before;
        if (!order.IsPaid) return true;
        EXPECT_LE(done, ordered);
        EXPECT_EQ(done < ordered, _told.find("Failed") != std::string::npos) << _told;
        return done > 0;
    }
    void ExpectNothingLate(const std::function<std::string()>& difference) {
        const size_t effects = Effects();
        Live(110);
        EXPECT_EQ(difference(), "");
        EXPECT_EQ(Effects(), effects);
    }

  private:
    LossyWay _way{Server.Address, 8081, Speed};
    std::string _told{};  // by the banner
};

TEST_P(Gaps, WhatWasGivenUpIsNeverPaid) {
    const auto difference = [this] { return Difference(); };
    for (const Order& order : OrdersInTheMenu()) {
        SCOPED_TRACE(order.Name);
        const size_t effects = Effects();
        if (!Lose(order, difference)) {
            Do(order.Taps);
            Live(5);
            EXPECT_TRUE(Settles(difference)) << difference();
            EXPECT_GT(Effects(), effects) << "he can't order it again";
        }
        if (order.Name == "pack") EmptyPack();
        EXPECT_EQ(Ask("screen"), "ok " + order.Screen) << Ask("battle");
    }
    ExpectNothingLate(difference);
}

TEST_P(Gaps, TheBattleGoesOnFromTheBoardThatHeSees) {
    EnterBattle();
    const auto difference = [this] { return BoardDifference(); };
    const std::string tile = Ask("at " + Ask("aim").substr(3)).substr(3);
    const Order orders[] = {
        {"move", "actions", "", "tap " + tile + "; skip 0.4; tap " + tile},
        {"card", "actions", "tap 640 155; skip 1", "tap CardDisplay/Cards/GUICard"},
        {"end of turn", "actions", "", "tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK"}};
    for (const Order& order : orders) {
        SCOPED_TRACE(order.Name);
        Lose(order, difference);
        ReachOwnTurn();
    }
    ExpectNothingLate(difference);
    const std::string before = Ask("battle");
    Do(orders[2].Taps);
    ReachOwnTurn();
    EXPECT_TRUE(Settles(difference)) << difference();
    EXPECT_NE(Ask("battle"), before) << "he is stuck";
}

INSTANTIATE_TEST_SUITE_P(Seconds, Gaps, testing::Values(8, 14, 28));

}  // namespace
