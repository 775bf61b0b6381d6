// The stored data, after damage to the files in the server's folder.
#include "Guest.h"

#include <fstream>
#include <functional>

namespace {

namespace fs = std::filesystem;

class Keeping : public ServerTest {
  protected:
    int Gold(Player& player) { return int(player.Play("fullinfo")["campaign"]["gold"].Int()); }
    // Looks ten times a second for up to 60 seconds. The last look decides, and a condition that
    // does not come true fails the test without ending it.
    static void Await(const std::function<bool()>& isTrue) {
        for (int i = 0; i < 600 && !isTrue(); ++i) ::usleep(100'000);
        EXPECT_TRUE(isTrue());
    }
    std::vector<fs::path> Copies() const {
        std::vector<fs::path> copies;
        if (fs::exists(Folder / "copies"))
            for (const auto& file : fs::directory_iterator(Folder / "copies"))
                if (file.path().extension() == ".db") copies.push_back(file.path());
        return copies;
    }
    void AwaitCopy() const {
        Await([this] { return !Copies().empty(); });
    }
    // Waits until any copy has these words: at midnight the server begins a new one.
    void AwaitInCopy(const std::string& words) const {
        Await([&] {
            return std::ranges::any_of(Copies(), [&](const fs::path& copy) {
                return ReadFile(copy).value_or("").find(words) != std::string::npos;
            });
        });
    }
    // Makes the server renew the copy of this day, and waits until it has these words.
    void RenewCopy(Player& player, const std::string& words) const {
        // The server goes by the time of the file: an hour earlier makes the copy due, and the
        // next request sets off the renewal.
        for (const fs::path& copy : Copies())
            fs::last_write_time(copy, fs::last_write_time(copy) - std::chrono::hours(1));
        player.Play("fullinfo");
        AwaitInCopy(words);
    }
    void Write(const fs::path& file, const std::string& text) const {
        fs::create_directories((Folder / file).parent_path());
        std::ofstream(Folder / file) << text;
    }
};

TEST_F(Keeping, ADamagedFileCostsNoPlayerAnything) {
    // There has to be a copy before RenewCopy() can make it look old.
    AwaitCopy();
    Player ann(Running, "ann's phone"), ben(Running, "ben's phone");
    ann.SignUp("Ann");
    ben.SignUp("Ben");
    Control("profile", {{"uid", ann.UserID}, {"gold", 777}});
    ann.Play("messages", {{"type", "send"}, {"ruid", ben.UserID}, {"txt", "hello"}});
    // The letter is the last change, so a copy that has it also has the two accounts and the gold.
    RenewCopy(ann, "hello");
    // The server is stopped first, so that the files do not change while they are copied.
    Running.reset();
    // Beside the folder, not in it, because the folder is removed after every round.
    const fs::path whole = Folder.string() + ".whole";
    fs::copy(Folder, whole, fs::copy_options::recursive);
    // The paths are collected first, since the rounds below remove and restore the folder.
    std::vector<fs::path> files;
    for (const auto& file : fs::recursive_directory_iterator(Folder))
        if (file.is_regular_file()) files.push_back(file.path());
    ASSERT_GE(files.size(), 3u);
    const std::vector<std::pair<const char*, std::function<void(const fs::path&)>>> damages{
        {"emptied", [](const fs::path& file) { fs::resize_file(file, 0); }},
        {"halved", [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); }},
        {"scribbled over", [](const fs::path& file) { std::ofstream(file) << std::string(20'000, 'a'); }},
        {"removed", [](const fs::path& file) { fs::remove(file); }}};
    for (const fs::path& file : files)
        for (const auto& [damage, harm] : damages) {
            const std::string what = file.filename().string() + " " + damage;
            harm(file);
            testing::internal::CaptureStderr();
            Start();
            const std::string said = testing::internal::GetCapturedStderr();
            // The server names its main file on stderr exactly when that was the damaged one.
            EXPECT_EQ(said.find("server.db") != std::string::npos, file.filename() == "server.db") << what;
            EXPECT_EQ(Gold(ann), 777) << what;
            EXPECT_EQ(ben.Play("messages", {{"type", "get"}})["umsg"]["m"].Size(), 1u) << what;
            Player carl(Running, "carl's phone");
            // Whatever was damaged, the next number has to be above Ben's, or two players could
            // share an ID.
            EXPECT_GT(carl.SignUp("Carl")["uid"].Int(), std::stoi(ben.UserID)) << what;
            Running.reset();
            // Each damage is tried alone, on files that are otherwise whole.
            fs::remove_all(Folder);
            fs::copy(whole, Folder, fs::copy_options::recursive);
        }
    fs::remove_all(whole);
}

TEST_F(Keeping, AFileThatCannotBeOpenedIsNotReplacedByItsCopy) {
    Player ann(Running, "ann's phone");
    ann.SignUp("Ann");
    AwaitCopy();
    Running.reset();
    // A folder in the place of the log, so that the file cannot be opened.
    fs::create_directory(Folder / "server.db-wal");
    // The file itself may be whole, and a copy may lack the latest changes, so the server has to
    // stop instead of taking one.
    EXPECT_THROW(Start(), std::runtime_error);
    fs::remove(Folder / "server.db-wal");
    Start();
    EXPECT_EQ(ann.Play("fullinfo")["user"]["un"].Text(), "Ann");
}

TEST_F(Keeping, ChangesReachTheFileWhileTheServerRuns) {
    Player ann(Running, "a phone");
    ann.SignUp("Annabel");
    // The name has to come into the file itself, not only into the log beside it.
    Await(
        [this] { return ReadFile(Folder / "server.db").value_or("").find("Annabel") != std::string::npos; });
}

TEST_F(Keeping, TodaysCopyHasTodaysNewPlayers) {
    // This copy is there before Annabel signs up, so her name has to come in by a renewal.
    AwaitCopy();
    Player ann(Running, "a phone");
    ann.SignUp("Annabel");
    RenewCopy(ann, "Annabel");
}

TEST_F(Keeping, ACopyWithADateInTheFutureIsNotTakenForTheNewest) {
    AwaitCopy();
    const fs::path copy = Copies().front();
    fs::copy(copy, Folder / "copies/2020-01-01.db");
    for (int day = 1; day < 8; ++day)
        fs::copy(copy, Folder / "copies" / ("2999-01-0" + std::to_string(day) + ".db"));
    Player ann(Running, "a phone");
    ann.SignUp("Annabel");
    // A copy whose time lies an hour ahead is renewed as well, just like one from an hour ago.
    fs::last_write_time(copy, fs::last_write_time(copy) + std::chrono::hours(1));
    ann.Play("fullinfo");
    AwaitInCopy("Annabel");
    Running.reset();
    EXPECT_TRUE(fs::exists(Folder / "copies/2020-01-01.db")) << "those of a clock that was ahead go first";
    EXPECT_FALSE(fs::exists(Folder / "copies/2999-01-01.db")) << "tomorrow it would be taken for the newest";
    // With the main file empty, the server has to take a copy. The renewed one has Annabel, while
    // those from 2999 were made before she signed up.
    fs::resize_file(Folder / "server.db", 0);
    Start();
    EXPECT_EQ(ann.Play("fullinfo")["user"]["un"].Text(), "Annabel");
}

TEST_F(Keeping, AnOlderServersFilesAreReadExceptForDamagedOnes) {
    Running.reset();
    fs::remove_all(Folder);
    // The last line of the accounts is incomplete, and so is Ben's file.
    Write("accounts.json", R"({"next":1002,"accounts":[{"uid":1000,"name":"Ann","services":[]}],)"
                           R"("players":{"1001":{"uid":1001,"name":"Ben"}},"devices":{"phone":{)"
                           R"("uid":1000,"sid":"ab","key":"cd","behind":)" +
                               std::to_string(Clock().Now()) +
                               "}}}"
                               "\n{\"players\":{\"1000\":{\"name\":\"Hilda\"}}}\n{\"pla");
    Write("players/1000.json", R"({"gold":777})");
    // The closing brace is missing, so this file cannot be read, which must not keep the server
    // from reading the others.
    Write("players/1001.json", R"({"gold":7)");
    Write("players/1007.json", R"({"gold":9})");
    // The sender 1009 is the highest number in these files, although "next" says 1002. The next
    // player therefore gets 1010, and the one after the second start 1011.
    Write(
        "messages.json",
        R"({"messages":[{"ID":4,"from":1009,"to":1000,"text":"hello","time":1}],"ignored":{"1000":[1001]}})");
    Write("chat.json",
          R"({"public":[1000],"messages":{"P":[{"id":1001,"un":"Ben","c":"P","tx":"hi","tm":1}]}})");
    Write("clans.json", "");
    // The first start meets the old files. The second shows that nothing is lost or counted twice
    // when the server starts again.
    for (int start = 0; start < 2; ++start) {
        Start();
        Player hilda(Running, "phone");
        // Hilda does not sign up: she uses the session that the accounts file has for her device.
        // A later line of that file has renamed Ann.
        hilda.UserID = "1000", hilda.SessionID = "ab", hilda.Key = "cd";
        const Json all = hilda.Play("fullinfo");
        EXPECT_EQ(all["user"]["un"].Text(), "Hilda");
        EXPECT_EQ(all["campaign"]["gold"].Int(), 777);
        EXPECT_EQ(all["umsg"]["c"].At(0).Int(), 1);
        EXPECT_EQ(hilda.Play("clan", {{"type", "suggest"}})["clans"].Size(), 6u);
        EXPECT_EQ(
            hilda.Play("chat", {{"do", "send"}, {"channel", "P"}, {"text", "me too"}})["msg"]["tx"].Text(),
            "me too");
        Player carl(Running, "carl's phone");
        EXPECT_EQ(carl.SignUp(start == 0 ? "Carl" : "Dora")["uid"].Int(), 1010 + start)
            << "above all who are known anywhere";
        Running.reset();
    }
}

TEST_F(Keeping, ARequestThatCannotBeWrittenChangesNothing) {
    Guest ann(Running, "Ann"), ben(Running, "Ben");
    Enrich(ann.Who.UserID);
    const int gold = Gold(ann.Who);
    const auto rename = [&](const char* statement) { Sql(Folder / "server.db").Run(statement); };
    // Without this table the server runs on but cannot write, so each of the three requests below
    // has to fail as a whole.
    rename("ALTER TABLE records RENAME TO away");
    const Values letter{{"type", "send"}, {"ruid", ben.Who.UserID}, {"txt", "hello"}};
    EXPECT_EQ(ann.Who.Play("messages", letter)["error"].Text(), "SERVER");
    EXPECT_EQ(ann.Clan("create", {{"cname", "The Owls"}, {"cdesc", ""}})["error"].Text(), "SERVER");
    EXPECT_EQ(ann.Who.Play("newgame", {{"area", "6"}, {"deckID", "1"}})["error"].Text(), "SERVER");
    rename("ALTER TABLE away RENAME TO records");
    // The first round asks the server that met the failures, whose memory has to be as before. The
    // second asks after a restart, when the stored data counts.
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(ben.Who.Play("messages", {{"type", "get"}})["umsg"]["m"].Size(), 0u);
        EXPECT_TRUE(ann.Who.Play("fullinfo")["clan"].Has("leave"));
        EXPECT_EQ(Gold(ann.Who), gold);
        // The conversations belong to the server that is about to go, so they end before it.
        ann.Line.reset();
        ben.Line.reset();
        Restart();
    }
    // The failed attempt must not have taken the name.
    EXPECT_EQ(ann.Clan("create", {{"cname", "The Owls"}, {"cdesc", ""}})["create"]["ok"].Int(), 1);
}

}  // namespace
