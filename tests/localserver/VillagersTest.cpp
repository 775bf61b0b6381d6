/*
 * Checks the villagers, characters run by the server, through the requests and the chat line that
 * a player uses. Time passes only when a test moves the server's clock; a Tick of Ann's line then
 * lets them do what is due. Control also sets profiles and puts words into their mouths. The
 * program's fdatasync is replaced as well, so that the last test can count waits for the disk.
 */
#include "Guest.h"
#include "people/People.h"
#include "state/Villagers.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <map>
#include <set>

namespace {

// Atomic, because more than one thread may call fdatasync at the same time.
std::atomic<int> waitsForTheDisk = 0;

}  // namespace

// Replaces the system's function, to count how often the server waits for the disk.
extern "C" int fdatasync(int file) {
    ++waitsForTheDisk;
    // Goes to the kernel directly, since a call by name would end up here again. The file is still
    // written, and a failure is returned as usual.
    return int(::syscall(SYS_fdatasync, file));
}

namespace {

class VillagersTest : public ServerTest {
  protected:
    void Pass(std::int64_t seconds) { Control("clock", {{"seconds", seconds}}); }
    Json Look(const std::string& page, const Values& values) {
        // Adds Ann's user and session to the values of the page, which refuses requests without a
        // valid session.
        Values all = values;
        all.insert(all.end(), {{"uid", Ann.Who.UserID}, {"sid", Ann.Who.SessionID}, {"ts", "1"}});
        return Json::Parse(Ann.Who.Send(page, all, Ann.Who.Key).Body);
    }
    int LinesHeard() const {
        int lines = 0;
        // Counts over everything heard since the line was opened, so tests compare totals. IsOne
        // adds 1 for a villager's line and 0 for others.
        for (const Json& frame : Ann.Hears->Heard) lines += Villagers::IsOne(int(frame["id"].Int()));
        return lines;
    }

