// Twenty players who play at random, change clans and stay away for weeks. The test notes what each of them
// earns; in the end each reward has to be in his inbox exactly once.
#include "Player.h"
#include "battle/rules/Dice.h"

#include <cstdlib>
#include <map>
#include <set>

namespace {

constexpr int Hour = 3600, Day = 24 * Hour, Week = 7 * Day;

// The test's own account of a clan's current quest. It starts a week before time 0, so the first
// victory always opens a new one. Life counts the victories in it.
struct Quest {
    std::int64_t Start = -Week;
    int Life = 0;
    std::set<int> Helpers{};
};

// Plays on the server and keeps its own books beside it. The steps change both; Note reads from
// the server what a player is about to earn, and the test compares the sums with the inboxes.
class Promises : public ServerTest {
  protected:
    // The first three players found the clans and never leave them, so each clan always has a
    // member.
    static constexpr int People = 20, Leaders = 3;

    Promises() {
        for (int i = 0; i < People; ++i) {
            Players.emplace_back(Running, "phone " + std::to_string(i));
            Players[i].SignUp("Player" + std::to_string(i));
            Now = Players[i].Play("fullinfo")["t"].Int();
        }
        for (int i = 0; i < Leaders; ++i) {
            const std::string name = "The Clan " + std::to_string(i);
            Players[i].Play("clan", {{"type", "create"}, {"cname", name}, {"cinvite", "open"}});
            IDs.push_back(Players[i].Play("infoRefresh", {{"types", "clan"}})["clan"]["ID"].Text());
            Clans[i] = i;
            Joined[i] = Now;
        }
    }

    // Hides the function of the same name in ServerTest, which edits the file of a stopped server.
    // This one patches the profile through the running server.
    void Change(int who, const Json& notes) {
        Json wish = notes;
        wish["uid"] = Players[who].UserID;
        Control("profile", wish);
    }

  public:
    // A member leaves and stays without a clan until he is picked again; only then does he apply
    // to one at random, which can be his old one.
    void ChangeClan(int who) {
        if (who < Leaders) return;
        if (Clans.erase(who) > 0) {
            Players[who].Play("clan", {{"type", "leave"}, {"luid", "self"}});
            return;
        }
        const int clan = Chance.Roll(Leaders);
        Now = Players[who].Play("clan", {{"type", "apply"}, {"cid", IDs[clan]}})["t"].Int();
        Clans[who] = clan;
        Joined[who] = Now;
    }
    // Wins a battle for the player's clan and then repeats the server's accounting in Quests. The
    // time comes from the server's reply, because the start of a quest and the dates of joining
    // are compared with it.
    void FightForClan(int who) {
        if (!Clans.contains(who)) return;
        Player& player = Players[who];
        const Json begun = player.Play("newgame", {{"area", "20"}, {"deckID", "1"}});
        if (begun.Has("loadGameError")) return;
        const std::string battle = begun["game"]["ID"].Text();
        Control("battle", {{"end", "won"}});
        player.Play(
            "actions",
            {{"gameid", battle}, {"aCount", "1"}, {"A0t", "cs"}, {"A0blockid", "1"}, {"A0rUserID", "0"}});
        Now = player.Play("actions", {{"gameid", battle}, {"aCount", "1"}, {"A0t", "eti"}})["t"].Int();
        player.Play("claim", {{"t", "game"}, {"gameid", battle}});
        player.Play("cancelgame", {{"gameid", battle}});
        Quest& quest = Quests[Clans[who]];
        // A quest lasts from its start up to, but not including, the same moment a week later. A
        // victory after that replaces the whole record, which also clears the count and the
        // helpers.
        if (quest.Start + Week <= Now) quest = {Now};
        quest.Helpers.insert(who);
        // Only the tenth victory pays. Earlier ones just add a helper, and later ones in the same
        // week earn nothing more.
        if (++quest.Life != 10) return;
        // Besides those who fought, members who were in the clan when the quest began are paid.
        // Fighters who have left since remain among the helpers.
        for (const auto& [member, clan] : Clans)
            if (clan == Clans[who] && Joined[member] <= quest.Start) quest.Helpers.insert(member);
        // One reward a week, even if the player has changed clans.
        for (const int helper : quest.Helpers)
            if (Shared.insert({helper, quest.Start / Week}).second) ++Earned["Clan quest won"][helper];
    }
    // Gives the player 1 to 19 points, but only while the first event in the list is running.
    void Compete(int who) {
        const Json event = Players[who].Play("questupdate")["quest"]["ev"].At(0);
        if (event["a"].Int() == 1)
            Change(who, {{"notes", {{"events", {{event["ID"].Text(), {{"points", 1 + Chance.Roll(19)}}}}}}}});
    }
    void DoQuest(int who) {
        Players[who].Play("questupdate");  // opens today's quests
        Change(who, {{"quests", {{"daily", {{"1", Json::List({5, 0})}}}}}});
    }
    // Notes the places and quests for which the player will be paid at the end of the event or the day.
    void Note(int who) {
        // Called after each step of the player, so an entry may be seen many times. The insertion
        // gives 1 the first time and 0 afterwards, so each event and each day counts once, however
        // many quests of that day are ready.
        const Json told = Players[who].Play("questupdate");
        for (const Json& event : told["quest"]["ev"].AsItems())
            if (event["a"].Int() == 1 && event["rs"].Int() > 0)
                Earned["place"][who] += Taken.insert({who, event["ID"].Text()}).second;
        for (const Json& quest : told["quest"]["qs"]["d"].AsItems())
            if (const std::string day = std::to_string(told["t"].Int() / Day); quest["cl"].Int() > 0)
                Earned["daily quests"][who] += Taken.insert({who, "day" + day}).second;
    }

