// Requests by which one player could harm others.
#include "Guest.h"

namespace {

constexpr int Day = 24 * 3600;

// Ann and Ben are built before the constructor body runs, so they already have accounts when it
// arms them. Tests that need a clan call Meet first; until then ClanID is empty.
class SecondPlayer : public ServerTest {
  protected:
    SecondPlayer() {
        for (const Guest* guest : {&Ann, &Ben}) Arm(guest->Who.UserID);
    }
    // Makes the player strong enough to raid and be raided, with 200 gold in the keep.
    void Arm(const std::string& userID) {
        Enrich(userID);
        const Json grown{{"level", 4}};
        Control("profile", {{"uid", userID},
                            {"heroes", {{"11", grown}, {"12", grown}, {"13", grown}}},
                            {"notes", {{"war", {{"stash", 200}}}}}});
    }
    static Json War(Player& player, const std::string& type, const std::string& opponent = {}) {
        return player.Play("war", {{"type", type}, {"userID", opponent}, {"deckID", "1"}});
    }
    static bool Finds(Player& player, const Guest& other) {
        const Json found = War(player, "find")["oppo"]["us"];
        return std::ranges::any_of(found.AsItems(),
                                   [&](const Json& one) { return one["uid"].Text() == other.Who.UserID; });
    }
    // Sends the single action "tm" to the battle. The tests expect the server to refuse it with
    // BATTLE.
    static Json Kill(Player& player, const Json& battle) {
        return player.Play("actions",
                           {{"gameid", battle["game"]["ID"].Text()}, {"aCount", "1"}, {"A0t", "tm"}});
    }
    void Meet() {
        Ann.Clan("create", {{"cname", "Lantern Eaters"}, {"cinvite", "open"}});
        ClanID = Ann.Who.Play("fullinfo")["clan"]["ID"].Text();
    }

