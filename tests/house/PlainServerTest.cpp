// A server that knows only the standard requests, and keeps no reply for a player who has missed it. Whatever
// happens to an answer: nothing is paid twice, the player can go on, and no request repeats for ever.
#include "house/FarCustomer.h"

namespace {

struct Weather {
    // Fault: how the server treats the order; empty: all packets are lost for 14 seconds
    std::string Name{}, Fault{};
    bool IsCarriedOut = true;
};
const Weather Weathers[] = {
    {"Held"},
    {"Late", R"("do":"late","seconds":14)"},
    {"Lost", R"("do":"drop","carriedOut":1)"},
    {"Cut", R"("do":"cut","carriedOut":1)"},
    {"Unreadable", R"("do":"body","carriedOut":1)"},
    {"Refused", R"("do":"error","code":"7","text":"Not today.","show":1)", false},
};

class PlainServer : public testing::TestWithParam<Weather>, protected FarCustomer {
  protected:
    PlainServer() : FarCustomer(true) {}
    void SetUp() override { SignUp(); }

    size_t Requests() const { return Journal()["requests"].Size(); }
    // Gives the order, which the server treats as the test's parameter says. Returns how often the order has
    // changed the player's money or cards.
    size_t Try(const Order& order, const std::function<std::string()>& difference) {
        SCOPED_TRACE(order.Name);
        GoThere(order);
        Live(2);
        const size_t effects = Effects(), sent = Sent(order.Request), requests = Requests();
        Told.clear();
        const Weather& weather = GetParam();
        if (weather.Fault.empty())
            LosePackets();
        else
            Server.Control("fault", R"({"page":"play","a":")" + order.Request + "\"," + weather.Fault + "}");
        Do(order.Taps);
        if (weather.Fault.empty()) {
            Live(14);
            FindPackets();
        }
        Live(30);
        Server.Control("clear", "{}");
        EXPECT_GT(Sent(order.Request), sent) << "nothing was ordered";
        EXPECT_TRUE(Settles(difference)) << difference();
        EXPECT_LT(Requests(), requests + 40) << "it is repeated without end";
        const size_t done = Effects() - effects;
        if (order.IsPaid) {
            EXPECT_EQ(done, weather.IsCarriedOut ? 1U : 0U);
            EXPECT_EQ(Told.find("Failed") == std::string::npos, weather.IsCarriedOut) << Told;
        }
        return done;
    }
};

TEST_P(PlainServer, TakesPaymentOnce) {
    const auto difference = [this] { return Difference(); };
    for (const Order& order : OrdersInTheMenu()) {
        if (Try(order, difference) == 0 && order.IsPaid) {
            const size_t effects = Effects();
            Do(order.Taps);
            Live(5);
            EXPECT_GT(Effects(), effects) << order.Name << " can't be ordered again";
        }
        if (order.Name == "pack") EmptyPack();
    }
    std::set<std::string> numbers;
    for (const engine::Json& effect : Journal()["effects"].Elements())
        EXPECT_TRUE(numbers.insert(effect["netID"].TextOr("")).second) << "it takes two orders for one";
}

TEST_P(PlainServer, FoundsTheClanUnlessItRefuses) {
    const Order found{"clan", "clan",
                      "tap ButtonClan/Button; skip 2; tap ButtonFound; skip 1;"
                      "tap PanelClanCreate/Content/Panel/Name/Field; type Lantern Eaters; skip 1",
                      "tap ButtonSubmit"};
    Try(found, [&] {
        const bool hasClan = engine::Json::Parse(Ask("books").substr(3))["clan"].Int() != 0;
        return hasClan == GetParam().IsCarriedOut ? "" : hasClan ? "he has one" : "he has none";
    });
}