    Guest Ann{Running, "Ann"};
};

TEST_F(VillagersTest, TalkOnceAMinuteWhileAPlayerIsInTheChannel) {
    Pass(3600);
    Ann.Line->Tick();
    EXPECT_EQ(LinesHeard(), 0) << "nobody is in the public channel";
    Ann.Tell({{"t", "pj"}});
    EXPECT_EQ(LinesHeard(), 1);
    // Ten ticks without passing time bring no further line: the clock decides, not the number of
    // ticks.
    for (int tick = 0; tick < 10; ++tick) Ann.Line->Tick();
    EXPECT_EQ(LinesHeard(), 1);
    Pass(60);
    Ann.Line->Tick();
    EXPECT_EQ(LinesHeard(), 2);
    EXPECT_FALSE(Ann.Hears->Last()["un"].Text().empty());
}

TEST_F(VillagersTest, AnswerLettersOnceAlsoAfterARestart) {
    const std::string villager = std::to_string(Villagers::FirstID + 7);
    EXPECT_EQ(Ann.Who.Play("fullinfo")["umsg"]["c"].At(0).Int(), 0);
    const Json sent = Ann.Who.Play("messages", {{"type", "send"}, {"ruid", villager}, {"txt", "hello"}});
    const std::string name = sent["umsg"]["m"].At(0)["un"].Text();
    EXPECT_FALSE(name.empty());
    // The line is closed before its server goes and opened again on the new one. The answer is
    // still due, so it must have been kept on disk.
    Ann.Line.reset();
    Restart();
    Ann.Open();
    Pass(60);
    Ann.Line->Tick();
    EXPECT_EQ(Ann.Hears->Notice("umsg").At(0)["un"].Text(), name);
    Pass(3600);
    Ann.Line->Tick();
    const Json summary = Ann.Who.Play("fullinfo")["umsg"];
    // Two letters in all, hers and one answer, of which one is unread. An hour later no second
    // answer has come.
    EXPECT_EQ(summary["c"].Print(), "[2,1]");
    EXPECT_TRUE(summary["i"].IsList());
    EXPECT_TRUE(
        Ann.Who.Play("messages", {{"type", "send"}, {"ruid", "1000060"}, {"txt", "hello"}}).Has("error"));
}

TEST_F(VillagersTest, StopWritingWhenTooManyLettersAreUnread) {
    const std::string villager = std::to_string(Villagers::FirstID + 7);
    for (int day = 0; day < 3; ++day) {
        for (int letter = 0; letter < 30; ++letter)
            Ann.Who.Play("messages", {{"type", "send"}, {"ruid", villager}, {"txt", "hello"}});
        Pass(60);
        Ann.Line->Tick();
    }
    // Ann wrote 90 letters, 3 times 30, so 50 of the 140 are answers, all unread. Without a limit
    // there would be 90 answers.
    EXPECT_EQ(Ann.Who.Play("fullinfo")["umsg"]["c"].Print(), "[140,50]");
}

TEST_F(VillagersTest, FillARankingThatComesInPages) {
    std::set<std::int64_t> seen;
    std::int64_t last = 1'000'000;
    Json page;
    // The first pass needs its own condition, because the page is still empty then. The loop ends
    // at the first page without rows, whose "rows" still gives the total.
    for (int first = 0; first == 0 || page["data"].Size() > 0; first += 25) {
        page = Look("rankList", {{"list", "wu"}, {"r", std::to_string(first)}});
        for (const Json& row : page["data"].AsItems()) {
            seen.insert(row["uid"].Int());
            // The last score is kept from page to page, so the order must also hold where one page
            // ends and the next begins.
            EXPECT_LE(row["s"].Int(), last);
            EXPECT_FALSE(row.Has("rs")) << "in the war nobody shares a place";
            last = row["s"].Int();
        }
    }
    EXPECT_GT(seen.size(), 50u);
    // A villager who came on two pages would count once in the set and make it smaller than the
    // total.
    EXPECT_EQ(page["rows"].Int(), std::int64_t(seen.size()));
    EXPECT_FALSE(page.Has("userRank")) << "she has not fought in the war yet";
    Control("profile", {{"uid", Ann.Who.UserID}, {"notes", {{"war", {{"score", 5000}}}}}});
    const Json first = Look("rankList", {{"list", "wu"}, {"r", "0"}});
    // Places count from 0. The default of -1 tells the first place from a missing one.
    EXPECT_EQ(first["userRank"].Int(-1), 0);
    EXPECT_EQ(first["data"].At(0)["un"].Text(), "Ann");
    EXPECT_EQ(Look("rankList", {{"list", "wc"}, {"r", "0"}})["rows"].Int(), 6);
    EXPECT_GT(Look("rankList", {{"list", "AR8"}, {"r", "0"}})["rows"].Int(), 5);
    // Unknown lists asked from a negative row give an empty ranking with a count of 0, not an
    // error.
    for (const std::string list : {"", "AR", "AR1", "event", "event1"})
        EXPECT_EQ(Look("rankList", {{"list", list}, {"r", "-5"}})["rows"].Int(-1), 0) << list;
}

TEST_F(VillagersTest, HaveProfilesLikeEverybody) {
    const std::string weak = "1000001", strong = "1000024";
    // Neither 5 nor x is a user, and both are left out of the answer without spoiling the other
    // three.
    const std::string ids = Ann.Who.UserID + "," + weak + "," + strong + ",5,x";
    const Json people = Look("objectInfo", {{"type", "user"}, {"ids", ids}})["d"];
    EXPECT_EQ(people.Size(), 3u);
    EXPECT_EQ(people[Ann.Who.UserID]["un"].Text(), "Ann");
    for (const char* key : {"un", "p", "di", "r", "s", "l", "lo", "st"})
        EXPECT_TRUE(people[weak].Has(key)) << key;
    EXPECT_EQ(people[weak]["st"]["cs"]["a"].Size(), 5u);
    EXPECT_EQ(people[strong]["st"]["cp"].Int(), 100) << "has explored all that can be played";
    const Json clan = Look("objectInfo", {{"type", "clan"}, {"ids", "5"}})["d"]["5"];
    EXPECT_EQ(clan["mc"].Int(), 20);
    EXPECT_EQ(clan["ms"].Size(), 20u);
    EXPECT_FALSE(clan.Has("msg")) << "its message is for members";
    const Values stranger{{"type", "user"}, {"ids", weak}, {"uid", Ann.Who.UserID}, {"sid", "x"}};
    for (const std::string page : {"objectInfo", "rankList"})
        EXPECT_TRUE(Json::Parse(Ann.Who.Send(page, stranger, "x").Body).Has("error")) << page;
}

TEST_F(VillagersTest, LendFiveHeroesInEachClanAndLiveInAllKeeps) {
    std::map<int, std::set<int>> lent;
    std::set<int> keeps;
    for (int id = Villagers::FirstID; id < Villagers::FirstID + Villagers::Number; ++id) {
        // A set counts each hero once, so a clan reaches five only if its villagers lend different
        // ones.
        lent[Villagers::ClanOf(id)].insert(Villagers::HeroOf(id));
        keeps.insert(Villagers::KeepOf(id));
    }
    for (const auto& [clan, heroes] : lent) EXPECT_EQ(heroes.size(), 5U) << clan;
    EXPECT_EQ(keeps, (std::set{501, 502, 503, 504}));

    const auto act = [this](const char* type, const char* key, const std::string& value) {
        return Ann.Who.Play("clan", {{"type", type}, {key, value}});
    };
    // The search inside runs first and finds the clan's ID, which the application then uses.
    act("apply", "cid", act("search", "name", "The Lantern Row")["clans"].At(0)["ID"].Text());
    EXPECT_EQ(Ann.Who.Play("clanSupport")["clanSupport"]["h"].Size(), 5u) << "as a member sees them";
}

TEST_F(VillagersTest, TakeNamesAndWordsFromTests) {
    // Names with markup have to come back exactly as they were given.
    const std::string nasty = "<size=+400>Ann", id = "1000003";
    Ann.Tell({{"t", "pj"}});
    Control("villager", {{"id", id},
                         {"name", nasty},
                         {"clan", 1},
                         {"clanName", nasty},
                         {"text", nasty},
                         {"line", nasty},
                         {"letter", nasty},
                         {"to", Ann.Who.UserID}});
    const Json person = Look("objectInfo", {{"type", "user"}, {"ids", id}})["d"][id];
    EXPECT_EQ(person["un"].Text(), nasty);
    EXPECT_EQ(person["cn"].Text(), nasty);
    EXPECT_EQ(Ann.Hears->Notice("umsg").At(0)["txt"].Text(), nasty);
    const auto before = LinesHeard();
    Control("villager", {{"id", id}, {"line", "one of many"}, {"times", 1000}});
    // Compared with the count before, since the first call already made the villager say a line.
    EXPECT_EQ(LinesHeard(), before + 1000);
    EXPECT_TRUE(Control("villager", {{"id", 5}, {"line", "hello"}}).IsNull());
}

TEST_F(VillagersTest, ManyLinesReachTheDiskTogether) {
    Ann.Tell({{"t", "pj"}});
    // The counter runs for the whole program, so only the difference belongs to this test.
    const int before = waitsForTheDisk;
    for (int line = 0; line < 500; ++line) Ann.Tell({{"t", "m"}, {"c", "P"}, {"tx", std::to_string(line)}});
    // Less than one wait for every two lines shows that lines are written in groups.
    EXPECT_LT(waitsForTheDisk - before, 250);
    Ann.Line.reset();
    Restart();
    Ann.Open();
    Ann.Tell({{"t", "r"}, {"c", Json::List({"P"})}});
    // Lines are numbered from 0, so 499 is the last of the 500. Finding it after the restart shows
    // that the grouping lost nothing at the end.
    EXPECT_EQ(Ann.Hears->Last()["msgs"].AsItems().back()["tx"].Text(), "499");
}

}  // namespace