    Guest Ann{Running, "Ann"}, Ben{Running, "Ben"};
    std::string ClanID{};
};

TEST_F(SecondPlayer, PlayersWithoutANameCannotReachOthers) {
    Meet();
    Player nobody(Running, "a phone");
    nobody.Register({{"a", "loginService"}, {"service", "device"}});
    // This player is as strong as Ann and Ben, so a refusal is due to the lacking name and not to
    // weak heroes.
    Arm(nobody.UserID);
    const std::string ann = Ann.Who.UserID;
    const std::vector<std::pair<std::string, Values>> wishes{
        {"clan", {{"type", "apply"}, {"cid", ClanID}}},
        {"clan", {{"type", "create"}, {"cname", "The Unseen"}}},
        {"clanSupport", {}},
        {"chat", {{"do", "send"}, {"channel", "P"}, {"text", "boo"}}},
        {"messages", {{"type", "send"}, {"ruid", ann}, {"txt", "Send me your gold."}}},
        {"war", {{"type", "find"}}},
        {"war", {{"type", "startTest"}, {"userID", ann}, {"deckID", "1"}}}};
    for (const auto& [page, values] : wishes) {
        const Json reply = nobody.Play(page, values);
        EXPECT_EQ(reply["error"].Text(), "NAME") << page;
        EXPECT_EQ(reply["errorShow"].Int(), 1) << "he reads why";
    }
    for (const char* page : {"objectInfo", "rankList"}) {
        const Values values{{"type", "user"},          {"ids", ann}, {"list", "wu"}, {"uid", nobody.UserID},
                            {"sid", nobody.SessionID}, {"ts", "1"}};
        EXPECT_EQ(Json::Parse(nobody.Send(page, values, nobody.Key).Body)["error"].Text(), "NAME") << page;
    }
    // The query is signed with the player's own key, so the listener is turned away for the
    // missing name and not for a bad signature.
    const std::string query = "u=" + nobody.UserID + "&t=1";
    EXPECT_FALSE(Running->Open({"GET", "/chat", query + "&h=" + Md5(query + nobody.Key), "", ""},
                               std::make_shared<Ear>()));
    const Json info = Ann.Who.Play("fullinfo");
    EXPECT_EQ(info["clan"]["mc"].Int(), 1);
    EXPECT_EQ(info["umsg"]["c"].At(0).Int(), 0);
    EXPECT_TRUE(nobody.Play("fullinfo")["campaign"].Has("cards")) << "his own are his";
    EXPECT_TRUE(nobody.Play("newgame", {{"area", "6"}, {"deckID", "1"}}).Has("game"));
}

TEST_F(SecondPlayer, TestersCannotEndRealRaids) {
    // One account asks to be a tester when it registers, the other gets the mark through Control.
    // Neither may end a raid with the action that Kill sends, and the number of Ann's reports must
    // stay the same.
    Player generated(Running, "a phone");
    generated.Register({{"a", "initial"}, {"newusername", "B000001"}, {"trt", "1"}});
    Arm(generated.UserID);
    Control("profile", {{"uid", Ben.Who.UserID}, {"notes", {{"tester", 1}}}});
    for (Player* player : {&generated, &Ben.Who}) {
        ASSERT_TRUE(Finds(*player, Ann));
        const std::size_t reports = Ann.Who.Play("fullinfo")["defenses"]["list"].Size();
        const Json raid = War(*player, "start", Ann.Who.UserID);
        ASSERT_TRUE(raid.Has("game"));
        EXPECT_EQ(Kill(*player, raid)["error"].Text(), "BATTLE");
        EXPECT_EQ(Ann.Who.Play("fullinfo")["defenses"]["list"].Size(), reports) << "nobody has won or lost";
        player->Play("cancelgame", {{"gameid", raid["game"]["ID"].Text()}});
    }
    // Outside raids, too, the wish made at registration counts for nothing. Ben, who was marked
    // through Control, is not tried here.
    const Json battle = generated.Play("newgame", {{"area", "6"}, {"deckID", "1"}});
    EXPECT_EQ(Kill(generated, battle)["error"].Text(), "BATTLE") << "he has made himself a tester";
}

TEST_F(SecondPlayer, AKeepWithoutHeroesIsDefendedByItsLastHeroes) {
    Ben.Who.Play("deck", {{"deckID", "1"}, {"name", "Nobody"}, {"heroes", "0,0,0"}});
    // The second time, the saved deck already has no heroes.
    Ben.Who.Play("deck", {{"deckID", "1"}, {"name", "Nobody"}, {"heroes", ""}});
    ASSERT_TRUE(Finds(Ann.Who, Ben));
    const Json game = War(Ann.Who, "start", Ben.Who.UserID)["game"];
    // Both saves leave the deck without heroes, yet three defend the keep. The heroes remembered
    // at the first save must therefore outlast the second one, which has none to remember.
    EXPECT_EQ(game["ca"].At(0)["oppos"].At(0)["heroIDs"].Size(), 3u);
}

TEST_F(SecondPlayer, NamesThatLookAlikeAreRefused) {
    const auto rename = [&](const std::string& name) {
        // The gems are filled up before each attempt, so that a refusal concerns the name and not
        // the price.
        Control("profile", {{"uid", Ben.Who.UserID}, {"gems", 10'000}});
        return Ben.Who.Play("profile", {{"type", "nameChange"}, {"name", name}});
    };
    const auto found = [&](const std::string& name) { return Ben.Clan("create", {{"cname", name}}); };
    Guest alba(Running, "Alba One");
    Meet();
    // A run of blanks is compared as if it were one space, and blanks at the ends are dropped; a
    // tab, a no-break space and the wide spaces count as blanks too. "alba", two spaces and "one"
    // is therefore Alba One again, since case does not matter either.
    for (const char* blank : {"  ", "\t", "\u00A0", " \u2003 ", "\u3000"}) {
        const std::string between = blank;
        EXPECT_EQ(rename("alba" + between + "one")["error"].Text(), "NAME") << between;
        EXPECT_EQ(rename(between + "Alba One" + between)["error"].Text(), "NAME") << between;
        EXPECT_EQ(found("Lantern" + between + "Eaters" + between)["error"].Text(), "CLAN") << between;
    }
    for (const char* name : {"quillvane ", "Quill Vane", "Quillvane Team", "QuiIIvane", "Qui1lvane"}) {
        EXPECT_EQ(rename(name)["error"].Text(), "NAME") << "only the server is called so";
        EXPECT_EQ(found(name)["error"].Text(), "CLAN") << "nor does a clan speak for it";
    }
    EXPECT_EQ(rename("AIba 0ne")["error"].Text(), "NAME") << "it looks like hers";
    EXPECT_EQ(rename("\u00A0"
                     "Ben  Two ")["uname"]
                  .Text(),
              "Ben Two");
    EXPECT_EQ(found(" The   Owls\u2003")["clan"]["name"].Text(), "The Owls");
    EXPECT_EQ(found("A    ")["error"].Text(), "CLAN") << "blanks make no name longer";
}

TEST_F(SecondPlayer, ManyMessagesDoNotPushOutThoseOfOthers) {
    constexpr int Many = 100;
    const auto write = [](Player& from, const Player& to) {
        return from.Play("messages", {{"type", "send"}, {"ruid", to.UserID}, {"txt", "Buy my shield."}});
    };
    Guest carl(Running, "Carl");
    for (Guest* guest : {&Ann, &Ben}) guest->Tell({{"t", "pj"}});
    Ann.Say("Who has seen my cat?");
    for (int i = 0; i < Many; ++i) {
        // Each chat line must be accepted, but the replies of write are ignored, since the server
        // may begin to refuse Ben's letters before all 100 are sent.
        EXPECT_FALSE(Ben.Say(std::to_string(i)).Has("error"));
        write(Ben.Who, Ann.Who);
    }
    Ann.Tell({{"t", "r"}, {"c", Json::List({"P"})}});
    std::string said;
    for (const Json& line : Ann.Hears->Last()["msgs"].AsItems()) said += line["tx"].Text() + "\n";
    EXPECT_NE(said.find("Who has seen my cat?"), std::string::npos);
    EXPECT_NE(said.find("\n90\n"), std::string::npos) << "he is heard too";
    // More than 10 of Ben's letters arrive, but not all 100. The limit belongs to the pair of
    // sender and receiver: Carl still reaches Ann, and Ben still reaches Carl.
    const auto unread = Ann.Who.Play("fullinfo")["umsg"]["c"].At(1).Int();
    EXPECT_TRUE(unread > 10 && unread < Many) << unread;
    EXPECT_FALSE(write(carl.Who, Ann.Who).Has("error"));
    EXPECT_FALSE(write(Ben.Who, carl.Who).Has("error"));
}

TEST_F(SecondPlayer, PlayersCannotRaidTheirOwnClan) {
    // Shows that Ann is offered to Ben as long as they share no clan; without this, her absence
    // later would prove nothing.
    ASSERT_TRUE(Finds(Ben.Who, Ann));
    Meet();
    ASSERT_EQ(Ben.Clan("apply", {{"cid", ClanID}})["apply"]["ok"].Int(), 1);
    EXPECT_FALSE(Finds(Ben.Who, Ann)) << "she was offered before";
    // An offer can be older than the membership, so the server has to look at the clans again when
    // a raid starts, and not just when it searches for opponents.
    const Json refused = War(Ben.Who, "start", Ann.Who.UserID);
    EXPECT_EQ(refused["errorTitle"].Text(), "Your own clan");
    EXPECT_NE(refused["errorText"].Text(), "");
    Control("clock", {{"seconds", Day}});
    EXPECT_FALSE(Finds(Ben.Who, Ann));
    EXPECT_EQ(Ann.Who.Play("fullinfo")["defenses"]["wAWins"].Int(), 0);
    EXPECT_TRUE(War(Ben.Who, "startTest", Ann.Who.UserID).Has("game")) << "they may train together";
}

TEST_F(SecondPlayer, VillagersDoNotRaidTheirOwnClan) {
    Meet();
    std::set<std::string> members;
    // Villagers raid while the clock moves on. Whoever raided Ann by the end of the first day is
    // put into her clan, once per villager, to see whether he comes back.
    Ann.Who.Play("fullinfo");
    Control("clock", {{"seconds", Day}});
    for (const Json& raid : Ann.Who.Play("fullinfo")["defenses"]["list"].AsItems())
        if (members.insert(raid["u"].Text()).second)
            Control("villager", {{"id", raid["u"]}, {"clan", ClanID}});
    ASSERT_FALSE(members.empty());
    for (int day = 0; day < 8; ++day) {
        Control("clock", {{"seconds", Day}});
        // Raids from before the villagers joined may still be in the list, so the check concerns
        // just those of the day that has passed: their time is later than the present time less
        // one day.
        const std::int64_t before = Ann.Who.Play("infoRefresh")["t"].Int() - Day;
        for (const Json& raid : Ann.Who.Play("fullinfo")["defenses"]["list"].AsItems())
            EXPECT_FALSE(raid["t"].Int() > before && members.contains(raid["u"].Text()));
    }
}

}  // namespace