  protected:
    std::vector<Player> Players{};
    std::vector<std::string> IDs{};
    std::int64_t Now = 0;
    std::map<int, int> Clans{};
    std::map<int, std::int64_t> Joined{};
    std::map<int, Quest> Quests{};
    // Pairs of a player and the number of the week in which the quest started. A start at
    // 1,000,000 seconds falls into week 1.
    std::set<std::pair<int, std::int64_t>> Shared{};
    // Holds events and days together; the prefix "day" keeps the two apart.
    std::set<std::pair<int, std::string>> Taken{};
    // The first key is also the text that the title of the gift must contain, so it has to match
    // the server's wording.
    std::map<std::string, std::map<int, int>> Earned{};
    Dice Chance{11};
};

TEST_F(Promises, EachPlayerGetsEachRewardOnce) {
    using Step = void (Promises::*)(int);
    // Fighting is listed three times, so that it makes up half of the steps and clans can reach
    // ten victories in a week.
    constexpr Step Steps[] = {&Promises::FightForClan, &Promises::FightForClan, &Promises::FightForClan,
                              &Promises::Compete,      &Promises::DoQuest,      &Promises::ChangeClan};
    const char* days = std::getenv("QUILLVANE_DAYS");
    // By default 30 days, which are 720 hours or 360 rounds with three steps each.
    for (int hour = 0; hour < 24 * (days ? std::atoi(days) : 30); hour += 2) {
        for (int i = 0; i < 3; ++i) {
            const int who = Chance.Roll(People);
            (this->*Steps[Chance.Roll(int(std::size(Steps)))])(who);
            Note(who);
        }
        // Now and then, nobody plays for two weeks.
        if (Chance.Roll(400) == 0) Control("clock", {{"seconds", 2 * Week}});
        Control("clock",
                // With steps of 2 hours, a battle could come exactly when the week of a clan quest ends.
                {{"seconds", 2 * Hour + 60}});
    }
    // Lets the running events, days and clan quests end, so that what is owed for them has been
    // paid before the count.
    Control("clock", {{"seconds", 2 * Week}});
    for (int who = 0; who < People; ++who) {
        const Json gifts = Players[who].Play("fullinfo")["campaign"]["rewards"];
        // A player without an entry counts as 0 here, so a gift he has not earned fails the test
        // too.
        for (auto& [text, earned] : Earned) {
            int paid = 0;
            for (const Json& gift : gifts.AsItems()) paid += gift["t"].Text().find(text) != std::string::npos;
            EXPECT_EQ(paid, earned[who]) << text << " of player " << who;
        }
    }
    for (const char* text : {"Clan quest won", "place", "daily quests"}) EXPECT_GT(Earned[text].size(), 5u);
}

}  // namespace
