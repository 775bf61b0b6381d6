// A server that is killed in the middle of a request.
#include "Player.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <chrono>
#include <csignal>
#include <functional>
#include <map>
#include <random>

namespace {

namespace fs = std::filesystem;

#ifdef __SANITIZE_ADDRESS__
constexpr int Rounds = 100, RoundsTogether = 2;
#else
// One trial runs its work twice, each time with a freshly started server, so the counts are lower
// under AddressSanitizer, which slows the code down. RoundsTogether counts for one deed: 10 rounds
// of six deeds make 60 trials.
constexpr int Rounds = 500, RoundsTogether = 10;
#endif

struct Wish {
    std::string Action{};
    Values Query{}, Form{};
};

using Records = std::map<std::string, std::string>;

// The server runs in another process while it can be killed.
class Killing : public ServerTest {
  protected:
    // The world is copied and trimmed before Start(). The tests here play in areas 6 and 20, so
    // the other levels are removed. The dot in the prefix matters: "6." keeps the levels of area
    // 6, but not those of an area 60.
    Killing() {
        Running.reset();
        World = Folder / "world";
        fs::copy(SOURCE_DIR "/localserver/world", World, fs::copy_options::recursive);
        for (const auto& level : fs::directory_iterator(World / "levels"))
            if (const std::string name = level.path().filename().string();
                !name.starts_with("6.") && !name.starts_with("20."))
                fs::remove(level);
        Start();
    }

    // Gives 0 to count - 1. The count has to be positive, as the remainder of a division by zero
    // is undefined.
    int Below(int count) { return int(_chance() % unsigned(count)); }

    // Runs `work` in another process. If `killedAfter` is set, the process is killed so many microseconds
    // after its server has started. Returns the microseconds that it has worked.
    int Run(const std::function<void()>& work, std::optional<int> killedAfter) {
        // The server of this process has to stop before the fork, so that two processes never
        // serve the same database. It stays stopped afterwards, and whoever needs it next has to
        // call Start().
        Running.reset();
        int ready[2];
        EXPECT_EQ(::pipe(ready), 0);
        const pid_t process = ::fork();
        if (process == 0) {
            // The child closes the pipe after its server has started, which tells the parent that
            // the work begins now.
            Start();
            ::close(ready[0]);
            ::close(ready[1]);
            // The work changes a copy of this process's memory, so what it does to members of the
            // test is lost with the child. Its results come back through the database alone.
            // `_exit` then leaves without running the destructors of the test or the rest of the
            // test program.
            work();
            ::_exit(0);
        }
        ::close(ready[1]);
        char nothing = 0;
        // Nobody writes to the pipe. The read blocks until the last writing end is closed, and
        // then returns 0. That is why the parent has to close its own writing end first: with it
        // open, the read would wait forever.
        EXPECT_EQ(::read(ready[0], &nothing, 1), 0);
        ::close(ready[0]);
        // The clock starts when the server is ready, so the time of its start counts neither in
        // the result nor in `killedAfter`.
        const auto start = std::chrono::steady_clock::now();
        // If the work is done before the signal comes, the child waits as a zombie until
        // `waitpid`, so its number cannot belong to another process yet.
        if (killedAfter) {
            ::usleep(unsigned(*killedAfter));
            ::kill(process, SIGKILL);
        }
        ::waitpid(process, nullptr, 0);
        const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - start;
        return int(taken.count());
    }

