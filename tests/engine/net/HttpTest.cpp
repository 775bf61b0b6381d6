/*
 * Drives HttpClient against servers on this machine and checks replies, outcomes, repeats,
 * connections, downloads, certificates and the log. A test sets the answers by path, sends
 * requests and then runs frames until the calls are done. Completions run inside those frames on
 * the thread of the test, so the handlers count in plain variables. A path without an answer of
 * its own is answered with 200 and its target as the body, which shows where a request has
 * arrived. The list of served requests tells what was really sent.
 */
#include "engine/core/Answers.h"
#include "engine/net/Frames.h"
#include "engine/net/Http.h"
#include "support/ClosedPort.h"
#include "support/FullServer.h"
#include "support/OwnFolder.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class HttpTest : public testing::Test {
  protected:
    // Runs whole frames while it waits, so completions of other open calls run here, too. After 30
    // seconds without an end the test is marked as failed, but the reply is still read.
    HttpReply Ask(HttpRequest request) {
        const auto call = Client.Send(std::move(request));
        EXPECT_TRUE(RunFramesUntil([&] { return call->IsDone(); })) << "no completion";
        return call->Reply();
    }
    HttpReply Get(const std::string& target) { return Ask({.Url = Server.Url(target)}); }
    int CountRequests(const std::string& target) const {
        int count = 0;
        // Compares the whole target with its query: "/buy?get" does not count for "/buy".
        for (const ServedRequest& request : Server.Requests()) count += request.Target == target;
        return count;
    }

    TestServer Server{};
    HttpClient Client{};
};

TEST_F(HttpTest, SendsTheAddressByteForByte) {
    // A client that tidies addresses would resolve "/a/..", write %c3 in capitals or escape the
    // braces and the bar. The body repeats the target as the server got it, so each such change
    // would show.
    const std::string target = "/a/../play.php?text=H%c3%a9%2c+50%25+(ok)%21&b=~*|{}'&h=1";
    EXPECT_EQ(Get(target).Body, target);
}

TEST_F(HttpTest, PostsFormFieldsInTheirOrder) {
    Ask({.Url = Server.Url("/form"),
         .Method = HttpMethod::Post,
         .Form = {{"z", "1 & 2"}, {"a", "Hé=+"}, {"z", ""}},
         .UserName = "anna",
         .Password = "a:b"});
    const ServedRequest request = Server.Requests().at(0);
    EXPECT_EQ(request.Method, "POST");
    // A blank becomes a plus sign, while a real plus sign becomes %2B. The é is sent as its two
    // UTF-8 bytes, the name z may occur twice, and an empty value keeps its equals sign.
    EXPECT_EQ(request.Body, "z=1+%26+2&a=H%C3%A9%3D%2B&z=");
    EXPECT_EQ(request.Header("Content-Type"), "application/x-www-form-urlencoded");
    // This is the Base64 form of "anna:a:b". The first colon divides name and password, so the
    // password may contain one.
    EXPECT_EQ(request.Header("Authorization"), "Basic YW5uYTphOmI=");
}

TEST_F(HttpTest, GivesStatusReasonAndHeaders) {
    // An error status is still a reply: HasReply holds and just IsSuccess does not. Header names
    // are compared without regard to case, and repeated headers are joined in the order of their
    // arrival.
    Server.Answer("/busy", {.Status = 503,
                            .Reason = "Back In Five",
                            .Headers = {{"X-Cache", "HIT"}, {"x-cache", "OLD"}},
                            .Body = "wait"});
    const HttpReply reply = Get("/busy");
    EXPECT_TRUE(reply.HasReply());
    EXPECT_FALSE(reply.IsSuccess());
    EXPECT_EQ(reply.Status, 503);
    EXPECT_EQ(reply.Reason, "Back In Five");
    EXPECT_EQ(reply.Header("X-CACHE"), "HIT, OLD");
    EXPECT_EQ(reply.Header("X-Other"), "");
    EXPECT_EQ(reply.Body, "wait");
}

