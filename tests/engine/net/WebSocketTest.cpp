/*
 * Opens WebSockets to local servers and checks which events their handlers get, in which order and
 * how often. The handlers write each event as a line into one shared list, and the tests run
 * frames until the list is long enough and compare it as a whole. Events come in frames and not
 * inside the call that causes them, so the list does not change until frames run. A socket that
 * has opened ends with a closed event, after an error if it broke; one that fails to open reports
 * an error alone.
 */
#include "engine/net/Frames.h"
#include "engine/net/WebSocket.h"
#include "support/ClosedPort.h"
#include "support/ExpectedLog.h"
#include "support/FullServer.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

class WebSocketTest : public testing::Test {
  protected:
    // Handlers that note each event under the name of their socket.
    WebSocketHandlers Noting(const std::string& name) {
        // The name is copied into each handler, but the list is reached through the fixture, so a
        // socket must not outlive its test.
        return {
            .Open = [=, this](WebSocket&) { Events.push_back(name + " open"); },
            .Text = [=, this](WebSocket&,
                              const std::string& text) { Events.push_back(name + " text " + text); },
            .Error = [=, this](WebSocket&, const std::string&) { Events.push_back(name + " error"); },
            .Closed =
                [=, this](WebSocket&, int code, const std::string& text) {
                    Events.push_back(name + " closed " + std::to_string(code) + " " + text);
                },
        };
    }
    std::unique_ptr<WebSocket> Make(const std::string& address, WebSocketSettings settings = {}) {
        auto socket = std::make_unique<WebSocket>(address, std::move(settings));
        // Handlers are set before Open, so they are there for the first event.
        socket->Handlers = Noting("a");
        socket->Open();
        return socket;
    }
    std::unique_ptr<WebSocket> MakeOpen(WebSocketSettings settings = {}) {
        auto socket = Make(Server.Socket("/chat"), std::move(settings));
        EXPECT_TRUE(RunFramesUntil([&] { return socket->IsOpen(); }));
        // Forgets the open event and all earlier ones, so tests count from zero after this call.
        Events.clear();
        return socket;
    }
    bool Happens(size_t events) {
        // Counts all events since the list was last cleared, not new ones: Happens(3) after
        // Happens(2) waits for one more.
        const bool came = RunFramesUntil([&] { return Events.size() >= events; });
        RunFramesFor(0.05);  // leaves time for a further event, which would be a fault
        return came;
    }

    std::vector<std::string> Events{};
    TestServer Server{};
};

TEST_F(WebSocketTest, EventsAndTextsArriveInOrderFromOpenToClosed) {
    const auto socket = Make(Server.Socket("/chat?u=1&h=%c3"));
    EXPECT_TRUE(socket->IsConnecting());
    // A text sent before the socket is open is refused and not kept for later, as the list of
    // texts at the end confirms.
    EXPECT_FALSE(socket->Send("too early"));
    ASSERT_TRUE(RunFramesUntil([&] { return socket->IsOpen(); }));
    EXPECT_EQ(Server.Requests().at(0).Target, "/chat?u=1&h=%c3");

    Server.SendText("hello");
    ASSERT_TRUE(Happens(2));
    EXPECT_TRUE(socket->Send("one"));
    EXPECT_TRUE(socket->Send("two"));
    socket->Close(1000, "bye");
    // The socket counts as no longer open right after Close, while its closed event is still to
    // come. The two texts sent before must reach the server all the same.
    EXPECT_FALSE(socket->IsOpen());
    ASSERT_TRUE(Happens(3));
    EXPECT_THAT(Events, ElementsAre("a open", "a text hello", "a closed 1000 bye"));
    EXPECT_THAT(Server.Texts(), ElementsAre("one", "two"));
}

TEST_F(WebSocketTest, ALongReasonIsCutToWhatAFrameHolds) {
    const auto socket = MakeOpen();
    // A closing frame holds 125 bytes, of which the code takes 2 and leaves 123 for the reason.
    // After 122 letters the é would need two bytes and end at 124, so it is dropped whole instead
    // of being split.
    std::string reason(122, 'x');
    socket->Close(1000, reason + "\u00e9 and more");
    ASSERT_TRUE(Happens(1));
    EXPECT_THAT(Events, ElementsAre("a closed 1000 " + reason));
}

TEST_F(WebSocketTest, TheHandlersGetTheCodeAndReasonOfTheEnd) {
    const auto closed = MakeOpen();
    Server.CloseSockets(4001, "maintenance");
    ASSERT_TRUE(Happens(1));
    EXPECT_THAT(Events, ElementsAre("a closed 4001 maintenance"));

    const auto broken = MakeOpen();
    Server.BreakConnections();
    ASSERT_TRUE(Happens(2));
    // 1006 is the code for a connection that ended without a closing frame.
    EXPECT_THAT(Events, ElementsAre("a error", StartsWith("a closed 1006")));
    EXPECT_NE(broken->Error(), "");
    EXPECT_FALSE(broken->IsOpen());
}

