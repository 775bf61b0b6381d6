// Members of a clan who help each other in battles.
#include "Player.h"

namespace {

// Googletest makes a new fixture for each test, so each starts with Ann and Ben in a clan of their
// own and no battle begun.
class Helping : public ServerTest {
  protected:
    Helping() {
        for (Player* player : {&Ann, &Ben}) {
            player->SignUp(player == &Ann ? "Ann" : "Ben");
            Enrich(player->UserID);
        }
        Ann.Play("clan", {{"type", "create"}, {"cname", "The Lenders"}, {"cdesc", ""}, {"cinvite", "open"}});
        const Json found = Ben.Play("clan", {{"type", "search"}, {"name", "The Lenders"}});
        Ben.Play("clan", {{"type", "apply"}, {"cid", found["clans"].At(0)["ID"].Text()}});
    }
    // Begins a battle. Returns the ID of the question that offers the help of clan members; "" if none came.
    std::string Begin(const Values& where) {
        // Gives up the battle of the call before, so a test can begin one after another.
        Ann.Play("cancelgame", {{"gameid", Battle}});
        // The first key decides the request: values that start with "type" go to "war", others to
        // "newgame".
        const bool isRaid = where.front().first == "type";
        const Json game = Ann.Play(isRaid ? "war" : "newgame", where)["game"];
        Battle = game["ID"].Text();
        const Json last = game["ca"].At(game["ca"].Size() - 1);
        return last["t"].Text() == "cs" ? last["bid"].Text() : "";
    }
    // Answers in the battle that Begin started last. The member's user ID is the choice.
    Json Choose(const std::string& question, const std::string& member) {
        return Ann.Play("actions", {{"gameid", Battle},
                                    {"aCount", "1"},
                                    {"A0t", "cs"},
                                    {"A0blockid", question},
                                    {"A0rUserID", member}});
    }
    // Whether a client that loads the battle is told of the card.
    bool HasCard(const std::string& card) {
        Json load = Ann.Play("gamedata", {{"gameid", Battle}});
        // Only the battle itself should be searched, not what the answer says about the campaign.
        load.Remove("campaign");
        return load.Print().find("|" + card + "|") != std::string::npos;
    }

    Player Ann{Running, "ann's phone"}, Ben{Running, "ben's phone"};
    std::string Battle{};
    const Values Road{{"area", "6"}, {"deckID", "1"}};
};

TEST_F(Helping, AMemberLendsACardAndEarnsRenown) {
    const std::string question = Begin(Road);
    ASSERT_NE(question, "");
    const Json offered = Ann.Play("clanSupport")["clanSupport"];
    const Json ben = offered["m"][Ben.UserID];
    EXPECT_EQ(ben["un"].Text(), "Ben");
    // The member entry names a hero, and the hero's entry under "h" holds the card.
    const std::string card = offered["h"][ben["h"].Text()]["cc"].Text();
    EXPECT_TRUE(card.starts_with("114|"));
    EXPECT_NE(card.find("|cl|"), std::string::npos) << "with the face of who lends it";
    EXPECT_FALSE(HasCard("114"));
    // The refusal must leave the question open, since the next line answers the same one.
    EXPECT_TRUE(Choose(question, Ann.UserID).Has("error")) << "nobody helps himself";
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Choose(question, Ben.UserID).Has("actions"));
    EXPECT_TRUE(HasCard("114"));
    EXPECT_EQ(Ben.Play("fullinfo")["campaign"]["clanHeroXP"].Int(), 1) << "once, though it was asked twice";

    EXPECT_EQ(Begin(Road), "") << "the only helper rests";
    EXPECT_GT(Ann.Play("clanSupport")["clanSupport"]["m"][Ben.UserID]["rft"].Int(), 0);
    // Moves the clock on by 43200 seconds, after which Ben can help again.
    Control("clock", {{"seconds", 12 * 3600}});
    EXPECT_NE(Begin(Road), "");
    // Nobody was chosen in the battle just before, so Ben isn't resting: it is the test battle
    // that offers no help.
    EXPECT_EQ(Begin({{"type", "startTest"}, {"userID", Ben.UserID}, {"deckID", "1"}}), "");
}

TEST_F(Helping, TheHeroWhoWasOfferedHelpsAndGainsTheRenown) {
    Control("profile", {{"uid", Ben.UserID}, {"heroes", {{"12", {{"level", 1}, {"xp", 0}}}}}});
    const auto lend = [&](const char* hero) { Ben.Play("clan", {{"type", "save"}, {"heroid", hero}}); };
    const auto renown = [&](const char* hero) {
        return Control("profile", {{"uid", Ben.UserID}})["heroes"][hero]["renownXP"].Int();
    };
    lend("11");
    const std::string question = Begin(Road);
    // This request settles which hero Ann is offered, so it has to come before Ben changes to hero
    // 12.
    Ann.Play("clanSupport");
    lend("12");  // after Ann was offered hero 11
    Choose(question, Ben.UserID);
    EXPECT_TRUE(HasCard("114"));
    EXPECT_EQ(renown("11"), 1);

    Control("clock", {{"seconds", 12 * 3600}});
    Choose(Begin(Road), Ben.UserID);
    // Ben changes heroes before the renown is read, so what hero 12 has earned must be credited to
    // him and not to hero 11.
    lend("11");
    EXPECT_EQ(renown("12"), 1) << "before another one goes";
    EXPECT_EQ(renown("11"), 1);

    const auto toClaim = [&] { return Ben.Play("fullinfo")["campaign"]["clanHeroXP"].Int(); };
    // Sets the renown waiting to be claimed to 7 directly, instead of lending seven times with a
    // rest after each.
    Control("profile", {{"uid", Ben.UserID}, {"notes", {{"lent", {{"renown", 7}}}}}});
    EXPECT_EQ(toClaim(), 7);
    Control("profile", {{"uid", Ben.UserID}, {"heroes", {{"11", {{"renown", 3}}}}}});
    EXPECT_EQ(toClaim(), 0) << "he can't gain any more";
}

TEST_F(Helping, PlayersWithoutAClanGetNoHelp) {
    // Undoes what the fixture has set up, so both players are without a clan.
    for (Player* player : {&Ben, &Ann}) player->Play("clan", {{"type", "leave"}, {"luid", "self"}});
    EXPECT_EQ(Begin(Road), "");
    EXPECT_EQ(Ann.Play("clanSupport")["clanSupport"]["noClan"].Int(), 1);
}

}  // namespace