TEST_F(HttpTest, EachKindOfMissingReplyHasItsOutcome) {
    Server.Answer("/late", {.Delay = 5});
    Server.Answer("/drop", {.Dropped = true});
    Server.Answer("/half", {.Body = "0123456789", .HalfBody = true});
    const ClosedPort closed;
    const FullServer full;
    // Rows that leave out the limits get 30 seconds for both. The late answer takes 5 seconds
    // against a limit of 1, and the full server has 0.2 seconds to accept the connection.
    const struct {
        std::string Url;
        HttpOutcome Outcome;
        double ConnectTimeOut = 30, TimeOut = 30;
    } cases[] = {
        {Server.Url("/late"), HttpOutcome::TimeOut, 30, 1},
        {Server.Url("/drop"), HttpOutcome::Failed},
        {Server.Url("/half"), HttpOutcome::Failed},
        {"http://" + closed.Place(), HttpOutcome::Failed},
        {"http://" + full.Place(), HttpOutcome::ConnectTimeOut, 0.2},
        {"ftp://127.0.0.1/", HttpOutcome::Failed},
        {"file:///etc/hostname", HttpOutcome::Failed},
        {"no address at all", HttpOutcome::Failed},
    };
    for (const auto& [url, outcome, connectTimeOut, timeOut] : cases) {
        const HttpReply reply = Ask({.Url = url, .ConnectTimeOut = connectTimeOut, .TimeOut = timeOut});
        // A body that breaks off halfway counts as no reply at all, so its status is 0 as well,
        // although a status line may have come.
        EXPECT_EQ(reply.Outcome, outcome) << url << ": " << reply.Error;
        EXPECT_FALSE(reply.HasReply());
        EXPECT_EQ(reply.Status, 0);
        EXPECT_NE(reply.Error, "");
    }
}

TEST_F(HttpTest, ACompletionComesOnceInALaterFrame) {
    int calls = 0;
    // The request is sent within a frame that has begun, and its answer arrives in the same frame.
    // Run must leave the completion alone there; the next BeginFrame lets it through. The further
    // frames at the end would show a second call.
    Completions::BeginFrame();
    const auto call = Client.Send({.Url = Server.Url("/x")}, [&](HttpReply&) { ++calls; });
    Answers::WaitForAll();
    Completions::Run();
    EXPECT_EQ(calls, 0);
    Completions::BeginFrame();
    Completions::Run();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(call->IsDone());
    RunFramesFor(0.05);
    EXPECT_EQ(calls, 1);
}

TEST_F(HttpTest, RepeatsOnlyRepeatableRequestsAfterALostConnection) {
    // The server takes the request and drops the connection, so the client can't know whether it
    // was carried out. A plain GET may be sent a second time; a POST or a request marked SendOnce
    // may not, since it could act twice.
    Server.Answer("/buy", {.Dropped = true});
    const struct {
        HttpRequest Request;
        int Sent;
    } cases[] = {
        {{.Url = Server.Url("/buy?get")}, 2},
        {{.Url = Server.Url("/buy?once"), .SendOnce = true}, 1},
        {{.Url = Server.Url("/buy?post"), .Method = HttpMethod::Post, .Form = {{"a", "1"}}}, 1},
    };
    for (const auto& [request, sent] : cases) {
        ASSERT_TRUE(Get("/warm").HasReply());  // leaves a kept connection, which breaks on the next use
        EXPECT_EQ(Ask(request).Outcome, HttpOutcome::Failed);
        // Cuts the target out of the address, such as "/buy?post", so each row counts its own
        // requests.
        EXPECT_EQ(CountRequests(request.Url.substr(request.Url.find("/buy"))), sent) << request.Url;
    }
}

