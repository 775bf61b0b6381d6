/*
 * Checks how a clan takes in partial updates from the server and what it then allows its members
 * to do, shows with its star and reports to the war ranking. The fixture fills one clan with
 * ranks, permissions, members and an applicant, and the tests send further updates to the same
 * object. What matters is which values an update replaces, which it clears and which it leaves
 * alone.
 */
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "support/Hub.h"

namespace {

class ClanTest : public HubTest {
  protected:
    void SetUp() override {
        HubTest::SetUp();
        // Ranks are listed from highest to lowest, and the promotion checks depend on this order.
        Rules->ClanRanks = {"Leader", "Officer", "Member"};
        Read(*Clan, R"("invite":"OPEN","rws":"2100","wr":7,"ws":2.5,"up":["approve","promote"],
            "ms":{"55":{"un":"Ann","cr":"Officer"},"1":{"un":"Eve","cr":"Leader"},"2":{"un":"Bob","cr":"Member"},
                  "3":{"un":"Cid","cr":"Officer"}},
            "us":{"approving":{"9":{"un":"New"}}})");
    }
    // Takes the inside of a JSON object without braces. The ID is 7 for any clan read this way.
    static void Read(ServerClan& clan, const std::string& fields) {
        clan.UpdateFromJSON(engine::Json::Parse(R"({"ID":7,"name":"Owls",)" + fields + "}"));
    }
    std::shared_ptr<ServerClan> Clan = std::make_shared<ServerClan>();
};

TEST_F(ClanTest, AClanKeepsItsWarRankAndPermissionsIfAnUpdateLacksThem) {
    EXPECT_EQ(Clan->Invite, ServerClan::InviteType::Open);
    EXPECT_EQ(Clan->ReqWarScore, ServerClan::ReqWarScoreType::p2100);
    // The choice after p2400 is p0, so stepping through the options wraps around.
    EXPECT_EQ(Clan->OptionsReqWarScore.Get(ServerClan::ReqWarScoreType::p2400)->Next->Value,
              ServerClan::ReqWarScoreType::p0);
    // A member's record holds neither its id nor the clan's name. The id comes from the key and
    // the name from the clan.
    EXPECT_EQ(Clan->Members.Get(2)->UserID, 2);
    EXPECT_EQ(Clan->Members.Get(2)->ClanName, "Owls");
    // A rank of 0 and an empty permission list count as missing, so the old values stay. Unknown
    // words fall back to Closed and p0, and the member list is replaced as a whole.
    Read(*Clan, R"("wr":0,"invite":"maybe","rws":"77","up":[],"ms":{"55":{"un":"Ann"}})");
    EXPECT_EQ(Clan->WarRank, 7);
    EXPECT_EQ(Clan->Invite, ServerClan::InviteType::Closed);
    EXPECT_EQ(Clan->ReqWarScore, ServerClan::ReqWarScoreType::p0);
    EXPECT_TRUE(Clan->HasPermission("promote"));
    EXPECT_EQ(Clan->Members.size(), 1u);
    Read(*Clan, R"("up":["approve"],"us":{"approving":[]},"ms":[])");
    EXPECT_TRUE(Clan->Applicants.empty() && Clan->Members.empty())
        << "an object without keys may come as a list";
}

TEST_F(ClanTest, MembersCanPromoteOnlyLowerRanks) {
    // The player is an Officer: Bob is lower and may be promoted, Cid is equal, Eve is higher and
    // 99 is no member.
    for (const auto& [user, may] : {std::pair(2, true), {3, false}, {1, false}, {55, false}, {99, false}})
        EXPECT_EQ(Clan->CanPromote(user), may) << user;
    EXPECT_FALSE(Clan->CanRemove(2));
    EXPECT_EQ(Clan->GetRank(), "Officer");
    EXPECT_EQ(Clan->GetRank(99), "");
}

TEST_F(ClanTest, TheStarShowsApplicantsOnlyToMembersWhoMayApprove) {
    EXPECT_TRUE(Clan->ShowStar(0));
    // An empty "us" keeps the applicant, while one with other keys but no "approving", as in the
    // next update, removes it.
    Read(*Clan, R"("up":["promote"],"us":{})");
    EXPECT_EQ(Clan->Applicants.size(), 1u);
    EXPECT_FALSE(Clan->ShowStar(0));
    Read(*Clan, R"("up":["approve"],"us":{"x":1})");
    EXPECT_TRUE(Clan->Applicants.empty());
    EXPECT_FALSE(Clan->ShowStar(0));
    EXPECT_FALSE(Clan->ShowStar(4));
    EXPECT_TRUE(Clan->ShowStar(5)) << "the clan's hero has experience to collect";
}

TEST_F(ClanTest, OnlyThePlayersOwnClanChangesTheWarRanking) {
    auto& quests = engine::Object::Create("quests").Add<ServerQuests>();
    Hub->ServerQuests = &quests;
    Campaign->Clan = Clan;
    // Halves go to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. A score too large for the
    // total is capped.
    for (const auto& [score, total] : {std::pair("2.5", 2), {"3.5", 4}, {"1e30", INT32_MAX}}) {
        Campaign->UpdateClan(engine::Json::Parse(std::string(R"({"ID":7,"wr":4,"ws":)") + score + "}"));
        EXPECT_EQ(quests.WarEventClan->ScoreTotal, total);
    }
    // This clan has the same ID 7 but is not the campaign's object, so the ranking keeps 4.
    ServerClan other;
    Read(other, R"("wr":1,"ws":9000)");
    EXPECT_EQ(quests.WarEventClan->Rank, 4);
}

TEST_F(ClanTest, AreasGoWhenTheirTimeIsUp) {
    Read(*Clan, R"("as":[{"ID":1,"life":10,"lifet":100,"time":60,"timet":86400,"lfu":"Too new."},
                         {"ID":2,"life":0,"lifet":100,"time":0},{"ID":3,"life":100,"lifet":100,"time":5}])");
    // Area 1 has life and time left. Area 2 has neither, and area 3 is inactive at full life
    // although its time still runs.
    EXPECT_TRUE(Clan->Areas.Get(1)->IsActive());
    EXPECT_FALSE(Clan->Areas.Get(2)->IsActive());
    EXPECT_FALSE(Clan->Areas.Get(3)->IsActive());
    // Enough time passes to use up the 5 of area 3 but not the 60 of area 1.
    Frames(1, 10);
    Clan->PurgeClanAreas();
    ASSERT_EQ(Clan->Areas.size(), 1u);
    // An update without "lfu" changes the life but keeps the message, whereas an empty list
    // removes the areas.
    Read(*Clan, R"("as":[{"ID":1,"life":11,"lifet":100,"time":50,"timet":86400}])");
    EXPECT_EQ(Clan->Areas.Get(1)->LockedMessage, "Too new.");
    EXPECT_EQ(Clan->Areas.Get(1)->Life, 11);
    Read(*Clan, R"("as":[])");
    EXPECT_TRUE(Clan->Areas.empty());
}

}  // namespace
