// A server that is killed in the middle of whatever it does.
#include "Player.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <chrono>
#include <csignal>
#include <random>

namespace {

namespace fs = std::filesystem;

#ifdef __SANITIZE_ADDRESS__
constexpr int Rounds = 100;
#else
constexpr int Rounds = 500;
#endif

struct Wish {
    std::string Action{};
    Values Query{}, Form{};
};

class Killing : public ServerTest {
  protected:
    Killing() {
        World = Folder / "world";
        fs::copy(SOURCE_DIR "/localserver/world", World, fs::copy_options::recursive);
        for (const auto& level : fs::directory_iterator(World / "levels"))
            if (!level.path().filename().string().starts_with("6.")) fs::remove(level);
        Restart();
        Ann.SignUp("Ann");
        Enrich(Ann.UserID);
        Control("profile", {{"uid", Ann.UserID}, {"cards", {{"304", Json::List({1000, 0})}}}});
    }

    int Below(int count) { return int(_chance() % unsigned(count)); }
    Json Profile() const { return Json::Parse(FileOf(Ann.UserID)); }

    // Something that he could do next: it changes his battle, his purse, his cards or his quests.
    Wish Choose() {
        const Json profile = Profile();
        const Json& battle = profile["battle"];
        const std::string id = battle["occasion"]["battle"].Text();
        const auto act = [&](Values values) {
            Wish wish{"actions", {{"gameid", id}, {"aCount", "1"}}};
            for (const auto& [key, value] : values) wish.Query.emplace_back("A0" + key, value);
            return wish;
        };
        if (Below(6) == 0) return Buy();
        if (battle.IsNull()) return {"newgame", {{"area", "6"}, {"deckID", "1"}}};
        const Json& question = battle["scene"]["question"];
        if (question["t"].Text() == "egf" && Below(2) == 0) return {"claim", {{"t", "game"}, {"gameid", id}}};
        if (!question.IsNull())
            return act({{"t", question["t"].Text()}, {"blockid", question["bid"].Text()}, {"claim", "1"}});
        const std::string surplus = SurplusOf(battle);
        const Json hero = battle["battle"]["units"].At(0)["n"].At(0),
                   potions = battle["battle"]["units"].At(0)["n"].At(10);
        if (potions.Int() > 0 && Below(2) == 0)
            return act({{"t", "plc"}, {"hid", hero.Text()}, {"cid", "304"}});
        if (Below(2) == 0) Control("battle", {{"end", "won"}});
        return act(surplus.empty() ? Values{{"t", "eti"}} : Values{{"t", "eti"}, {"dc", surplus}});
    }
    // An order that waits for its receipt.
    Wish Buy() {
        const std::string order =
            Ann.Play("iap", {{"action", "req"}, {"prodid", "1"}})["order"]["dpl"].Text();
        return {
            "iap", {{"action", "val"}, {"productid", "gems_100"}}, {{"receipt", "desk:gems_100:" + order}}};
    }

    // What the player would own if nobody killed the server: it is tried out in another process, whose files
    // are put back.
    std::string After(const Wish& wish, const std::string& before) {
        Run([&] { Ann.Play(wish.Action, wish.Query, wish.Form); }, {});
        const std::string after = FileOf(Ann.UserID);
        WriteFile(Folder / "players" / (Ann.UserID + ".json"), before);
        return after;
    }
    // Times of the clock go on while a request is tried out: numbers of ten digits are left out.
    static std::string Timeless(const std::string& profile) {
        std::string result, number;
        for (const char letter : profile + ' ') {
            if (std::isdigit(static_cast<unsigned char>(letter))) {
                number += letter;
                continue;
            }
            if (number.size() != 10) result += number;
            number.clear();
            result += letter;
        }
        return result;
    }
    // Works in a process of its own, which is killed after so many microseconds.
    template <class Work>
    static void Run(const Work& work, std::optional<int> killedAfter) {
        const pid_t process = ::fork();
        if (process == 0) {
            work();
            ::_exit(0);
        }
        if (killedAfter) {
            ::usleep(unsigned(*killedAfter));
            ::kill(process, SIGKILL);
        }
        ::waitpid(process, nullptr, 0);
    }

    Player Ann{Running, "ann's phone"};
    std::mt19937 _chance{7};
};

TEST_F(Killing, EachRequestHasHappenedOrNot) {
    int happened = 0, changed = 0;
    for (int round = 0; round < Rounds; ++round) {
        const Wish wish = Choose();
        const std::string before = FileOf(Ann.UserID);
        const auto start = std::chrono::steady_clock::now();
        const std::string after = After(wish, before);
        const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - start;

        // Most of the time goes by once the files are written: it is rather killed before.
        const int killedAfter = Below(1 + Below(int(taken.count())));
        Run([&] { Ann.Play(wish.Action, wish.Query, wish.Form); }, killedAfter);
        Restart();
        const std::string now = FileOf(Ann.UserID);
        const bool isDone = Timeless(now) == Timeless(after);
        ASSERT_TRUE(now == before || isDone) << round << " " << wish.Action;
        changed += before != after;
        happened += now != before && isDone;
    }
    EXPECT_GT(happened, 0) << "some were killed too late";
    EXPECT_LT(happened, changed) << "and some too early";
}

}  // namespace
