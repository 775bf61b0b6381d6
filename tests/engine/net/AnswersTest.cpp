// The client's clock waits for answers that are under way.
#include "engine/core/Answers.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class AnswersTest : public testing::Test {
  protected:
    void TearDown() override { World::Instance().Reset(); }
    // The server is new for each test, so the count starts at zero but then runs on through the
    // whole test.
    size_t Asked() const { return Server.Requests().size(); }

    TestServer Server{};
    HttpClient Client{};
};

TEST_F(AnswersTest, WaitForAllReturnsWhenAllAnswersAreThere) {
    Answers::WaitForAll();  // an earlier test may have left before its answers came
    EXPECT_FALSE(Answers::AreUnderWay());
    Server.Answer("/slow", {.Body = "here", .Delay = 1});
    const auto call = Client.Send({.Url = Server.Url("/slow")});
    EXPECT_TRUE(Answers::AreUnderWay());
    Answers::WaitForAll();
    // The wait brings the answer in, and the frame after it lets the call finish.
    World::Instance().Frame(0.1);
    ASSERT_TRUE(call->IsDone());
    EXPECT_EQ(call->Reply().Body, "here");

    WebSocket socket(Server.Socket("/chat"));
    socket.Open();
    for (const char* text : {"one", "two"}) {
        // The first wait covers the opening of the socket, the second the text sent in the round
        // before.
        Answers::WaitForAll();
        World::Instance().Frame(0.1);
        ASSERT_TRUE(socket.IsOpen());
        socket.Send(text);
    }
    Answers::WaitForAll();
    EXPECT_EQ(Server.Texts().size(), 2U) << "none of them is answered";
}

TEST_F(AnswersTest, TheDelayOfAReplyIsMeasuredByTheClientsClock) {
    // The server answers without a delay of its own; the header asks for 25 seconds on the
    // client's clock. A limit of 30 lets the reply through at 25, a limit of 10 ends the call at
    // 10, and 0 sets no limit, so the reply comes at 25 again.
    Server.Answer("/late", {.Headers = {{"X-Late", "25"}}, .Body = "here"});
    const struct {
        double TimeOut, Seconds;
        HttpOutcome Outcome;
    } cases[] = {
        {30, 25, HttpOutcome::Replied}, {10, 10, HttpOutcome::TimeOut}, {0, 25, HttpOutcome::Replied}};
    for (const auto& [timeOut, seconds, outcome] : cases) {
        const double start = Clock::UnscaledTime();
        const auto call = Client.Send({.Url = Server.Url("/late"), .TimeOut = timeOut});
        ASSERT_TRUE(Until([&] { return call->IsDone(); }, 0.1));
        EXPECT_NEAR(Clock::UnscaledTime() - start, seconds, 0.3);
        EXPECT_EQ(call->Reply().Outcome, outcome);
        EXPECT_EQ(call->Reply().Body, outcome == HttpOutcome::Replied ? "here" : "");
    }
    const auto call = Client.Send({.Url = Server.Url("/late")});
    // Cancelled after 1 of the 25 seconds; the second after it must not change the outcome.
    Live(1);
    call->Cancel();
    Live(1);
    EXPECT_EQ(call->Reply().Outcome, HttpOutcome::Cancelled);
}

TEST_F(AnswersTest, ALostRequestIsSentAgainAlsoAfterItsTimeOut) {
    Server.Answer("/buy", {.Headers = {{"X-Lost", "1"}}});
    const auto patient = Client.Send({.Url = Server.Url("/buy")});
    const auto hasty = Client.Send({.Url = Server.Url("/buy"), .TimeOut = 2});
    // Each request goes out at once and after 0.2, 0.6, 1.4 and 3 seconds, which makes 5 for each
    // and 10 together. The hasty one has timed out at 2 seconds, yet its repeat at 3 is still
    // sent.
    Live(5);
    EXPECT_FALSE(patient->IsDone());
    EXPECT_EQ(hasty->Reply().Outcome, HttpOutcome::TimeOut);
    EXPECT_EQ(Asked(), 10U) << "after 0.2, 0.6, 1.4 and 3 seconds";
    Server.Answer("/buy", {.Body = "bought"});
    Live(60);
    EXPECT_EQ(patient->Reply().Body, "bought");
    EXPECT_EQ(hasty->Reply().Body, "");
    // One more request from each call gets the new answer. The hasty call had ended before, so its
    // body stays empty.
    EXPECT_EQ(Asked(), 12U);

    Server.Answer("/buy", {.Headers = {{"X-Lost", "1"}}});
    Client.Send({.Url = Server.Url("/buy")});
    Live(200);
    // The new call adds 21 - 12 = 9 requests, the first one and eight repeats, although the clock
    // runs for 200 seconds.
    EXPECT_EQ(Asked(), 21U) << "systems give up, too";
}

}  // namespace
