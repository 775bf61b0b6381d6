/*
 * Lets several players found, join, run and leave clans on a running server, and checks ranks,
 * letters, chat channels and the quests that members fight together. Most tests call Found first,
 * which makes Ann the leader, takes Ben and Cid in as recruits and stores the clan's ID for later
 * requests. Fight begins a battle in area 20 and passes it to Win, which ends it and claims the
 * result; tests that need time or a change of clan in between call Win themselves. Weeks pass by
 * moving the server's clock, and lasting state is checked by starting the server anew.
 */
#include "Guest.h"
#include "state/Villagers.h"

namespace {

class ClansTest : public ServerTest {
  protected:
    // Founds a clan with Ann as its leader, Ben and Cid as members.
    void Found() {
        // ASSERT_EQ returns from the function in which it stands, which is why this helper has to
        // be void.
        ASSERT_EQ(Ann.Clan("create", {{"cname", "The Owls"},
                                      {"cdesc", "We sleep late."},
                                      {"cinvite", "open"}})["create"]["ok"]
                      .Int(),
                  1);
        ID = Ann.Who.Play("infoRefresh", {{"types", "clan"}})["clan"]["ID"].Text();
        // The clan is open, so "apply" answers 1, which means joined at once. Elsewhere 2 means
        // that the application waits for approval, and 0 that it was refused.
        for (Guest* guest : {&Ben, &Cid})
            EXPECT_EQ(guest->Clan("apply", {{"cid", ID}})["apply"]["ok"].Int(), 1);
    }
    // Members are keyed by user ID under "ms", and "cr" is the rank of each.
    static std::string RankOf(const Json& clan, const Guest& member) {
        return clan["ms"][member.Who.UserID]["cr"].Text();
    }
    // Wins a battle for the clan's quest. Returns the reason if the player may not fight there.
    std::string Fight(Guest& guest) {
        // An empty result means that the battle was begun and won. Tests compare the text
        // otherwise, as the reason differs between a player without a clan and a quest that is
        // already won.
        const Json begun = guest.Who.Play("newgame", {{"area", "20"}, {"deckID", "1"}});
        if (begun.Has("loadGameError")) return begun["errorText"].Text();
        Win(guest, begun["game"]["ID"].Text());
        return {};
    }
    // Takes the ID of the battle instead of beginning one, so that a test can finish a battle
    // after its player has changed clans or the week has ended.
    void Win(Guest& guest, const std::string& battle) {
        Control("battle", {{"end", "won"}});
        // Declines the help of other members.
        guest.Who.Play(
            "actions",
            {{"gameid", battle}, {"aCount", "1"}, {"A0t", "cs"}, {"A0blockid", "1"}, {"A0rUserID", "0"}});
        guest.Who.Play("actions", {{"gameid", battle}, {"aCount", "1"}, {"A0t", "eti"}});
        guest.Who.Play("claim", {{"t", "game"}, {"gameid", battle}});
        guest.Who.Play("cancelgame", {{"gameid", battle}});
    }
    // The number of rewards that the player got for clan quests.
    static int SharesOf(Guest& guest) {
        // The comparison yields a bool, which adds one for each matching gift. Rewards of other
        // kinds are not counted.
        int shares = 0;
        for (const Json& gift : guest.Who.Play("fullinfo")["campaign"]["rewards"].AsItems())
            shares += gift["t"].Text().starts_with("Clan quest won");
        return shares;
    }
    // The search finds parts of names without regard to case, as "owl" finds "The Owls", and the
    // first hit is taken. A name used here must therefore lead to the right clan first.
    Json ListedAs(const std::string& name) { return Ben.Clan("search", {{"name", name}})["clans"].At(0); }