TEST_F(HttpTest, FollowsRedirectsAlsoForRequestsThatAreSentOnce) {
    Server.Answer("/old", {.Status = 307, .Headers = {{"Location", "/new"}}, .Body = "moved"});
    Server.Answer("/away", {.Status = 302, .Headers = {{"Location", "file:///etc/hostname"}}});
    // SendOnce forbids repeats but not the step to a new address. The body "/new" is the echo of
    // the second target.
    EXPECT_EQ(Ask({.Url = Server.Url("/old"), .SendOnce = true}).Body, "/new");
    // A server must not be able to point the client at a local file.
    EXPECT_EQ(Get("/away").Outcome, HttpOutcome::Failed);
}

TEST_F(HttpTest, ACancelledRequestEndsOnceAsCancelled) {
    Server.Answer("/late", {.Delay = 5});
    int calls = 0;
    const auto count = [&](HttpReply& reply) {
        EXPECT_EQ(reply.Outcome, HttpOutcome::Cancelled);
        ++calls;
    };
    // Three moments for a cancellation: right after sending, while the server holds the answer
    // back, and after the reply has arrived but before a frame has delivered it.
    Client.Send({.Url = Server.Url("/late")}, count)->Cancel();
    const auto waiting = Client.Send({.Url = Server.Url("/late")}, count);
    const auto arrived = Client.Send({.Url = Server.Url("/quick")}, count);
    // Waits by sleeping and runs no frames. A frame could complete the quick call, and its
    // cancellation would then come too late for this test.
    while (CountRequests("/late") == 0 || CountRequests("/quick") == 0)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // The server has noted the request by now; the pause gives its reply time to reach the client.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    waiting->Cancel();
    arrived->Cancel();
    EXPECT_TRUE(RunFramesUntil([&] { return calls == 3; }));
    // The count is reached already, so these frames would bring out a completion that comes twice.
    RunFramesFor(0.05);
    EXPECT_EQ(calls, 3);
}

TEST_F(HttpTest, KeepsAndLimitsConnections) {
    HttpSettings settings;
    // Eight requests of 20 milliseconds each keep both connections busy, so the server sees two
    // connection numbers and no third. After 0.2 seconds without use the client closes them.
    settings.MaxConnections = 2;
    settings.IdleTime = 0.2;
    Client.Configure(settings);
    Server.Answer("/slow", {.Delay = 0.02});
    int done = 0;
    for (int i = 0; i < 8; ++i) Client.Send({.Url = Server.Url("/slow")}, [&](HttpReply&) { ++done; });
    ASSERT_TRUE(RunFramesUntil([&] { return done == 8; }));
    std::set<int> used;
    for (const ServedRequest& request : Server.Requests()) used.insert(request.Connection);
    EXPECT_EQ(used.size(), 2U);
    EXPECT_TRUE(RunFramesUntil([&] { return Server.OpenConnections() == 0; })) << "idle ones stay open";

    // The header is read from the reply: the server announces the close for the request without
    // KeepAlive and says nothing for the ordinary one.
    EXPECT_EQ(Ask({.Url = Server.Url("/x"), .KeepAlive = false}).Header("Connection"), "close");
    EXPECT_EQ(Get("/x").Header("Connection"), "");
}

TEST_F(HttpTest, WaitingForAFreeConnectionDoesNotCountAsConnecting) {
    HttpSettings settings;
    // With one connection, the first request blocks the others for 2 seconds. The patient one
    // waits longer than its ConnectTimeOut of 1 second and still succeeds, because that time does
    // not run while it queues. The hasty one reaches its whole limit of 0.2 seconds in the queue
    // and reports ConnectTimeOut, since it never had a connection.
    settings.MaxConnections = 1;
    Client.Configure(settings);
    Server.Answer("/slow", {.Body = "slow", .Delay = 2});
    const auto first = Client.Send({.Url = Server.Url("/slow")});
    const auto patient = Client.Send({.Url = Server.Url("/quick"), .ConnectTimeOut = 1});
    const auto hasty = Client.Send({.Url = Server.Url("/never"), .TimeOut = 0.2});
    const auto unwanted = Client.Send({.Url = Server.Url("/never")});
    unwanted->Cancel();
    ASSERT_TRUE(RunFramesUntil([&] { return hasty->IsDone() && unwanted->IsDone(); }));
    EXPECT_FALSE(first->IsDone());
    EXPECT_EQ(hasty->Reply().Outcome, HttpOutcome::ConnectTimeOut);
    EXPECT_EQ(unwanted->Reply().Outcome, HttpOutcome::Cancelled);
    ASSERT_TRUE(RunFramesUntil([&] { return first->IsDone() && patient->IsDone(); }));
    EXPECT_EQ(patient->Reply().Body, "/quick");
    // Requests that end in the queue must not reach the server afterwards.
    EXPECT_EQ(CountRequests("/never"), 0);
}

