/*
 * Checks what DataUploader sends, to whom, and what it logs about it. Plain takes the place of the
 * server on this machine and Secure that of the remote one over https; the login comes from two
 * environment variables. Each test chooses content or changes the login, sends, and then reads the
 * log or the requests that arrived. SetUp moves into a small project folder, because the uploader
 * looks for content relative to the working directory.
 */
#include "devtools/makers/DataUploader.h"
#include "engine/app/Engine.h"
#include "engine/core/Object.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/net/HttpClient.h"
#include "support/ExpectedLog.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {

namespace fs = std::filesystem;

class UploaderTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::StartEngine();
        // Without this CA file the client would not accept the certificate of the test server.
        engine::HttpClient::Shared().Configure({.CaFile = Secure.CaFile()});
        Uploader = &engine::Object::Create("Uploader").Add<DataUploader>();
        Uploader->Server = Plain.Url("/upload");
        Uploader->RemoteServer = Secure.Url("/upload");
        SignIn("ann", "s3cret");
        // A project with a little content of its own.
        fs::create_directories(engine::DataFolder().Path());
        fs::current_path(engine::DataFolder().Path());
        for (const char* file :
             {"content/authored/music/road.ogg", "build/content/bundles/music/inn.ogg",
              "build/content/bundles/music/crypt.ogg", "build/content/bundles/music/notes.txt"}) {
            fs::create_directories(fs::path(file).parent_path());
            std::ofstream(file) << "1";
        }
    }
    void TearDown() override {
        fs::current_path(Before);
        // Leaves both variables set but empty, which the uploader treats as no login.
        SignIn("", "");
        engine::ResetEngine();
        engine::HttpClient::Shared().Configure({});
    }
    static void SignIn(const char* user, const char* password) {
        ::setenv("QUILLVANE_UPLOAD_USER", user, 1);
        ::setenv("QUILLVANE_UPLOAD_PASSWORD", password, 1);
    }

    // Set when the fixture is constructed, before SetUp changes the directory, so TearDown can
    // return there.
    const fs::path Before = fs::current_path();
    TestServer Plain{}, Secure{{.Secure = true}};
    DataUploader* Uploader = nullptr;
};

TEST_F(UploaderTest, SendsTheChosenContentAndLogsTheAnswer) {
    Uploader->SendToRemoteServer();
    EXPECT_TRUE(ExpectedLog::Has("JSON: {}")) << "nothing was wanted";
    EXPECT_TRUE(Until([] { return ExpectedLog::Has("Authenticated "); }));
    Uploader->Music = true;
    // Names from the authored and the built folder form one sorted list without extensions;
    // notes.txt is left out because it is no music file.
    EXPECT_EQ(Uploader->Document(),
              R"({"music":[{"filename":"crypt"},{"filename":"inn"},{"filename":"road"}]})");

    // The server repeats the password in its answer, so masking has to cover replies as well as
    // the tool's own text.
    Secure.Answer("/upload", {.Status = 401, .Body = "who is s3cret?"});
    Uploader->SendToRemoteServer();
    EXPECT_TRUE(Until([] { return ExpectedLog::Has("NOT Authenticated who is ***?"); }));
    EXPECT_EQ(Secure.Requests().back().Header("Authorization"), "Basic YW5uOnMzY3JldA==");

    Plain.Answer("/upload", {.Dropped = true});
    Uploader->SendToLocalServer();
    EXPECT_TRUE(Until([] { return ExpectedLog::Has("NO REPLY: "); }));
    // A Basic login is merely Base64 of user and password, so the encoded form must stay out of
    // the log too.
    EXPECT_FALSE(ExpectedLog::Has("s3cret") || ExpectedLog::Has("YW5uOnMzY3JldA"));
}

TEST_F(UploaderTest, AServerOnThisMachineNeedsNoLogin) {
    SignIn("", "");
    Uploader->SendToLocalServer();
    ASSERT_TRUE(Until([&] { return !Plain.Requests().empty(); }));
    EXPECT_EQ(Plain.Requests().back().Header("Authorization"), "");
}

TEST_F(UploaderTest, SendsNothingUnencryptedOrWithoutALogin) {
    const auto expectRefusal = [&](const char* reason) {
        // Each refusal must log its own reason, not profit from the one before.
        ExpectedLog::Lines().clear();
        Uploader->SendToRemoteServer();
        EXPECT_TRUE(ExpectedLog::Has("NOT SENT: ") && ExpectedLog::Has(reason)) << reason;
    };
    SignIn("ann", "");
    expectRefusal("QUILLVANE_UPLOAD_PASSWORD");
    SignIn("", "s3cret");
    expectRefusal("QUILLVANE_UPLOAD_USER");
    SignIn("ann", "s3cret");
    // The login is complete now, so the missing encryption is the one reason left to refuse.
    Uploader->RemoteServer = Plain.Url("/upload");
    expectRefusal("over https only");
    // The host begins like the loopback address but is a name in another domain, so comparing the
    // start of the address would not be enough.
    Uploader->Server = "http://127.0.0.1.example.org/upload";
    Uploader->SendToLocalServer();
    EXPECT_TRUE(ExpectedLog::Has("only to this machine"));
    // A request sent in spite of the refusal gets time to arrive before the servers are checked.
    for (int i = 0; i < 20; ++i) engine::World::Instance().Frame(0.01);
    EXPECT_TRUE(Plain.Requests().empty() && Secure.Requests().empty());
}

}  // namespace