    // All stored records, without numbers of ten digits: these are times, which differ between two tries.
    Records All() const {
        Sql file(Folder / "server.db");
        // The keys of the map are shelf and key with a space between them, such as "clans 7". The
        // deeds below name their records in the same way.
        Statement records(file, "SELECT shelf || ' ' || key, value FROM records");
        Records all;
        while (records.Next()) all[std::string(records.Text(0))] = Timeless(std::string(records.Text(1)));
        return all;
    }
    // Collects digits until another letter comes, and drops the number if it has exactly ten
    // digits: "a1700000000b12" becomes "ab12 ". Numbers of nine or eleven digits stay.
    static std::string Timeless(const std::string& record) {
        std::string result, number;
        // The added space ends a number at the end of the record, which would otherwise be lost.
        // It stays in the result, which does no harm as all compared records get it.
        for (const char letter : record + ' ') {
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

    // The records before the work, after a whole run of it, and after the run that was killed.
    struct Trial {
        Records Before, After, Now;
        // Work that changes nothing does not count as having happened, as its two states look the
        // same.
        bool HasHappened() const { return Now == After && Now != Before; }
        bool IsWhole() const { return Now == After || Now == Before; }
    };
    // Kills the server at a random moment of the work. Before that, the work runs once to its end, which
    // shows its result and how long it takes.
    Trial KillIn(const std::function<void()>& work) {
        // The files are copied while no server runs. Afterwards the database is left as the killed
        // run left it, and no server is running.
        Running.reset();
        Trial trial;
        trial.Before = All();
        const fs::path file = Folder / "server.db", before = Folder / "before";
        fs::copy_file(file, before, fs::copy_options::overwrite_existing);
        const int taken = Run(work, {});
        trial.After = All();
        // The whole run has changed the database, so the killed run needs the old one back.
        // Otherwise it would do the work a second time, and its result could match neither state.
        fs::copy_file(before, file, fs::copy_options::overwrite_existing);
        // If the whole run took 3000 microseconds, the kill comes 0 to 3000 microseconds after the
        // start. The 1 keeps the count positive when `taken` is 0.
        Run(work, Below(1 + taken));
        trial.Now = All();
        return trial;
    }

    // The seed is fixed, so the generator gives the same numbers in each run of the test. The
    // moments of the kills still differ, as they depend on the measured times.
    std::mt19937 _chance{7};
};

class KillingAlone : public Killing {
  protected:
    // Choose() plays card 304 again and again over hundreds of rounds, so Ann gets a thousand of
    // them.
    KillingAlone() {
        Ann.SignUp("Ann");
        Enrich(Ann.UserID);
        Control("profile", {{"uid", Ann.UserID}, {"cards", {{"304", Json::List({1000, 0})}}}});
    }
    Json Profile() const { return Json::Parse(FileOf(Ann.UserID)); }

    // A request that the player could send next, which changes his battle, his money, his cards or his
    // quests.
    Wish Choose() {
        // The choice follows from the stored profile, as the round before may or may not have
        // happened. It needs a running server, because Buy() sends a request of its own.
        const Json profile = Profile();
        const Json& battle = profile["battle"];
        const std::string id = battle["occasion"]["battle"].Text();
        // Puts the prefix of the first action before the keys: "t" becomes "A0t".
        const auto act = [&](Values values) {
            Wish wish{"actions", {{"gameid", id}, {"aCount", "1"}}};
            for (const auto& [key, value] : values) wish.Query.emplace_back("A0" + key, value);
            return wish;
        };
        if (Below(6) == 0) return Buy();
        if (battle.IsNull()) return {"newgame", {{"area", "6"}, {"deckID", "1"}}};
        const Json& question = battle["scene"]["question"];
        if (question["t"].Text() == "egf" && Below(2) == 0) return {"claim", {{"t", "game"}, {"gameid", id}}};
        // An open question is answered before anything else is tried in the battle. Half of the
        // "egf" questions have been claimed by the other request above.
        if (!question.IsNull())
            return act({{"t", question["t"].Text()}, {"blockid", question["bid"].Text()}, {"claim", "1"}});
        const std::string surplus = SurplusOf(battle);
        const Json hero = battle["battle"]["units"].At(0)["n"].At(0),
                   potions = battle["battle"]["units"].At(0)["n"].At(10);
        if (potions.Int() > 0 && Below(2) == 0)
            return act({{"t", "plc"}, {"hid", hero.Text()}, {"cid", "304"}});
        // Surplus cards, if there are any, go along with the action as "dc".
        return act(surplus.empty() ? Values{{"t", "eti"}} : Values{{"t", "eti"}, {"dc", surplus}});
    }
    // Orders a product, and returns the request with its receipt.
    Wish Buy() {
        // The order is placed here, outside the trial, so that the kill can only hit the request
        // with the receipt. Both runs of the trial then use the same order.
        const std::string order =
            Ann.Play("iap", {{"action", "req"}, {"prodid", "1"}})["order"]["dpl"].Text();
        return {
            "iap", {{"action", "val"}, {"productid", "gems_100"}}, {{"receipt", "desk:gems_100:" + order}}};
    }

    Player Ann{Running, "ann's phone"};
};

TEST_F(KillingAlone, AKilledRequestIsCarriedOutWhollyOrNotAtAll) {
    int happened = 0, changed = 0;
    for (int round = 0; round < Rounds; ++round) {
        // KillIn() has stopped the server in the round before.
        if (!Running) Start();
        const Wish wish = Choose();
        // This is drawn outside of the work, which runs twice in two processes: both runs have to
        // do the same for their results to be comparable.
        const bool wins = Below(2) == 0;
        const Trial trial = KillIn([&] {
            if (wins) Control("battle", {{"end", "won"}});
            Ann.Play(wish.Action, wish.Query, wish.Form);
        });
        ASSERT_TRUE(trial.IsWhole()) << round << " " << wish.Action;
        changed += trial.Before != trial.After;
        happened += trial.HasHappened();
    }
    // Both outcomes have to occur among the requests that change something. If all of them
    // happened, or none, the kills would have missed the work, and the test would show little.
    // `happened` cannot exceed `changed`, as a request that has happened has changed a record.
    EXPECT_GT(happened, 0) << "some were killed too late";
    EXPECT_LT(happened, changed) << "and some too early";
}

class KillingTogether : public Killing {
  protected:
    // Ann and Ben have a clan; Cid has a keep that is worth a raid.
    KillingTogether() {
        for (Player* player : {&Ann, &Ben, &Cid}) {
            player->SignUp(player == &Ann ? "Ann" : player == &Ben ? "Ben" : "Cid");
            Enrich(player->UserID);
            const Json grown{{"level", 4}};
            Control("profile", {{"uid", player->UserID},
                                {"heroes", {{"11", grown}, {"12", grown}, {"13", grown}}},
                                {"notes", {{"war", {{"stash", 200}}}}}});
            player->Play("fullinfo");
        }
        Ann.Play("clan", {{"type", "create"}, {"cname", "The Owls"}, {"cdesc", ""}, {"cinvite", "open"}});
        const Json found = Ben.Play("clan", {{"type", "search"}, {"name", "The Owls"}});
        Ben.Play("clan", {{"type", "apply"}, {"cid", found["clans"].At(0)["ID"].Text()}});
    }
    // Starts a battle and keeps its ID and that of its last question, which Choose() needs for the
    // answer.
    void Begin(const std::string& action, const Values& where) {
        const Json game = Ann.Play(action, where)["game"];
        Battle = game["ID"].Text();
        ASSERT_NE(Battle, "");
        const Json question = game["ca"].At(game["ca"].Size() - 1);
        ASSERT_EQ(question["t"].Text(), "cs") << "who comes along?";
        Question = question["bid"].Text();
    }
    void Raid() {
        Ann.Play("war", {{"type", "find"}});
        Begin("war", {{"type", "start"}, {"userID", Cid.UserID}, {"deckID", "1"}});
        Choose("0");
    }
    // Adds what one action needs besides its own values, so callers name their keys with "A0".
    void Act(Values action) {
        action.insert(action.end(), {{"gameid", Battle}, {"aCount", "1"}});
        Ann.Play("actions", action);
    }
    void Choose(const std::string& helper) {
        Act({{"A0t", "cs"}, {"A0blockid", Question}, {"A0rUserID", helper}});
    }
    void Win() {
        Control("battle", {{"end", "won"}});
        Act({{"A0t", "eti"}});
    }

    Player Ann{Running, "ann's phone"}, Ben{Running, "ben's phone"}, Cid{Running, "cid's phone"};
    // Set by a deed's preparation in this process, and copied into the children by the fork. So
    // both runs of a trial act in the same battle.
    std::string Battle{}, Question{};
};

TEST_F(KillingTogether, AKilledRequestNeverChangesOnlyOneOfTwoPlayers) {
    struct Deed {
        const char* What;
        std::vector<std::string> Changes;  // records that the deed changes
        // `Before` runs once for a deed and is not killed. `Itself` runs in the children, twice in
        // a round.
        std::function<void()> Before, Itself;
    };
    const std::vector<Deed> deeds{
        {"a raid is won",
         {"players " + Ann.UserID, "players " + Cid.UserID},
         [&] { Raid(); },
         [&] { Win(); }},
        {"a raid is given up",
         {"players " + Ann.UserID, "players " + Cid.UserID},
         [&] { Raid(); },
         [&] {
             Ann.Play("cancelgame", {{"gameid", Battle}});
         }},
        {"a member helps",
         {"players " + Ann.UserID, "players " + Ben.UserID},
         [&] {
             Begin("newgame", {{"area", "6"}, {"deckID", "1"}});
         },
         [&] { Choose(Ben.UserID); }},
        {"a clan quest is begun",
         {"players " + Ann.UserID, "clans 7"},
         [&] {
             Begin("newgame", {{"area", "20"}, {"deckID", "1"}});
             Choose("0");
         },
         [&] { Win(); }},
        {"a letter comes",
         {"letters 1"},
         [] {},
         [&] {
             Ann.Play("messages", {{"type", "send"}, {"ruid", Ben.UserID}, {"txt", "hello"}});
         }},
        {"a clan is left to its officer",
         {"players " + Ann.UserID, "clans 7"},
         [&] {
             Ann.Play("clan", {{"type", "promote"}, {"puid", Ben.UserID}, {"rank", "leader"}});
         },
         [&] {
             Ann.Play("clan", {{"type", "leave"}, {"luid", "self"}});
         }},
    };
    Running.reset();
    const fs::path file = Folder / "server.db", first = Folder / "first";
    // The state with the clan and the three players. Each deed starts from it, so that no deed
    // depends on what an earlier one has left behind.
    fs::copy_file(file, first);
    int happened = 0;
    for (const Deed& deed : deeds) {
        fs::copy_file(first, file, fs::copy_options::overwrite_existing);
        Start();
        deed.Before();
        Running.reset();
        const fs::path begun = Folder / "begun";
        fs::copy_file(file, begun, fs::copy_options::overwrite_existing);
        for (int round = 0; round < RoundsTogether; ++round) {
            // The last trial may have carried out the deed, which often cannot be done twice, so
            // the prepared state is put back.
            fs::copy_file(begun, file, fs::copy_options::overwrite_existing);
            const Trial trial = KillIn(deed.Itself);
            ASSERT_TRUE(trial.IsWhole()) << deed.What << " " << round;
            for (const std::string& record : deed.Changes) {
                const auto before = trial.Before.find(record), after = trial.After.find(record);
                // Makes sure that the whole run really changes the listed records. Without this, a
                // deed that was refused would leave all states equal and pass as whole. A record
                // may be new, as the letter is, but it has to exist afterwards.
                ASSERT_NE(after, trial.After.end()) << deed.What << " " << record;
                EXPECT_TRUE(before == trial.Before.end() || before->second != after->second)
                    << deed.What << " " << record;
            }
            happened += trial.HasHappened();
        }
    }
    EXPECT_GT(happened, 0) << "all were killed too early";
}

}  // namespace
