/*
 * Checks how player records are read from JSON, ranked per event, sorted for member lists and
 * cached with clans for a limited time. Records are filled directly or through UpdateFromJSON, and
 * time moves only when a test advances the engine's clock.
 */
#include "state/clan/ServerCache.h"
#include "state/clan/ServerClan.h"
#include "state/codes/ServerConst.h"
#include "state/player/ServerUser.h"
#include "support/Hub.h"

namespace {

class ProfileTest : public HubTest {
  protected:
    static std::shared_ptr<ServerUser> User(int id, const std::string& name = "") {
        auto user = std::make_shared<ServerUser>();
        user->UserID = id;
        user->Name = name;
        return user;
    }
};

TEST_F(ProfileTest, AnUpdateWithoutNameAndClanIDResetsThemAndKeepsRankAndLevel) {
    ServerUser user;
    const auto read = [&](const char* json) { user.UpdateFromJSON(engine::Json::Parse(json)); };
    // The card counts are the first numbers of the inner lists, so [[5,1],[6]] gives 5 and 6,
    // while the gear list holds plain numbers.
    read(R"({"uid":7,"un":"Ann","r":12,"cid":3,"cn":"Owls","l":4,)"
         R"("st":{"cp":40,"chl":2,"cs":{"a":[[5,1],[6]],"e":[8]}}})");
    EXPECT_EQ(user.RankShow, 12);
    EXPECT_EQ(user.Score, -1);
    EXPECT_EQ(user.StatCardCount, (std::vector{5, 6}));
    EXPECT_EQ(user.StatGearCount, std::vector{8});
    // Zero for the id or the shown rank means no news, so 7 and 12 stay. A missing name or clan id
    // does reset the field, although the clan name is kept.
    read(R"({"uid":0,"rs":0})");
    EXPECT_EQ(user.UserID, 7);
    EXPECT_EQ(user.Name, "");
    EXPECT_EQ(user.RankShow, 12);
    EXPECT_EQ(user.ClanID, -1);
    EXPECT_EQ(user.ClanName, "Owls");
    EXPECT_EQ(user.Level, 4);
    EXPECT_EQ(user.StatCompletion, 40);
    // A record built straight from JSON starts with score 0, unlike the default one above, which
    // stays at -1.
    EXPECT_EQ(ServerUser(engine::Json::Parse(R"({"un":"Bo"})")).Score, 0);
}

TEST_F(ProfileTest, EachEventHasItsRanking) {
    ServerUser user;
    // The score of e1 is kept apart from Score, which stays at -1; an event without an entry, such
    // as e2, also answers -1.
    user.SetEventRankAndScore("e1", 3, 4, 50);
    EXPECT_EQ(user.Score, -1);
    EXPECT_EQ(user.GetRankShow("e1"), 4);
    user.SetEventRankAndScore("wu", 9, 10, 70);
    EXPECT_EQ(user.GetRank(""), 9);
    EXPECT_EQ(user.GetScore("wu"), 70);
    EXPECT_EQ(user.GetScore("e2"), -1);
}

TEST_F(ProfileTest, MembersAreSorted) {
    Rules->ClanRanks = {"Leader", "Elder", "Member"};
    RecordList<ServerUser> users{User(1, "cleo"), User(2, "Ann"), User(3, "Bo"), User(4, "dan")};
    for (size_t i = 0; i < 4; ++i) {
        users[i]->ClanRank = std::array{"Member", "Guest", "Leader", "Member"}[i];
        users[i]->Level = std::array{3, 5, 5, 9}[i];
        users[i]->LastOn = std::array{0, 2, 0, 1}[i];
        users[i]->Score = std::array{10, 20, 20, 5}[i];
    }
    const auto order = [&](int (*compare)(const ServerUser&, const ServerUser&)) {
        // The sort is stable and works on the result of the previous call, so members that compare
        // equal keep their last order. Changing the order of the checks below can change what they
        // expect.
        std::stable_sort(users.begin(), users.end(),
                         [&](const auto& a, const auto& b) { return compare(*a, *b) < 0; });
        std::string names;
        for (const auto& user : users) names += user->Name + " ";
        return names;
    };
    EXPECT_EQ(order(ServerUser::CompareByAlpha), "Ann Bo cleo dan ");
    EXPECT_EQ(order(ServerUser::CompareByLevel), "dan Ann Bo cleo ");
    EXPECT_EQ(order(ServerUser::CompareByLastOn), "Bo cleo dan Ann ");
    // Ann's rank, Guest, is not in ClanRanks, and she comes before Bo, the Leader: an unlisted
    // rank sorts ahead of the listed ones.
    EXPECT_EQ(order(ServerUser::CompareByRank), "Ann Bo cleo dan ");
    EXPECT_EQ(order(ServerUser::CompareByScore), "Ann Bo cleo dan ");
}

TEST_F(ProfileTest, TheRulesSayHowLongAgoAPlayerWasHere) {
    // Without texts the answer is empty. With three of them the index is clamped: 10 gives the
    // last and -1 the first.
    EXPECT_EQ(Rules->LastOnIntervalString(0), "");
    Rules->LastOnline = {"now", "today", "long ago"};
    EXPECT_EQ(Rules->LastOnIntervalString(1), "today");
    EXPECT_EQ(Rules->LastOnIntervalString(10), "long ago");
    EXPECT_EQ(Rules->LastOnIntervalString(-1), "now");
}

TEST_F(ProfileTest, ProfilesOfOthersAreKeptForFiveMinutes) {
    EXPECT_FALSE(ServerCache::GetClan(3));
    const auto clan = std::make_shared<ServerClan>();
    clan->ClanID = 3;
    const auto other = User(7), own = User(55);
    ServerCache::CacheUser(other);
    ServerCache::CacheUser(own);
    ServerCache::CacheClan(clan);
    engine::Clock::Advance(299);
    EXPECT_EQ(ServerCache::GetUser(7), other);
    EXPECT_EQ(ServerCache::GetClan(3), clan);
    // Caching him again restarts his five minutes. Two seconds later the clan is 301 seconds old
    // and gone, while he is only 2 seconds old.
    ServerCache::CacheUser(other);
    engine::Clock::Advance(2);
    EXPECT_EQ(ServerCache::GetUser(7), other);
    EXPECT_FALSE(ServerCache::GetClan(3));
    engine::Clock::Advance(3600);
    EXPECT_FALSE(ServerCache::GetUser(7));
    EXPECT_EQ(ServerCache::GetUser(55), own);
    // Storing another user also drops expired entries, which leaves the test's own pointer as the
    // last one to user 7. The player's own record, 55, does not expire with time.
    ServerCache::CacheUser(User(8));
    EXPECT_EQ(other.use_count(), 1) << "nobody has asked for him again";
    EXPECT_EQ(ServerCache::GetUser(55), own);
    Campaign->UpdateFromJSON(engine::Json::Parse("{}"), false);
    EXPECT_FALSE(ServerCache::GetUser(55)) << "he may have done something since";
}

}  // namespace