TEST_F(HttpTest, AThousandRequestsPassOverOneConnection) {
    HttpSettings settings;
    settings.MaxConnections = 1;
    // The limit of a request also runs while it queues, and the last one has 999 others before it.
    settings.TimeOut = 60;
    Client.Configure(settings);
    for (int round = 0; round < 3; ++round) {
        std::vector<std::string> replies;
        std::vector<std::string> expected;
        for (int i = 0; i < 1000; ++i) {
            expected.push_back("/" + std::to_string(i));
            Client.Send({.Url = Server.Url(expected.back())},
                        [&](HttpReply& reply) { replies.push_back(reply.Body); });
        }
        ASSERT_TRUE(RunFramesUntil([&] { return replies.size() == expected.size(); }, 30));
        // Compares the order, too: over a single connection the replies come in the order of
        // sending.
        EXPECT_EQ(replies, expected);
    }
    // The last of 3000 requests still used the first connection, so none of the rounds opened
    // another.
    EXPECT_EQ(Server.Requests().back().Connection, 1);
}

TEST_F(HttpTest, ADownloadAppearsOnceItIsComplete) {
    const OwnFolder folder;
    const std::filesystem::path file = folder / "download.bin";
    const std::string content(300'000, 'x');
    Server.Answer("/half", {.Body = content, .HalfBody = true});
    Server.Answer("/gone", {.Status = 404, .Reason = "Not Found", .Body = "no such file"});
    Server.Answer("/whole", {.Body = content});

    const auto half = Client.Send({.Url = Server.Url("/half"), .SaveTo = file});
    ASSERT_TRUE(RunFramesUntil([&] { return half->IsDone(); }));
    EXPECT_FALSE(half->Reply().HasReply());
    // Progress keeps its value after the failure: half of the 300,000 bytes had come.
    EXPECT_NEAR(half->Progress(), 0.5, 0.01);
    // The body of an error page goes into the reply and not into the file. The check after it
    // covers both the broken download and this one.
    EXPECT_EQ(Ask({.Url = Server.Url("/gone"), .SaveTo = file}).Body, "no such file");
    EXPECT_FALSE(std::filesystem::exists(file));

    EXPECT_TRUE(Ask({.Url = Server.Url("/whole"), .TimeOut = 0, .SaveTo = file}).IsSuccess());
    std::stringstream saved;
    saved << std::ifstream(file, std::ios::binary).rdbuf();
    EXPECT_EQ(saved.str(), content);
    std::filesystem::remove(file);
    // The file has just been removed, so the path leads into a folder that does not exist.
    EXPECT_EQ(Ask({.Url = Server.Url("/whole"), .SaveTo = file / "no folder"}).Outcome, HttpOutcome::Failed);

    // The content of a small file is written only when the file is closed. A full disk has to be noticed
    // then, too.
    Server.Answer("/small", {.Body = "x"});
    for (const char* page : {"/whole", "/small"}) {
        // The client writes to this name until the download is complete, and /dev/full refuses all
        // data as a full disk does. create_symlink throws if the name is taken, so the second
        // round also needs the first failure to have removed the link.
        std::filesystem::create_symlink("/dev/full", folder / "download.bin.part");
        EXPECT_EQ(Ask({.Url = Server.Url(page), .SaveTo = file}).Error,
                  "There is no room left on this device.");
    }
}

TEST_F(HttpTest, ABodyThatIsTooLongLeavesNothing) {
    const OwnFolder folder;
    const std::string part(100'000, 'x');
    Server.Answer("/endless", {.Body = part, .Endless = true});
    Server.Answer("/error", {.Status = 404, .Body = part, .Endless = true});
    Server.Answer("/moved", {.Status = 302, .Headers = {{"Location", "/x"}}, .Body = part, .Endless = true});
    Server.Answer("/long", {.Headers = {{"Content-Length", "99999999999"}}, .Body = part, .Endless = true});
    // Four ways to pass a limit: a body kept in memory under the default limit, a file beyond
    // 3,000,000 bytes, an error page, and an announced length of 99,999,999,999 bytes against
    // 2^30. The error page is kept in memory, so the generous 2^40 for the file does not help it.
    for (const HttpRequest& request :
         {HttpRequest{.Url = Server.Url("/endless")},
          {.Url = Server.Url("/endless"), .TimeOut = 0, .SaveTo = folder / "file", .MostBytes = 3'000'000},
          {.Url = Server.Url("/error"), .TimeOut = 0, .SaveTo = folder / "file", .MostBytes = 1ULL << 40},
          {.Url = Server.Url("/long"), .SaveTo = folder / "file", .MostBytes = 1 << 30}}) {
        const HttpReply reply = Ask(request);
        EXPECT_EQ(reply.Outcome, HttpOutcome::Failed) << request.Url;
        EXPECT_EQ(reply.Error, "The reply is too long") << request.Url;
        // The folder has to be empty, so the unfinished part file must be gone as well.
        EXPECT_TRUE(std::filesystem::is_empty(folder)) << request.Url;
    }
    // A limit of 1e30 seconds is beyond what integer clocks hold. It must work as a very long time
    // and not wrap round to one that has passed, which the quick request after it would show.
    EXPECT_EQ(Ask({.Url = Server.Url("/endless"), .TimeOut = 1e30}).Outcome, HttpOutcome::Failed);
    EXPECT_TRUE(Ask({.Url = Server.Url("/x"), .ConnectTimeOut = 1e30, .TimeOut = 1e30}).IsSuccess());
    // The redirect has an endless body of its own, which must not keep the client from going on to
    // "/x".
    EXPECT_EQ(Ask({.Url = Server.Url("/moved")}).Body, "/x");
}

TEST_F(HttpTest, ADownloadWithoutALimitEndsWhenNothingComes) {
    HttpSettings settings;
    // A request with TimeOut 0 has no limit for its whole length, but this setting still bounds
    // the time in which nothing arrives. The server is silent for 20 seconds, so the call ends
    // long before its answer.
    settings.TimeOut = 1;
    Client.Configure(settings);
    Server.Answer("/still", {.Delay = 20});
    EXPECT_EQ(Ask({.Url = Server.Url("/still"), .TimeOut = 0}).Outcome, HttpOutcome::TimeOut);
}

TEST_F(HttpTest, RefusesACertificateThatCannotBeVerified) {
    const TestServer secure({.Secure = true});
    // Certified for another address than the one it is reached at. Trusting its certificate file
    // below must not be enough, and no request may get through to it.
    const TestServer other({.Secure = true, .CertifiedFor = "127.0.0.2"});
    const HttpReply refused = Ask({.Url = secure.Url("/")});
    EXPECT_EQ(refused.Outcome, HttpOutcome::Failed);
    EXPECT_THAT(refused.Error, HasSubstr("self-signed")) << "what is wrong with it";
    HttpSettings settings;
    // The same client was refused before, so new settings have to apply to its later connections.
    settings.CaFile = secure.CaFile();
    Client.Configure(settings);
    EXPECT_TRUE(Ask({.Url = secure.Url("/")}).IsSuccess());
    settings.CaFile = other.CaFile();
    Client.Configure(settings);
    EXPECT_EQ(Ask({.Url = other.Url("/")}).Outcome, HttpOutcome::Failed);
    EXPECT_TRUE(other.Requests().empty());
    // Looks back at the first refusal: an unknown signer must not be reported as a wrong date. The
    // certificate below, which ended 60 seconds ago, must be.
    EXPECT_FALSE(refused.IsDateWrong);
    const TestServer old({.Secure = true, .SecondsLeft = -60});
    settings.CaFile = old.CaFile();
    Client.Configure(settings);
    EXPECT_TRUE(Ask({.Url = old.Url("/")}).IsDateWrong) << "or the clock of this device is";
}

// Keeps each log line with a letter for its level in front, so one list shows levels, texts and
// order together.
struct RecordedLog : HttpLog {
    void Verbose(std::string_view, std::string_view text) override { Add('D', text); }
    void Information(std::string_view, std::string_view text) override { Add('I', text); }
    void Warning(std::string_view, std::string_view text) override { Add('W', text); }
    void Error(std::string_view, std::string_view text) override { Add('E', text); }
    void Exception(std::string_view, std::string_view text, const std::exception* fault) override {
        EXPECT_THAT(fault->what(), HasSubstr("taken"));
        Add('X', text);
    }
    // The brackets matter: a char added to a string literal would move the pointer instead of
    // joining text.
    void Add(char kind, std::string_view text) { Lines.push_back(kind + (" " + std::string(text))); }
    std::vector<std::string> Lines{};
};

TEST_F(HttpTest, WritesToItsLogByLevelAndWithoutSecrets) {
    const auto log = std::make_shared<RecordedLog>();
    Client.SetLog(log);
    log->Level = HttpLogLevel::All;
    Server.Answer("/drop", {.Dropped = true});
    Server.Answer("/late", {.Delay = 5});
    const std::string secret = "http://me:secret@" + Server.Url("/page?skey=secret").substr(7);
    const std::string place = Server.Url("");
    Ask({.Url = secret});
    EXPECT_THAT(log->Lines, ElementsAre("D GET " + place + "/page", "I GET " + place + "/page: 200 OK"));

    log->Lines.clear();
    // From here on successes are left out. Of the four requests that fail, the one with Logged off
    // stays silent, so three lines remain: a warning for the time-out, an error for the lost
    // connection and an exception for the file.
    log->Level = HttpLogLevel::Warning;
    Get("/page");
    Ask({.Url = Server.Url("/late"), .TimeOut = 0.1});
    Ask({.Url = Server.Url("/drop"), .Logged = false});
    Ask({.Url = Server.Url("/drop")});
    const OwnFolder folder;
    const std::filesystem::path taken = folder / "taken";
    // A folder with something in it can't be replaced by a file, so the download fails at its
    // target although the server answers well.
    std::filesystem::create_directories(taken / "inside");
    EXPECT_FALSE(Ask({.Url = Server.Url("/page"), .SaveTo = taken}).HasReply());
    EXPECT_THAT(log->Lines,
                ElementsAre(HasSubstr("W GET " + place + "/late: "), HasSubstr("E GET " + place + "/drop: "),
                            HasSubstr("X GET " + place + "/page")));

    log->Lines.clear();
    log->Level = HttpLogLevel::None;
    Get("/drop");
    EXPECT_TRUE(log->Lines.empty());
}

TEST_F(HttpTest, AClientEndsAtOnceAlsoWithOpenRequests) {
    Server.Answer("/late", {.Delay = 20});
    // The client is destroyed with one answer 20 seconds away and one name still to be looked up.
    // Less than 10 seconds for the block shows that its end waits for neither.
    const auto start = std::chrono::steady_clock::now();
    {
        HttpClient client;
        client.Send({.Url = Server.Url("/late")},
                    [](HttpReply&) { ADD_FAILURE() << "completed after its client"; });
        client.Send({.Url = "http://nohost.invalid/"});
        while (CountRequests("/late") == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    // A completion left behind by the destroyed client would run in these frames and report a
    // failure.
    RunFramesFor(0.05);
}

}  // namespace