    Guest Ann{Running, "Ann"}, Ben{Running, "Ben"}, Cid{Running, "Cid"};
    std::string ID{};
};

TEST_F(ClansTest, AnApplicantJoinsIsPromotedAndLeaves) {
    EXPECT_TRUE(Ann.Who.Play("fullinfo")["clan"].Has("leave"));
    Ann.Clan("create", {{"cname", "The Owls"}, {"cdesc", "We sleep late."}, {"cinvite", "open"}});
    Ann.Clan("save", {{"settings", "1"}, {"invite", "approve"}});
    const Json found = ListedAs("owl");
    EXPECT_EQ(found["invite"].Text(), "approve");
    EXPECT_EQ(found["desc"].Text(), "We sleep late.");

    // The answer 2 comes without a "clan" part, because Ben is not a member until someone approves
    // him.
    const Json applied = Ben.Clan("apply", {{"cid", found["ID"].Text()}});
    EXPECT_EQ(applied["apply"]["ok"].Int(), 2);
    EXPECT_FALSE(applied.Has("clan"));
    EXPECT_TRUE(Ann.Hears->Notice("clan")["us"]["approving"].Has(Ben.Who.UserID));
    const Json taken = Ann.Clan("approve", {{"auid", Ben.Who.UserID}, {"status", "approve"}});
    EXPECT_EQ(RankOf(taken["clan"], Ben), "recruit");
    EXPECT_EQ(Ben.Hears->Notice("clan")["name"].Text(), "The Owls");
    EXPECT_FALSE(Ben.Hears->Notice("clan").Has("us")) << "applicants are for those who may approve";
    EXPECT_EQ(Ben.Who.Play("fullinfo")["clan"]["mc"].Int(), 2);

    // The members' channel is "C" and the clan's ID, the one for officers "CO" and the same ID. A
    // recruit may speak in the first but needs a promotion for the second.
    const std::string channel = "C" + found["ID"].Text(), officers = "CO" + found["ID"].Text();
    EXPECT_FALSE(Ben.Say("hello", channel).Has("error"));
    EXPECT_EQ(Ann.Hears->Last()["tx"].Text(), "hello");
    EXPECT_TRUE(Ben.Say("hello", officers).Has("error"));
    Ann.Clan("promote", {{"puid", Ben.Who.UserID}, {"rank", "officer"}});
    EXPECT_FALSE(Ben.Say("hello", officers).Has("error"));

    EXPECT_EQ(Ben.Clan("leave", {{"luid", "self"}})["clan"]["leave"].Int(), 1);
    EXPECT_TRUE(Ben.Say("hello", channel).Has("error"));
    EXPECT_FALSE(Ann.Hears->Notice("clan")["ms"].Has(Ben.Who.UserID)) << "her list is right without a tap";
}

TEST_F(ClansTest, AClanTakesAHundredApplicantsAndItsChatIsDeletedWithTheClan) {
    Found();
    // Stored lines have the channel and a number of ten digits as their key. These are the first
    // line of each channel, and they must be gone when the clan is.
    const std::string line = "C" + ID + "/0000000001", ofOfficers = "CO" + ID + "/0000000001";
    Ann.Say("hello", "C" + ID);
    Ann.Say("psst", "CO" + ID);
    Ann.Clan("save", {{"settings", "1"}, {"invite", "approve"}});
    for (Guest* guest : {&Ben, &Cid}) guest->Clan("leave", {{"luid", "self"}});
    for (Guest* guest : {&Ann, &Ben, &Cid}) guest->Line.reset();
    // The server has to be down while Change edits the stored clan, and Start then reads the
    // edited version.
    Running.reset();
    Json crowd = Json::Object();
    // The IDs 5000 to 5098 are 99 applicants. Ben becomes the hundredth, Cid would be the 101st
    // and is refused, and Ben's second try still answers 2 because he is already among them.
    for (int stranger = 5000; stranger < 5099; ++stranger) crowd[std::to_string(stranger)] = 1;
    Change("clans", ID, {{"applicants", crowd}});
    Start();
    EXPECT_EQ(Ben.Clan("apply", {{"cid", ID}})["apply"]["ok"].Int(), 2);
    EXPECT_EQ(Cid.Clan("apply", {{"cid", ID}})["apply"]["ok"].Int(), 0);
    EXPECT_EQ(Ben.Clan("apply", {{"cid", ID}})["apply"]["ok"].Int(), 2) << "he has applied already";

    for (const std::string& said : {line, ofOfficers}) EXPECT_NE(Kept("chat", said), "");
    // Ann is the last member, so she may leave without naming a successor, and the clan ends with
    // her.
    Ann.Clan("leave", {{"luid", "self"}});
    for (const std::string& said : {line, ofOfficers}) EXPECT_EQ(Kept("chat", said), "");
}

TEST_F(ClansTest, RejectedApplicantsAndRemovedMembersAreToldOnce) {
    Found();
    Guest dot{Running, "Dot"};
    Ann.Clan("save", {{"settings", "1"}, {"invite", "approve"}});
    dot.Clan("apply", {{"cid", ID}});
    Ann.Clan("approve", {{"auid", dot.Who.UserID}, {"status", "reject"}});
    Ann.Clan("leave", {{"luid", Ben.Who.UserID}});
    Cid.Clan("leave", {{"luid", "self"}});
    const auto reads = [](Guest& guest) {
        const Json messages = guest.Who.Play("infoRefresh")["msgs"];
        return messages.Size() == 0 ? "" : messages.At(0)["txt"].Text();
    };
    EXPECT_EQ(reads(dot), "The Owls has turned down your application.");
    // Asks without taking note of the answers, as if they had been lost on the way. The letter
    // must still come with the next Play, and after that not again.
    for (int lost = 0; lost < 2; ++lost) Ben.Who.Ask("infoRefresh");
    EXPECT_EQ(reads(Ben), "Ann has removed you from The Owls.");
    EXPECT_EQ(reads(Ben), "");
    EXPECT_EQ(Ben.Who.Ask("infoRefresh").Body.find("removed you"), std::string::npos) << "it has arrived";
    EXPECT_EQ(reads(Cid), "") << "he has gone himself";
}

TEST_F(ClansTest, MembersGetLettersAboutWhatOthersDecideForThem) {
    Found();
    Guest dot{Running, "Dot"}, eve{Running, "Eve"};
    Ann.Clan("save", {{"settings", "1"}, {"invite", "approve"}});
    dot.Clan("apply", {{"cid", ID}});
    eve.Clan("apply", {{"cid", ListedAs("Salt")["ID"].Text()}});
    // By then a villager has read Eve's application and let her in.
    Control("clock", {{"seconds", 200}});
    int told = 0;
    // Joins the texts of all new clan letters, so that one letter too many spoils the comparison
    // just as a missing one does.
    const auto reads = [&](Guest& guest) {
        const Json news = guest.Who.Play("infoRefresh", {{"msid", std::to_string(told)}});
        std::string letters;
        for (const Json& letter : news["msgs"].AsItems())
            if (letter["t"].Text() == "clan") letters += letter["txt"].Text();
        EXPECT_TRUE(letters.empty() || news.Has("campaign")) << "else an open menu does not show it";
        return letters;
    };
    EXPECT_EQ(reads(eve), "You are now a member of Salt and Feathers.");
    Ann.Clan("approve", {{"auid", dot.Who.UserID}, {"status", "approve"}});
    EXPECT_EQ(reads(dot), "You are now a member of The Owls.");
    // The second promotion changes nothing, since Cid is an officer by then, and must not cause a
    // second letter.
    for (int times = 0; times < 2; ++times)
        Ann.Clan("promote", {{"puid", Cid.Who.UserID}, {"rank", "officer"}});
    EXPECT_EQ(reads(Cid), "You have a new rank in The Owls: officer.");
    // Three changes happen before Cid looks: down, up and down again. He gets a single letter with
    // the rank that he has in the end.
    for (const char* rank : {"member", "officer", "member"})
        Ann.Clan("promote", {{"puid", Cid.Who.UserID}, {"rank", rank}});
    EXPECT_EQ(reads(Cid), "You have a new rank in The Owls: member.") << "not how it came about";
    Ann.Clan("promote", {{"puid", Ben.Who.UserID}, {"rank", "leader"}});
    EXPECT_EQ(reads(Ben), "You lead The Owls now.");
    EXPECT_EQ(reads(Ann), "") << "her own doing";
    // Within a week the villagers have promoted Eve. Dot is in a clan led by a player, where no
    // rank changes until someone changes it.
    Control("clock", {{"seconds", 7 * 24 * 3600}});
    EXPECT_EQ(reads(eve), "You have a new rank in Salt and Feathers: member.");
    EXPECT_EQ(reads(dot), "") << "players promote by themselves";
}

TEST_F(ClansTest, EachRankHasOnlyItsRights) {
    Found();
    Ann.Clan("promote", {{"puid", Ben.Who.UserID}, {"rank", "officer"}});
    Guest dot{Running, "Dot"};
    const auto refuses = [](const Json& reply) { return reply.Has("error"); };
    // One order that is tried by an officer, a recruit and a stranger. What completes the failure
    // message, and the two flags say who may give the order; a stranger has no flag since he is
    // refused each time.
    struct Case {
        const char* What;
        std::string Type;
        Values With;
        bool MayOfficer, MayRecruit;
    };
    const std::vector<Case> cases{
        {"writes the message", "save", {{"settings", "1"}, {"msg", "hello"}}, true, false},
        {"changes the rule for joining", "save", {{"settings", "1"}, {"invite", "approve"}}, false, false},
        {"describes the clan", "save", {{"settings", "1"}, {"desc", "gone"}}, false, false},
        {"promotes himself", "promote", {{"puid", Cid.Who.UserID}, {"rank", "leader"}}, false, false},
        {"removes the leader", "leave", {{"luid", Ann.Who.UserID}}, false, false},
        {"sees who has done what", "infoClanParticipate", {{"stype", "area"}, {"id", "20"}}, true, true},
        {"lends a hero whom he has not", "save", {{"heroid", "12"}}, false, false},
    };
    // The cases run one after another on the same clan, so an order that wrongly succeeded, such
    // as the promotion to leader, would also upset those after it. EXPECT_NE fits because being
    // refused is the opposite of being allowed.
    for (const Case& one : cases) {
        EXPECT_NE(refuses(Ben.Clan(one.Type, one.With)), one.MayOfficer) << "an officer " << one.What;
        EXPECT_NE(refuses(Cid.Clan(one.Type, one.With)), one.MayRecruit) << "a recruit " << one.What;
        EXPECT_TRUE(refuses(dot.Clan(one.Type, one.With))) << "a stranger " << one.What;
    }
    EXPECT_TRUE(refuses(Ann.Clan("leave", {{"luid", "self"}}))) << "she has to name a successor first";
    // A clan has one leader: naming Ben makes Ann an officer in the same step, and just then can
    // she be removed.
    const Json clan = Ann.Clan("promote", {{"puid", Ben.Who.UserID}, {"rank", "leader"}})["clan"];
    EXPECT_EQ(RankOf(clan, Ben), "leader");
    EXPECT_EQ(RankOf(clan, Ann), "officer");
    EXPECT_FALSE(refuses(Ben.Clan("leave", {{"luid", Ann.Who.UserID}})));
    EXPECT_EQ(Ann.Hears->Notice("clan")["leave"].Int(), 1);
}

TEST_F(ClansTest, NamesAreUniqueAndPlain) {
    const auto create = [](Guest& guest, const std::string& name, const std::string& text = "") {
        return guest.Clan("create", {{"cname", name}, {"cdesc", text}, {"cinvite", "open"}});
    };
    // Refused are names that are empty, short or blank, that contain markup or a letter outside
    // ASCII, and one that a clan of villagers has, whatever its capitals.
    for (const std::string name : {"", "Owls", "      ", "The <b>Owls", "The Öwls", "the shut BOOK"})
        EXPECT_TRUE(create(Ann, name).Has("error")) << name;
    EXPECT_TRUE(create(Ann, std::string(33, 'a')).Has("error"));
    EXPECT_TRUE(create(Ann, "The Owls", std::string(2000, 'a')).Has("error"));
    // The same name was refused a moment ago for its long description. That attempt must not have
    // reserved it.
    EXPECT_FALSE(create(Ann, "The Owls").Has("error"));
    EXPECT_TRUE(create(Ann, "The Ravens").Has("error")) << "one clan is enough";
    EXPECT_TRUE(create(Ben, "the owls").Has("error"));
}

TEST_F(ClansTest, TheSixClansOfVillagersHaveDifferentRulesForJoining) {
    const Json clans = Ann.Clan("suggest")["clans"];
    EXPECT_EQ(clans.Size(), 6u);
    // The place in the war, "wr", counts from 1, and the list is sorted by it.
    for (size_t i = 0; i < 6; ++i) EXPECT_EQ(clans.At(i)["wr"].Int(), int(i) + 1);
    const auto apply = [&](Guest& guest, const std::string& name) {
        return guest.Clan("apply", {{"cid", ListedAs(name)["ID"].Text()}})["apply"]["ok"].Int();
    };
    for (const std::string name : {"The Shut Book", "Forty", "Nine Hundred"})
        EXPECT_EQ(apply(Ann, name), 0) << name;
    EXPECT_EQ(apply(Ann, "Salt"), 2);
    // While the application waits, "leave" still marks her as a player without a clan.
    EXPECT_EQ(Ann.Who.Play("infoRefresh", {{"types", "clan"}})["clan"]["leave"].Int(), 1);
    Control("clock", {{"seconds", 200}});
    EXPECT_EQ(Ann.Who.Play("infoRefresh", {{"types", "clan"}})["clan"]["name"].Text(), "Salt and Feathers")
        << "a villager has read her application";
    EXPECT_EQ(apply(Ben, "Open Door"), 1);
    EXPECT_EQ(apply(Ben, "Lantern"), 0) << "he is in a clan already";
    const Json quest = ListedAs("Lantern");
    // The second variable is built from the first, which works because declarators are initialized
    // from left to right.
    const Json reply = Cid.Clan("apply", {{"cid", quest["ID"].Text()}}), joined = reply["clan"];
    EXPECT_EQ(reply["campaign"]["areas"].At(0)["type"].Text(), "Clan") << "he sees at once where they fight";
    // The quest is under way: it has at least one win but not yet all that it needs.
    EXPECT_GE(joined["as"].At(0)["life"].Int(), 1);
    EXPECT_LT(joined["as"].At(0)["life"].Int(), joined["as"].At(0)["lifet"].Int());
}

TEST_F(ClansTest, ClansWithoutAPlaceInTheWarComeLast) {
    for (int clan = 0; clan < 14; ++clan) {
        const std::string name = "Newcomers " + std::to_string(clan);
        // The founder's guest ends with each round, while the clan stays on the server and is
        // counted below.
        Guest founder{Running, "Founder " + std::to_string(clan)};
        const Json own = founder.Clan("create", {{"cname", name}, {"cdesc", ""}})["clan"];
        EXPECT_EQ(own["wr"].Int(), 7) << "behind the others";
        EXPECT_EQ(own["unranked"].Int(), 1);
    }
    const Json clans = Ann.Clan("suggest")["clans"];
    ASSERT_EQ(clans.Size(), 20u);
    // Six clans of villagers hold the places 1 to 6, and the 14 new ones share the seventh. Index
    // 5 gives 6, index 6 gives 7, and index 19 gives min(20, 7) = 7.
    for (std::size_t i = 0; i < clans.Size(); ++i)
        EXPECT_EQ(clans.At(i)["wr"].Int(), std::min<std::int64_t>(std::int64_t(i) + 1, 7));
}

TEST_F(ClansTest, ARemovedMemberIsToldAtTheNextStartOrRefresh) {
    Found();
    const auto hasLeft = [&](const char* page) { return Ben.Who.Play(page)["clan"].Has("leave"); };
    Ann.Clan("leave", {{"luid", Ben.Who.UserID}});
    EXPECT_TRUE(hasLeft("fullinfo"));
    // He joins again because the news has to arrive by both ways: first with the full page, then
    // with a mere refresh.
    Ben.Clan("apply", {{"cid", ID}});
    Ann.Clan("leave", {{"luid", Ben.Who.UserID}});
    EXPECT_TRUE(hasLeft("infoRefresh")) << "he was in it for less than a minute";
}

TEST_F(ClansTest, AClanMessageIsReplacedOnlyIfTheWriterHasSeenIt) {
    Found();
    // Gives the error text of a refused order, which is the message that stands there now, so that
    // the writer can see what he would have overwritten.
    const auto write = [&](const std::string& text, const std::string& before) {
        const Json reply = Ann.Clan("save", {{"settings", "1"}, {"msg", text}, {"msgBefore", before}});
        return reply.Has("error") ? reply["errortext"].Text() : "";
    };
    EXPECT_EQ(write("Supper at six.", ""), "");
    EXPECT_EQ(write("Bring a spoon.", ""), "Supper at six.");
    // What he believes to be the old message is out of date, yet the order passes because the new
    // text equals the stored one. Repeating an order is therefore harmless.
    EXPECT_EQ(write("Supper at six.", ""), "") << "it has been said, and the reply was lost";
    EXPECT_EQ(write("Bring a spoon.", "Supper at six."), "");
    EXPECT_EQ(Ann.Who.Play("fullinfo")["clan"]["msg"].Text(), "Bring a spoon.");
}

TEST_F(ClansTest, AnOrderForAnotherClanIsRefused) {
    Found();
    // Both orders carry the fields of either kind, so the wrong clan is the one thing that stands
    // in their way.
    for (const char* type : {"leave", "save"})
        EXPECT_EQ(Ben.Clan(type, {{"luid", "self"}, {"heroid", "12"}, {"ofClan", "9999"}})["error"].Text(),
                  "CLAN");
    // Succeeds with the right ID, which also shows that the refused "leave" above had not removed
    // him.
    EXPECT_FALSE(Ben.Clan("leave", {{"luid", "self"}, {"ofClan", ID}}).Has("error"));
}

TEST_F(ClansTest, AClanOutlivesAServerThatIsKilled) {
    Found();
    Ann.Clan("save", {{"settings", "1"}, {"msg", "Supper at six."}, {"invite", "closed"}});
    for (Guest* guest : {&Ann, &Ben, &Cid}) guest->Line.reset();
    // The first server never got the chance to save at its end, so whatever is checked below must
    // have been written when it happened.
    Start();  // a second server reads the file while the first one still runs
    Ben.Open();
    EXPECT_EQ(Ben.Hears->Last()["chs"].At(0).Text(), "C" + ID) << "he is in its channel without a request";
    const Json clan = Ben.Who.Play("fullinfo")["clan"];
    EXPECT_EQ(clan["msg"].Text(), "Supper at six.");
    EXPECT_EQ(clan["mc"].Int(), 3);
    EXPECT_TRUE(
        Ann.Clan("create", {{"cname", "The Ravens"}, {"cdesc", ""}, {"cinvite", "open"}}).Has("error"));
}

TEST_F(ClansTest, AnAbsentLeaderIsReplacedAfterSevenWeeks) {
    Found();
    const auto look = [](Guest& guest) { return guest.Who.Play("fullinfo"); };
    // Everybody is seen once at the start, so that Ann's absence is counted from here.
    for (Guest* guest : {&Ann, &Ben, &Cid}) look(*guest);
    Ann.Clan("promote", {{"puid", Cid.Who.UserID}, {"rank", "officer"}});
    // The rank is checked before the clock moves, so in the seventh round six weeks have passed
    // and Ann still leads. Cid looks in each week and stays present. Ann must not make a request
    // of her own, or she would no longer be absent.
    for (int week = 1; week <= 7; ++week) {
        EXPECT_EQ(RankOf(look(Ben)["clan"], Ann), "leader") << week;
        Control("clock", {{"seconds", 7 * 24 * 3600}});
        look(Cid);
    }
    EXPECT_EQ(RankOf(look(Ben)["clan"], Cid), "leader");
    // On her return she finds herself an officer, not a recruit or a stranger.
    EXPECT_EQ(RankOf(look(Ann)["clan"], Ann), "officer");
}

TEST_F(ClansTest, AClanQuestIsWonTogetherAndPaysOnce) {
    Found();
    EXPECT_NE(Fight(Cid), "") << "a recruit begins nothing";
    Cid.Clan("leave", {{"luid", "self"}});
    EXPECT_EQ(Fight(Cid), "You must be part of a clan to enter this place.");
    Cid.Clan("apply", {{"cid", ID}});
    EXPECT_EQ(Fight(Ann), "");
    const Json quest = Cid.Hears->Notice("clan")["as"].At(0);
    // The "life" of a quest counts the wins so far, so Ann's first battle sets it to 1.
    EXPECT_EQ(quest["life"].Int(), 1);
    EXPECT_EQ(Fight(Cid), "") << "but he may help";
    const Json campaign = Cid.Who.Play("fullinfo")["campaign"];
    for (const Json& area : campaign["areas"].AsItems())
        EXPECT_NE(area["desc"].Text(), "") << "whoever has won there reads as much as before";
    EXPECT_GT(campaign["heroes"].Size(), 0u) << "all of it, whatever is new";
    // Cid has one attack fewer than the maximum: his battle cost one, and the two refused attempts
    // before it cost nothing.
    const Json attacks = campaign["tr"]["clan"];
    EXPECT_EQ(attacks["p"].Int(), attacks["m"].Int() - 1);
    // Two wins exist already, and 4 * 2 = 8 more make the ten that the quest needs. Ann then has 5
    // of them, Ben 4 and Cid 1.
    for (int battle = 0; battle < 4; ++battle) {
        EXPECT_EQ(Fight(Ann), "");
        EXPECT_EQ(Fight(Ben), "");
    }
    const Json scores = Ben.Clan("infoClanParticipate", {{"stype", "area"}, {"id", "20"}})["scores"];
    EXPECT_EQ(scores.Size(), 3u);
    EXPECT_EQ(scores.At(0)["s"].Int(), 5);
    EXPECT_NE(Fight(Ben), "") << "it is won";
    const auto gifts = [&](Guest& guest) { return guest.Who.Play("fullinfo")["campaign"]["rewards"].Size(); };
    Control("clock", {{"seconds", 8 * 24 * 3600}});
    // The first look after the end of the quest hands out the reward, and a second look must not
    // add another.
    const auto once = gifts(Cid);
    EXPECT_EQ(gifts(Cid), once);
    EXPECT_NE(Cid.Who.Play("fullinfo")["campaign"]["rewards"].Print().find("Clan quest won"),
              std::string::npos);
}

TEST_F(ClansTest, MembersWhoHaveLeftStillGetTheirShareOfAQuest) {
    constexpr int Day = 24 * 3600;
    Found();
    EXPECT_EQ(Fight(Ann), "");
    EXPECT_EQ(Fight(Ben), "");
    EXPECT_EQ(Fight(Cid), "");
    Ben.Clan("leave", {{"luid", "self"}});
    Ben.Clan("create", {{"cname", "The Rooks"}, {"cdesc", "We wake early."}, {"cinvite", "open"}});
    // As leader of his new clan Ben may begin a quest there, and its count starts at 1 apart from
    // that of the Owls.
    EXPECT_EQ(Fight(Ben), "");
    Ann.Clan("leave", {{"luid", Cid.Who.UserID}});
    const auto life = [](Guest& guest) {
        return guest.Who.Play("fullinfo")["clan"]["as"].At(0)["life"].Int();
    };
    EXPECT_EQ(life(Ann), 3) << "what they have added stays there";
    EXPECT_EQ(life(Ben), 1);
    // Begun for the Rooks now and won after the Owls' quest has ended, to show that the two do not
    // get in each other's way.
    const std::string late = Ben.Who.Play("newgame", {{"area", "20"}, {"deckID", "1"}})["game"]["ID"].Text();
    for (int battle = 0; battle < 4; ++battle) EXPECT_EQ(Fight(Ann), "");
    Control("clock", {{"seconds", Day}});
    // The three first wins, the four of this day and these three make ten, so the Owls have won
    // without Ben and Cid being members.
    for (int battle = 0; battle < 3; ++battle) EXPECT_EQ(Fight(Ann), "");
    Win(Ben, late);
    EXPECT_EQ(life(Ben), 2);
    Control("clock", {{"seconds", 8 * Day}});
    EXPECT_EQ(Fight(Ann), "") << "the next one begins";
    Control("clock", {{"seconds", 60 * Day}});
    // One share each: Ben's second quest stopped at two wins, and the one that Ann began later has
    // a single win, so neither pays. Cid gets his share without any clan.
    for (Guest* guest : {&Ann, &Ben, &Cid}) EXPECT_EQ(SharesOf(*guest), 1);
}

TEST_F(ClansTest, TheClansAreaShowsRewardsOnlyIfTheyCanBeWon) {
    Found();
    // An empty reason stands for an area where rewards can be won: it lists two of them and ends
    // with the usual text. Any other reason must come with no rewards. The result is false if area
    // 20 is not listed at all.
    const auto reads = [](Guest& guest, const std::string& reason) {
        for (const Json& area : guest.Who.Play("fullinfo")["campaign"]["areas"].AsItems())
            if (area["ID"].Int() == 20) {
                EXPECT_EQ(area["rws"]["s"].Size(), reason.empty() ? 2u : 0u);
                return area["desc"].Text().ends_with(reason.empty() ? "there is room." : reason);
            }
        return false;
    };
    const std::string hadShare = "You already got this week's clan reward. Your wins still help your clan.",
                      isWon = "Your clan has won here. The next quest can begin when the time is up.";
    // Ben looks after each win of Ann's, at 1, 3, 5, 7 and 9 wins, and sees the rewards until the
    // tenth, his own, completes the quest.
    for (int battle = 0; battle < 5; ++battle) {
        EXPECT_EQ(Fight(Ann), "");
        EXPECT_TRUE(reads(Ben, ""));
        EXPECT_EQ(Fight(Ben), "");
    }
    EXPECT_TRUE(reads(Ben, isWon));
    Guest late{Running, "Eve"};
    late.Clan("apply", {{"cid", ID}});
    EXPECT_TRUE(reads(late, isWon));
    // The refusal repeats the text of the area word for word, so both places tell the player the
    // same.
    EXPECT_EQ(Fight(late), isWon);
    Ben.Clan("leave", {{"luid", "self"}});
    Ben.Clan("create", {{"cname", "The Rooks"}, {"cdesc", ""}, {"cinvite", "open"}});
    // A new clan does not help him to a second reward in the same week. Dot, in that same clan,
    // still sees the rewards, so this depends on the player and not on the clan.
    EXPECT_TRUE(reads(Ben, hadShare));
    Guest dot{Running, "Dot"};
    dot.Clan("apply", {{"cid", Ben.Who.Play("fullinfo")["clan"]["ID"].Text()}});
    EXPECT_TRUE(reads(dot, ""));
    Control("clock", {{"seconds", 7 * 24 * 3600}});
    EXPECT_TRUE(reads(Ben, ""));
}

TEST_F(ClansTest, ABattleCountsForTheQuestForWhichItWasBegun) {
    Found();
    EXPECT_EQ(Fight(Ann), "");
    const auto begin = [](Guest& guest) {
        return guest.Who.Play("newgame", {{"area", "20"}, {"deckID", "1"}})["game"]["ID"].Text();
    };
    const auto quests = [](Guest& guest) { return guest.Who.Play("fullinfo")["clan"]["as"]; };
    // Ann's win has begun the quest, and therefore the two recruits may start battles. Both are
    // won later, one after a change of clan and one after the end of the week.
    const std::string ofOwls = begin(Cid), late = begin(Ben);
    Cid.Clan("leave", {{"luid", "self"}});
    Cid.Clan("create", {{"cname", "The Rooks"}, {"cdesc", "We wake early."}, {"cinvite", "open"}});
    Win(Cid, ofOwls);
    // The win counts for neither clan: the Rooks have no quest, and the Owls stay at Ann's single
    // win.
    EXPECT_EQ(quests(Cid).Size(), 0u);
    EXPECT_EQ(quests(Ann).At(0)["life"].Int(), 1);

    Control("clock", {{"seconds", 8 * 24 * 3600}});
    Win(Ben, late);
    EXPECT_EQ(quests(Ann).Size(), 0u) << "that week is over";
}

TEST_F(ClansTest, AClockThatIsSetBackByAnHourEndsNoQuest) {
    Found();
    EXPECT_EQ(Fight(Ann), "");
    Control("clock", {{"seconds", -3600}});
    // Ben is a recruit and cannot begin a quest, so his success proves that Ann's is still
    // running; his win then raises it to 2.
    EXPECT_EQ(Fight(Ben), "") << "he may not begin one";
    EXPECT_EQ(Ann.Who.Play("fullinfo")["clan"]["as"].At(0)["life"].Int(), 2);
}

}  // namespace
