// The connection breaks right after the server has done what the player wants. Soon after it is back, client
// and server agree, he has paid for nothing twice, and he sees the same screen as without the break.
#include "house/Breaks.h"

namespace {

TEST_P(Breaks, LeaveClientAndServerWithTheSamePossessions) {
    for (const Order& order : OrdersInTheMenu()) {
        Break(order, [this] { return Difference(); });
        if (order.Name == "pack") EmptyPack();
    }
    EXPECT_TRUE(Ask("battle").find("ModalUserMessageBox") == std::string::npos) << "the letter was sent";
}

TEST_P(Breaks, LeaveClientAndServerWithTheSameBattle) {
    EnterBattle();
    const std::string tile = Ask("at " + Ask("aim").substr(3)).substr(3);
    const Order moves[] = {
        {"move", "actions", "", "tap " + tile + "; skip 0.4; tap " + tile, "PanelInGame"},
        {"card", "actions", "tap 640 155; skip 1", "tap CardDisplay/Cards/GUICard", "PanelInGame"},
        {"end of turn", "actions", "", "tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK",
         "PanelInGame", false, 15}};  // the enemies have their turn
    for (const Order& order : moves) {
        Break(order, [this] { return BoardDifference(); });
        ReachOwnTurn();
    }
    Server.Control("battle", R"({"end":"won"})");
    const auto nothing = [] { return std::string(); };
    Break({"winning blow", "actions", "",
           "tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK", "PanelInGame"},
          nothing);
    Break({"answer", "actions", "", "", ""}, nothing);
    EXPECT_TRUE(Within(30, [this] {
        GoOn();
        Pass(0.5);
        const std::string screen = Ask("screen");
        return screen == "ok PanelCampaignMap" || screen == "ok PanelLoadLevel";
    })) << Ask("battle");
    EXPECT_TRUE(Within(5, [this] { return Difference().empty(); })) << Difference();
}

INSTANTIATE_TEST_SUITE_P(Seconds, Breaks, testing::Values(0.3, 0.8, 3, 40));

}  // namespace