TEST_P(PlainServer, SkipsNoTurnAndAgreesWithTheClientAboutTheBoard) {
    EnterBattle();
    const std::string tile = Ask("at " + Ask("aim").substr(3)).substr(3);
    const Order end{"end of turn", "actions", "",
                    "tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK"};
    const auto turn = [this] { return Profile()["battle"]["battle"]["turn"].Int(); };
    // If `Fault` is empty, all packets are lost for 14 seconds instead, and the order arrives late. The
    // boards agree only after the next order, so they are not compared before.
    const bool isHeld = GetParam().Fault.empty();
    const auto difference = [&] { return isHeld ? std::string() : BoardDifference(); };
    for (const Order& order :
         {Order{"move", "actions", "", "tap " + tile + "; skip 0.4; tap " + tile}, end}) {
        const int before = turn();
        Try(order, difference);
        ReachOwnTurn();
        EXPECT_LE(turn(), before + 2) << order.Name << ": he has lost a turn";
    }
    for (int refusals = 0; refusals < 2 && !BoardDifference().empty(); ++refusals) {
        Do(end.Taps);
        Live(10);
        ReachOwnTurn();
    }
    EXPECT_TRUE(Settles([this] { return BoardDifference(); })) << BoardDifference();
}

TEST_P(PlainServer, StartsTheBattleOrLetsThePlayerBack) {
    Do("tap ButtonPlay; skip 3");
    Ask("tap MessageBox/Panel/Buttons/ButtonCancel");  // closes a message on the map
    Do("tap Area: The Toll Road (6); skip 2");
    const auto battles = [this] { return Profile()["notes"]["battles"].Int(); };
    const int before = battles();
    Try({"battle", "newgame", "", "tap ButtonEnter"}, [] { return std::string(); });
    EXPECT_EQ(battles(), before + int(GetParam().IsCarriedOut));
    // If `Fault` is empty, all packets are lost for 14 seconds instead. The player is sent back to the menu,
    // where the battle waits for him, unless a slow machine has seen fewer than these seconds of the game by
    // then.
    const bool isIn = GetParam().IsCarriedOut, isHeld = GetParam().Fault.empty();
    EXPECT_TRUE(Within(30, [&] {
        Ask("tap MessageBox/Panel/Buttons/ButtonOK");
        const std::string screen = Ask("screen");
        return screen == (isIn ? "ok PanelInGame" : "ok PanelReady") || (isHeld && screen == "ok PanelReady");
    })) << Ask("battle");
}

INSTANTIATE_TEST_SUITE_P(Answers, PlainServer, testing::ValuesIn(Weathers),
                         [](const auto& weather) { return weather.param.Name; });

// Only the packets of the order are lost. Meanwhile the client can ask the server for the order's reply.
class SlowOrder : public testing::Test, protected FarCustomer {
  protected:
    SlowOrder() : FarCustomer(true) {}
};

TEST_F(SlowOrder, ShowsItsCardsEvenIfItIsDoneLate) {
    SignUp();
    const auto orders = OrdersInTheMenu();
    GoThere(orders[0]);  // into the shop
    Live(2);
    const size_t effects = Effects();
    LosePackets(R"("a":"store",)");
    Do(orders[1].Taps);
    Live(25);
    EXPECT_EQ(engine::Json::Parse(Ask("books").substr(3))["gold"].Int(), 6000) << "he has got nothing for it";
    FindPackets();
    for (int i = 0; i < 60 && Effects() == effects; ++i) Live(1);
    EXPECT_EQ(Effects(), effects + 1);
    EXPECT_TRUE(Settles([this] { return Difference(); })) << Difference();
    EXPECT_NE(Ask("battle").find("PackCards"), std::string::npos) << Ask("battle");
}

// ---- signing in -------------------------------------------------------------------------------------------

