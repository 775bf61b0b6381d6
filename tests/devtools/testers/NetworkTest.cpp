/*
 * Sends requests and opens sockets from the developers' network testers to servers on this
 * machine. The testers report through the log, so the tests count its lines and compare them with
 * what the server has received. Because answers arrive later, a test waits with Until before it
 * checks them.
 */
#include "devtools/testers/TestHTTP.h"
#include "devtools/testers/WSTester.h"
#include "engine/app/Engine.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/net/HttpClient.h"
#include "net/connector/VaneConnectorWS.h"
#include "support/ExpectedLog.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <gtest/gtest.h>

namespace {

class NetworkTest : public testing::Test {
  protected:
    void SetUp() override { engine::StartEngine(); }
    void TearDown() override {
        engine::ResetEngine();
        // The shared client outlives the engine's reset, and would carry one test's certificate
        // file into the next.
        engine::HttpClient::Shared().Configure({});
    }
    static std::string HostAndPort(const TestServer& server) {
        return "127.0.0.1:" + std::to_string(server.Port());
    }
    static TestHTTP& Ask(const std::string& url) {
        auto& tester = engine::Object::Create("Tester").Add<TestHTTP>();
        tester.URL = url;
        return tester;
    }
};

TEST_F(NetworkTest, BothButtonsSendOverHttpAndHttps) {
    const TestServer plain, secure({.Secure = true});
    // The client must know the certificate authority of the test server, or the HTTPS half of the
    // loop would fail.
    engine::HttpClient::Shared().Configure({.CaFile = secure.CaFile()});
    for (const bool isSecure : {false, true}) {
        const TestServer& server = isSecure ? secure : plain;
        TestHTTP& tester = Ask(HostAndPort(server) + "/hello");
        tester.ClickTest_HTTPClient(isSecure);
        tester.ClickTest_WebRequest(isSecure);
        EXPECT_EQ(ExpectedLog::Count("SEND: " + server.Url("/hello")), 2);
        EXPECT_TRUE(Until([] { return ExpectedLog::Count("RESPONSE: /hello") == 2; }));
        // Empties the log so that the second round counts its two lines from zero.
        ExpectedLog::Lines().clear();
    }
}

TEST_F(NetworkTest, SendsNothingToOtherSchemesOrAnEmptyAddress) {
    const TestServer server;
    for (const std::string& url :
         {"ftp://" + HostAndPort(server) + "/", std::string("file:///etc/passwd"), std::string()}) {
        TestHTTP& tester = Ask(url);
        tester.ClickTest_HTTPClient(false);
        tester.ClickTest_WebRequest(false);
    }
    // Gives a request sent by mistake time to reach the server before the checks. Three addresses
    // times two buttons make the six lines.
    for (int i = 0; i < 20; ++i) engine::World::Instance().Frame(0.01);
    EXPECT_EQ(ExpectedLog::Count("NOT SENT: "), 6);
    EXPECT_FALSE(ExpectedLog::Has("SEND: "));
    EXPECT_TRUE(server.Requests().empty());
}

TEST_F(NetworkTest, LogsNoSecret) {
    TestServer server;
    server.Answer("/start", {.Body = R"({"seskey":"owl1","name":"Ann"})"});
    // The secrets sit in the reply, the password and the query, and all begin with owl, so one
    // search covers the three. Ann and a=b show that the rest is still logged.
    Ask("ann:owl2@" + HostAndPort(server) + "/start?seskey=owl3&a=b").ClickTest_HTTPClient(false);
    EXPECT_TRUE(Until([] { return ExpectedLog::Has("RESPONSE: "); }));
    EXPECT_TRUE(ExpectedLog::Has("Ann"));
    EXPECT_TRUE(ExpectedLog::Has("a=b"));
    EXPECT_FALSE(ExpectedLog::Has("owl"));
}

TEST_F(NetworkTest, OpensSocketsOneAfterAnotherAndLogsEachText) {
    TestServer server;
    // Port is static and outlasts the test, so the old value is put back at the end. The checks in
    // between are EXPECTs, which do not return early.
    const int usual = std::exchange(VaneConnectorWS::Port, server.Port());
    auto& tester = engine::Object::Create("Tester").Add<WSTester>();
    tester.HostName = "127.0.0.1";
    tester.TesterNumber = 2;
    // Starts the tester over now that its fields are set.
    tester.Host().SetActive(false);
    tester.Host().SetActive(true);
    const double begun = engine::Clock::Time();
    EXPECT_TRUE(Until([&] { return server.OpenConnections() == 2; }));
    EXPECT_GE(engine::Clock::Time() - begun, 0.4);
    // A connection counts before its WebSocket handshake is done; texts are sent once both sockets
    // are ready.
    EXPECT_TRUE(Until([&] { return server.OpenSockets() == 2; }));

    server.SendText("one");
    server.SendText("two");
    // A WebSocket keeps the order of its messages, so once two has arrived on both sockets, the
    // count of one is final.
    EXPECT_TRUE(Until([] { return ExpectedLog::Count("Received: two") == 2; }));
    EXPECT_EQ(ExpectedLog::Count("Received: one"), 2);
    VaneConnectorWS::Port = usual;
}

}  // namespace
