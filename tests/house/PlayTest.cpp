// Whole runs of the client against the local server, as a player would go through them.
#include "support/Program.h"
#include "support/ServerControl.h"

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <memory>
#include <sstream>

namespace {

namespace fs = std::filesystem;

class Playing : public testing::Test {
  protected:
    Playing() {
        std::string name = testing::TempDir() + "quillvaneXXXXXX";
        Folder = ::mkdtemp(name.data());
        Address = "127." + std::to_string(1 + ::getpid() % 250) + "." + std::to_string(++_count) + ".9";
        // Bundles of its own, so that a test may pack others.
        fs::create_directory(Bundles());
        for (const auto& file : fs::directory_iterator(fs::path(SOURCE_DIR) / "build/content/packed"))
            fs::create_symlink(file.path(), Bundles() / file.path().filename());
        StartServer();
        StartClient();
    }
    ~Playing() override {
        if (HasFailure())
            std::fputs(Log().substr(Log().size() - std::min<size_t>(Log().size(), 6000)).c_str(), stderr);
        Client.reset();
        Server.reset();
        fs::remove_all(Folder);
    }

    fs::path Bundles() const { return Folder / "bundles"; }
    void StartServer() {
        const std::string source = SOURCE_DIR;
        Server = std::make_unique<Program>(std::vector<std::string>{
            LOCALSERVER, "--address", Address, "--data", Folder / "server", "--pages",
            source + "/localserver/pages", "--world", source + "/localserver/world", "--cards",
            source + "/content/cards/cards.json", "--bundles", Bundles()});
        EXPECT_NE(Server->ReadLine(), "");
    }
    void StartClient() {
        Client = std::make_unique<Program>(
            std::vector<std::string>{CLIENT, "--server", "http://" + Address + ":8081", "--content",
                                     "https://" + Address + ":8443", "--trust",
                                     Folder / "server/certificate.pem", "--data", Folder / "player", "--size",
                                     "1280x720", "--headless", "--drive"},
            Folder / "log");
    }
    void Restart() {
        Do("quit");
        EXPECT_EQ(Client->End(), 0);
        StartClient();
    }

    std::string Ask(const std::string& command) {
        Client->Write(command);
        return Client->ReadLine();
    }
    void Do(const std::string& commands) {
        std::istringstream lines(commands);
        for (std::string line; std::getline(lines, line, ';');)
            EXPECT_EQ(Ask(line.substr(line.find_first_not_of(' '))).substr(0, 2), "ok") << line;
    }
    std::string Log() const {
        std::ostringstream text;
        text << std::ifstream(Folder / "log").rdbuf();
        return text.str();
    }

    void SignIn() {
        Do("wait PanelLoginService/Content 20; skip 3; wait Retry 5; skip 1; tap ButtonDevice; wait "
           "MessageBoxInput 10; skip 1;"
           "tap MessageBoxInput/Panel/Consent/Box");
    }
    void AcceptName() {
        Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2");
    }
    void ExpectMenu(const std::string& name) {
        EXPECT_EQ(Ask("screen"), "ok PanelReady");
        EXPECT_EQ(Ask("text PanelReady/Content/Player/Name"), "ok " + name);
        EXPECT_EQ(Ask("text InfoBarCampaign/Gold"), "ok 500");
    }

    fs::path Folder{};
    std::string Address{};
    std::unique_ptr<Program> Server{}, Client{};

  private:
    static inline int _count = 0;
};

TEST_F(Playing, ANameIsRefusedThenTakenAndKnownAfterARestart) {
    SignIn();
    ControlServer(
        Address, "fault",
        R"({"page":"register","a":"updateCredentials","do":"error","code":"NAME","text":"Taken."})");
    Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; skip 1; gone PanelReady/Content; wait MessageBoxInput 5; "
       "skip 1;"
       "tap MessageBoxInput/Panel/Input; type Hilda; tap MessageBoxInput/Panel/Consent/Box");
    AcceptName();
    Restart();
    Do("wait PanelReady/Content 20; skip 2");
    ExpectMenu("Hilda");
    // Neither the session's key nor the device's secret is told to anybody.
    EXPECT_EQ(Log().find("\"skey\":\"***\"") != std::string::npos, true);
    std::ifstream accounts(Folder / "server/accounts.json");
    std::ostringstream text;
    text << accounts.rdbuf();
    for (const char* key : {"\"key\":\"", "\"secret\":\""}) {
        const size_t start = text.str().find(key);
        ASSERT_NE(start, std::string::npos) << key;
        EXPECT_EQ(Log().find(text.str().substr(start + std::strlen(key), 16)), std::string::npos) << key;
    }
}

TEST_F(Playing, NewContentComesWhileTheGameRuns) {
    SignIn();
    AcceptName();
    fs::remove(Bundles() / "text.kelb");
    fs::copy_file(Bundles() / "cards.kelb", Bundles() / "text.kelb");
    fs::remove(Bundles() / "versions.json");  // the server then lists what lies there
    Do("skip 3600; skip 2; wait PanelReady/Content 30; skip 2");
    ExpectMenu("Warden 1000");
    EXPECT_NE(Log().find("NEW VERSIONS"), std::string::npos);
}

TEST_F(Playing, TheGameWaitsForItsServer) {
    SignIn();
    AcceptName();
    ControlServer(Address, "maintenance", R"({"text":"Back for tea"})");
    Do("skip 31; wait ServerDown 5");
    ControlServer(Address, "maintenance", "null");
    Do("skip 31; gone ServerDown 5; wait PanelReady/Content 20; skip 2");
    ExpectMenu("Warden 1000");

    Server.reset();
    Do("skip 61; skip 2");
    StartServer();
    Do("skip 61; skip 2");
    ExpectMenu("Warden 1000");
}

}  // namespace
