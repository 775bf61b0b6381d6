#include "net/boxes/NetBoxes.h"
#include "net/connector/LostOrders.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "support/ScriptedServer.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <fmt/format.h>

namespace {

// Notes whether the player's data or the battle are loaded again.
template <class Lost>
struct Owner : Lost {
    explicit Owner(std::string& story) : Story(story) { Lost::Use(this); }
    ~Owner() override { Lost::Forget(*this); }
    void LoadAnew(VanePackage& order, double) override {
        Story += std::is_same_v<Lost, LostPayments> ? "player" : "battle";
        Lost::LoadAnew(order, 0);
    }
    std::string& Story;
};

struct Banner : NetBoxes {
    std::string Text{};
    Banner() { NetBoxes::Use(this); }
    ~Banner() override { NetBoxes::Use(nullptr); }
    void ShowConnectionError(const std::string& text) override { Text = text; }
};

class OrderKindTest : public ScriptedServer {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        auto& http = engine::Object::Create("Http").Add<VaneConnectorHTTP>();
        http.ResyncErrors = 1 << 30;
        VaneConnector::OverrideAddress = Server.Url("");
        Network->Connector = &http;
        Connect();
    }
    void TearDown() override {
        VaneConnector::OverrideAddress.clear();
        ScriptedServer::TearDown();
    }
    size_t Asked(const std::string& page) const {
        return static_cast<size_t>(std::ranges::count_if(
            Server.Requests(),
            [&](const ServedRequest& request) { return request.Target.starts_with("/" + page + ".php"); }));
    }
    // How often the request was sent, and how it ended; "..." if it is still being repeated.
    std::string Send(OrderKind kind, const ScriptedReply& reply, const std::string& stored) {
        const std::string page = "page" + std::to_string(++_pages);
        Server.Answer("/" + page + ".php", reply);
        Server.Answer("/retry.php", {.Body = stored});
        Story.clear();
        Shown.Text.clear();
        const PackagePointer order = VanePackage::Make(page, kind);
        bool isOver = false;
        order->CallbackSuccess = [&](VanePackage&) { Story += "done"; };
        order->CallbackError = [&](VanePackage& failed) {
            Story += failed.IsLostOrder() ? "" : "failed";
            VaneConnector::ShowRefusal(failed, "Failed");
        };
        order->CallbackUnknown = [&](VanePackage&) { Story += "search"; };
        order->Over = [&] { isOver = true; };
        Network->SessionSend(order);
        const double start = engine::Clock::UnscaledTime();
        ::Until([&] { return isOver || engine::Clock::UnscaledTime() > start + 150; }, 0.5);
        const bool isFailure = Story == "failed";
        EXPECT_EQ(Shown.Text, isFailure ? "Failed" : isOver && Story != "done" ? order->Rules().Told : "");
        const std::string told = fmt::format("{} {}", Asked(page), isOver ? Story : "...");
        if (!isOver) order->Over = nullptr, order->CancelRequest();
        return isOver ? told : told.substr(told.find(' ') + 1);
    }

    TestServer Server{};
    std::string Story{};
    Owner<LostPayments> Player{Story};
    Owner<LostMoves> Battle{Story};
    Banner Shown{};

  private:
    int _pages = 0;
};

TEST_F(OrderKindTest, DecidesWhatFollowsALateLostOrRefusedOrder) {
    const ScriptedReply late{.Headers = {{"X-Late", "14"}}}, lost{.Dropped = true}, unreadable{.Body = "{"};
    const ScriptedReply refused{.Body = R"({"error":"E1","errortext":"No."})"};
    struct Case {
        OrderKind Kind{};
        // "0": the server has stored no reply; "never": the order was not carried out, and never will be.
        const char *Late0 = "", *Lost0 = "", *Never = "", *Stored = "", *Unreadable = "", *Refused = "";
    };
    using enum OrderKind;
    for (const Case& c : std::initializer_list<Case>{
             {Needed, "...", "...", "...", "...", "...", "4 failed"},
             {Question, "5 failed", "5 failed", "5 failed", "5 failed", "5 failed", "1 failed"},
             {Refresh, "5 failed", "5 failed", "5 failed", "5 failed", "5 failed", "5 failed"},
             {Once, "1 failed", "1 failed", "1 failed", "1 failed", "1 failed", "1 failed"},
             {SignIn, "4 failed", "4 failed", "4 failed", "4 failed", "4 failed", "4 failed"},
             {Setting, "...", "...", "...", "1 done", "4 failed", "1 failed"},
             {Step, "1 failed", "1 failed", "1 failed", "1 done", "1 failed", "1 failed"},
             {Payment, "1 player", "1 player", "1 failed", "1 done", "1 player", "1 failed"},
             {Start, "1 search", "1 search", "1 failed", "1 done", "1 search", "1 failed"},
             {Move, "1 battle", "1 battle", "1 failed", "1 done", "1 battle", "1 failed"},
             {Farewell, "2 battle", "2 battle", "2 failed", "1 done", "2 battle", "2 failed"},
             {Words, "1 search", "1 search", "1 failed", "1 done", "1 search", "1 failed"},
         }) {
        SCOPED_TRACE(static_cast<int>(c.Kind));
        EXPECT_EQ(Send(c.Kind, late, "0"), c.Late0);
        EXPECT_EQ(Send(c.Kind, lost, "0"), c.Lost0);
        EXPECT_EQ(Send(c.Kind, lost, "never"), c.Never);
        EXPECT_EQ(Send(c.Kind, lost, R"({"t":1})"), c.Stored);
        EXPECT_EQ(Send(c.Kind, unreadable, "{"), c.Unreadable);
        EXPECT_EQ(Send(c.Kind, refused, "0"), c.Refused);
        EXPECT_EQ(Send(c.Kind, {.Body = "{}"}, "0"), c.Kind == Needed ? "..." : "1 done");
    }
    EXPECT_EQ(Send(Payment, {.Body = "[]"}, "0"), "1 done");
    EXPECT_EQ(Send(Payment, {.Body = "null"}, "0"), "1 player");
}

TEST_F(OrderKindTest, LostConnectionsDoNotUseUpServerErrorRetries) {
    Server.Answer("/retry.php", {.Body = "0"});
    Server.Answer("/deck.php", {.Dropped = true});
    const PackagePointer order = VanePackage::Make("deck", OrderKind::Setting);
    order->CallbackSuccess = [&](VanePackage&) { Story += "done"; };
    order->CallbackError = [&](VanePackage&) { Story += "failed"; };
    Network->SessionSend(order);
    ASSERT_TRUE(::Until([&] { return Asked("deck") >= 5; }, 0.05));
    Server.Answer("/deck.php", {.Status = 500});
    ASSERT_TRUE(::Until([&] { return Asked("deck") >= 7; }, 0.05));
    Server.Answer("/deck.php", {.Body = "{}"});
    ASSERT_TRUE(::Until([&] { return !Story.empty(); }, 0.05));
    EXPECT_EQ(Story, "done");
}

}  // namespace