TEST_F(WebSocketTest, EveryAttemptEndsWithOneEvent) {
    Server.Answer("/late", {.Delay = 20});
    Server.Answer("/forbidden", {.Status = 403, .Reason = "Forbidden"});
    const FullServer full;
    const TestServer untrusted({.Secure = true});
    const TestServer misnamed({.Secure = true, .CertifiedFor = "127.0.0.2"});
    const ClosedPort closed;
    // Among the rows, the untrusted server has no certificate file to vouch for it, while the
    // misnamed one is trusted but certified for another address. The address with a line break
    // must be refused, or its rest would pass as a header.
    const struct {
        std::string Address;
        std::string CaFile;
    } cases[] = {
        {Server.Socket("/late"), ""},
        {Server.Socket("/forbidden"), ""},
        {"ws://" + closed.Place(), ""},
        {untrusted.Socket("/"), ""},
        {misnamed.Socket("/"), misnamed.CaFile()},
        {"ws://nohost.invalid/", ""},
        {"http://127.0.0.1/", ""},
        {"ws://", ""},
        {Server.Socket("/a b\r\nX: 1"), ""},
        {"ws://" + full.Place(), ""},
    };
    for (const auto& [address, caFile] : cases) {
        Events.clear();
        const auto socket = Make(address, {.OpenTimeOut = 0.3, .CaFile = caFile});
        // Even an address that is wrong at first sight must not report its error from inside Open.
        EXPECT_TRUE(Events.empty()) << "an event in the frame of its call";
        EXPECT_TRUE(Happens(1)) << address;
        EXPECT_THAT(Events, ElementsAre("a error")) << address;
    }
    Events.clear();
    const auto socket = Make(Server.Socket("/late"));
    // Closing before the connection stands gives the closed event with the caller's own code and
    // reason, and no error.
    socket->Close(1000, "changed my mind");
    EXPECT_TRUE(Happens(1));
    EXPECT_THAT(Events, ElementsAre("a closed 1000 changed my mind"));
}

TEST_F(WebSocketTest, OpensOverTlsWithATrustedCertificate) {
    const TestServer secure({.Secure = true});
    const auto socket = Make(secure.Socket("/"), {.CaFile = secure.CaFile()});
    ASSERT_TRUE(Happens(1));
    EXPECT_THAT(Events, ElementsAre("a open"));
}

TEST_F(WebSocketTest, HandlersOfALiveSocketCanBeExchanged) {
    auto old = MakeOpen();
    old->Handlers = Noting("old");
    // Release takes the socket over, closes it in the background with code 1000 and an empty
    // reason, and its new handlers still hear of it. The two connections are independent, so their
    // events may come in either order.
    WebSocket::Release(std::move(old));
    const auto fresh = Make(Server.Socket("/chat"));
    ASSERT_TRUE(Happens(2));
    EXPECT_THAT(Events, testing::UnorderedElementsAre("old closed 1000 ", "a open"));
}

TEST_F(WebSocketTest, AHandlerMayDestroyItsSocketOrThrow) {
    auto socket = MakeOpen();
    // The first text makes the handler throw, which is logged and leaves the socket alive. The
    // second destroys the socket from within its own handler, and the third must then reach
    // nobody, or "destroyed" would be listed twice.
    socket->Handlers.Text = [&](WebSocket&, const std::string& text) {
        if (text == "throw") throw std::runtime_error("a bad text");
        socket.reset();
        // Still uses what the handler has captured, so the running handler has to outlast its
        // socket.
        Events.push_back("destroyed");
    };
    ExpectedLog::AllowExceptions(1);
    for (const char* text : {"throw", "destroy", "after"}) Server.SendText(text);
    ASSERT_TRUE(Happens(1));
    EXPECT_THAT(Events, ElementsAre("destroyed"));
    EXPECT_TRUE(RunFramesUntil([&] { return Server.OpenConnections() == 0; })) << "it has not closed";
}

TEST_F(WebSocketTest, TextsCanBePolledOneByOne) {
    const auto socket = MakeOpen();
    // Without a text handler the texts wait in the socket until Receive takes them, one at each
    // call and the oldest first.
    socket->Handlers = {};
    for (const char* text : {"1", "2"}) Server.SendText(text);
    std::optional<std::string> text;
    ASSERT_TRUE(RunFramesUntil([&] { return (text = socket->Receive()).has_value(); }));
    EXPECT_EQ(text, "1");
    ASSERT_TRUE(RunFramesUntil([&] { return (text = socket->Receive()).has_value(); }));
    EXPECT_EQ(text, "2");
    EXPECT_EQ(socket->Receive(), std::nullopt);
}

TEST_F(WebSocketTest, AMessageThatIsTooLongClosesTheSocket) {
    // The limit itself is allowed: 100 letters arrive, and 101 end the socket with an error and a
    // closed event.
    const auto socket = MakeOpen({.MaxText = 100});
    Server.SendText(std::string(100, 'x'));
    Server.SendText(std::string(101, 'x'));
    ASSERT_TRUE(Happens(3));
    EXPECT_THAT(Events, ElementsAre(StartsWith("a text xxx"), "a error", StartsWith("a closed 1006")));
}

TEST_F(WebSocketTest, PingsWhenAskedTo) {
    const auto socket = MakeOpen({.PingInterval = 0.5});
    // Three pings at 0.5 seconds take about 1.5 seconds, well within the 30 that the frames may
    // run.
    EXPECT_TRUE(RunFramesUntil([&] { return Server.Pings() >= 3; }));
    EXPECT_TRUE(socket->IsOpen());
}

}  // namespace