class PlainSignIn : public testing::Test, protected Customer {
  protected:
    PlainSignIn() : Customer({}, true) {}
    void Restart() {
        Do("quit");
        EXPECT_EQ(Client->End(), 0);
        StartClient();
    }
    void Fill(const std::string& panel, const std::string& field, const std::string& text) {
        Do("tap " + panel + "/Content/Panel/" + field + "/Field; type " + text);
    }
    static constexpr auto ToAddress =
        "wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Buttons/ButtonCancel;"
        "wait Retry 5; skip 1; gone Platform 1; tap ButtonEmail; skip 1";
    void SignUpByAddress() {
        Do(ToAddress);
        Do("tap PanelUnregistered/Content/Panel/ButtonNew; skip 1");
        for (const auto& [field, text] : {std::pair("Username", "Hilda"),
                                          {"Email", "hilda@quillvane.example"},
                                          {"Password", "owl.in.attic"},
                                          {"PasswordRepeat", "owl.in.attic"}})
            Fill("PanelNew", field, text);
        Do("tap PanelNew/Content/Panel/ButtonCreate; wait PanelReady/Content 10; skip 2");
    }
    static void LogIn(DrivenClient& device) {
        device.Do(
            "tap PanelUnregistered/Content/Panel/Email/Field; key LeftControl+A; type "
            "hilda@quillvane.example;"
            "tap PanelUnregistered/Content/Panel/Password/Field; type owl.in.attic; skip 1;"
            "tap PanelUnregistered/Content/Panel/ButtonLogin");
    }
    void ExpectMenu(const std::string& name) {
        EXPECT_TRUE(Within(60, [&] { return Ask("text PlayerName") == "ok " + name; })) << Ask("battle");
    }
};

TEST_F(PlainSignIn, ThePlayerOfADeviceIsTheSameAtEachStart) {
    SignIn();
    AcceptName();
    for (const char* before : {"clear", "forget"}) {  // "forget" ends all sessions, "clear" keeps them
        Server.Control(before, "{}");
        Restart();
        ExpectMenu("Warden 1000");
    }
}

TEST_F(PlainSignIn, APlayerWithAnAddressCanLogInAfterHisSessionHasEnded) {
    SignUpByAddress();
    Restart();
    ExpectMenu("Hilda");

    Server.Control("forget", "{}");
    Restart();
    EXPECT_TRUE(Within(60, [&] {
        // These buttons lead to the login.
        for (const char* next : {"MessageBox/Panel/Buttons/ButtonCancel", "ButtonEmail"})
            Ask(std::string("tap ") + next);
        return Ask("screen") == "ok PanelUnregistered";
    })) << Ask("battle");
    Do("skip 1");
    LogIn(*this);
    ExpectMenu("Hilda");
}

TEST_F(PlainSignIn, ASummaryStartsWithTheBalanceFromBeforeTheBattle) {
    SignIn();
    AcceptName();
    Do("tap ButtonPlay; skip 60; wait PanelInGame/Content 20");
    ReachOwnTurn();
    Server.Control("battle", R"({"end":"won"})");
    Do("tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK");
    EXPECT_TRUE(Within(60, [&] {
        Ask("tap PanelInGame/Content/ModalScreen");  // continues the dialogue
        return Ask("screen") == "ok PanelGameSummary";
    })) << Ask("battle");
    EXPECT_EQ(Difference(), "");
    // The bar comes a moment after the summary, with his balance before the battle.
    EXPECT_TRUE(Within(10, [&] { return Ask("text InfoBarCampaign/Gold") == "ok 500"; }));
}

TEST_F(PlainSignIn, AnOrderOnEachOfTwoDevicesIsPaidOnceAndShownThere) {
    SignUpByAddress();
    Server.Control("profile",
                   R"({"uid":1001,"gold":6000,"gems":300,"notes":{"battles":1,"login":{"streak":1,"day":)" +
                       Server.Today() + "}}}");
    Restart();
    ExpectMenu("Hilda");
    DrivenClient tablet(*this, "tablet");
    tablet.Do(ToAddress);
    LogIn(tablet);
    tablet.Do("wait PanelReady/Content 60; skip 3");

    const Order purchase = OrdersInTheMenu().front();
    const auto purse = [](const engine::Json& books) { return books["gold"].Int() + books["gems"].Int(); };
    for (DrivenClient* device : {static_cast<DrivenClient*>(this), &tablet}) {
        device->Do(purchase.Way);
        device->Do("skip 1; " + purchase.Taps);
        EXPECT_TRUE(Within(30, [&] {
            tablet.Do("skip 0.1");
            const int left = purse(engine::Json::Parse(Server.Control("profile", R"({"uid":1001})")));
            return left < 6300 && purse(engine::Json::Parse(device->Ask("books").substr(3))) == left;
        }));
    }
    EXPECT_LE(Journal()["effects"].Size(), 3U);
}

}  // namespace
