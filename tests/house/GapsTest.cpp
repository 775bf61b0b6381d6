// Packets get lost while connections stay open: an order reaches the server long after the client has
// reported it as not done. What the player sees after that is true, and does not change any more.
#include "house/FarCustomer.h"

namespace {

class Gaps : public testing::TestWithParam<double>, protected FarCustomer {
  protected:
    void SetUp() override { SignUp(); }
    // Loses all packets while the player gives this order. Returns false if the order should have changed his
    // money or cards, and the server has not carried it out.
    bool Lose(const Order& order, const std::function<std::string()>& difference) {
        if (!order.Way.empty()) Do(order.Way);
        Live(2);
        const size_t before = Effects();
        size_t ordered = 1;
        Told.clear();
        LosePackets();
        Do(order.Taps);
        Live(GetParam() / 2);
        if (order.Name == "purchase") {
            Do("tap 325 458");  // the player buys again
            ++ordered;
        }
        Live(GetParam() / 2);
        FindPackets();
        Live(12);  // until the client has given up the last request
        EXPECT_TRUE(Settles(difference)) << difference();
        const size_t done = Effects() - before;
        if (!order.IsPaid) return true;
        EXPECT_LE(done, ordered);
        EXPECT_EQ(done < ordered, Told.find("Failed") != std::string::npos) << Told;
        return done > 0;
    }
    void ExpectNothingLate(const std::function<std::string()>& difference) {
        const size_t effects = Effects();
        Live(110);
        EXPECT_EQ(difference(), "");
        EXPECT_EQ(Effects(), effects);
    }
};

TEST_P(Gaps, AnOrderThatWasGivenUpIsNeverPaidFor) {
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

TEST_P(Gaps, ABattleGoesOnWithTheBoardThatThePlayerSees) {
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
