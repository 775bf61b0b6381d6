/*
 * Drives the crafting actions of a running server as one player and checks both the reply and the
 * profile that the server saved. Each test gives Ann her goods through Own, starts a job with
 * Begin, moves the server's clock past the job's end and claims the result. Costs leave the
 * profile when a job starts and the product arrives with the claim, so the tests read Copies and
 * Money at both moments. Refused requests are checked for an error, and in places for leaving the
 * goods as they were.
 */
#include "Player.h"

namespace {

// A player with materials, and three copies of card 101 to spare.
struct WorkshopOnServer : ServerTest {
    WorkshopOnServer() {
        Ann.SignUp("Ann");
        Own(R"("gold":1000,"gems":100,"cards":{"101":[7,4],"201":[2,0],"302":[1,0],"401":[20,0],"402":[20,0],"403":[20,0],
               "411":[5,0],"421":[9,0],"431":[1,0]},"decks":{"1":{"name":"Wolves","valid":1,"heroes":[11,0,0],
               "worn":[[201,0,0],[0,0,0],[0,0,0]],"cards":{"101":4}}},"notes":{"premium":1})");
    }
    // Takes bare JSON members without outer braces, as the user number is put before them. Ann
    // must have signed up first, because her UserID is pasted in.
    void Own(const std::string& things) {
        Control("profile", Json::Parse("{\"uid\":" + Ann.UserID + "," + things + "}"));
    }
    Json Do(const std::string& action, int slot, const Values& more = {}) {
        Values values{{"action", action}, {"slot", std::to_string(slot)}};
        values.insert(values.end(), more.begin(), more.end());
        return Ann.Play("crafting", values);
    }
    Json Begin(int slot, const std::string& type, const std::string& cards) {
        return Do("craft", slot, {{"type", type}, {"cards", cards}});
    }
    // The saved copies as "number/upgraded".
    std::string Copies(int card) const {
        // Read from the saved file and not from a reply, so a change that the server reports but
        // does not store fails the test. The first number includes the upgraded copies: 7/4 means
        // three plain ones.
        const Json cards = Json::Parse(FileOf(Ann.UserID))["cards"];
        const Json copies = cards[std::to_string(card)];
        return copies.At(0).Text() + "/" + copies.At(1).Text();
    }
    int Money(const char* kind) const { return int(Json::Parse(FileOf(Ann.UserID))[kind].Int()); }
    static std::string Status(const Json& reply) { return reply["craftaction"]["cj"]["st"].Text(); }

    Player Ann{Running, "device-a"};
};

TEST_F(WorkshopOnServer, ACardIsMadeAndClaimedOnce) {
    const Json begun = Begin(0, "Craft", "201");
    EXPECT_EQ(Status(begun), "Working");
    EXPECT_EQ(begun["craftaction"]["cj"]["t"].Int(), 60);
    EXPECT_EQ(Copies(402) + " " + Copies(421), "18/0 8/0");
    EXPECT_EQ(Money("gold"), 975);
    EXPECT_EQ(Begin(0, "Craft", "201")["error"].Text(), "CRAFT") << "the place is taken";
    EXPECT_EQ(Do("claim", 0)["error"].Text(), "CRAFT") << "it is not finished";

    // The job is still running here, so it has to survive the restart. The 61 seconds then just
    // pass its 60.
    Restart();
    Control("clock", {{"seconds", 61}});
    EXPECT_EQ(Ann.Play("craftupdate")["craft"]["cj"].At(0)["st"].Text(), "Done");
    EXPECT_EQ(Status(Do("claim", 0)), "Idle");
    EXPECT_EQ(Copies(201), "3/0");
    EXPECT_EQ(Do("claim", 0)["error"].Text(), "CRAFT");
    // The refused second claim must not hand out another copy: 2 owned and 1 made stay 3.
    EXPECT_EQ(Copies(201), "3/0");
}

TEST_F(WorkshopOnServer, SeveralPotionsCanBeMadeAtOnce) {
    EXPECT_EQ(Begin(1, "Craft", "302")["craftaction"]["cj"]["m"].Int(), 1);
    const Json more = Do("incr", 1, {{"newNumber", "3"}})["craftaction"]["cj"];
    EXPECT_EQ(more["t"].Int(), 180);
    // Three potions take 3 x 2 from the 20 copies of 403 and 3 x 1 from the 9 of 421.
    EXPECT_EQ(Copies(403) + " " + Copies(421), "14/0 6/0") << "two spirits and a shard for each";
    EXPECT_NE(Do("incr", 1, {{"newNumber", "3"}})["error"].Text(), "") << "the same request again";
    // None of these can be paid for. At two spirits each, 1500000000 would need 3000000000, which
    // no longer fits a 32-bit int, so a product that wraps round must not pass as affordable.
    for (const char* number : {"99", "1500000000", "2147483647"})
        EXPECT_NE(Do("incr", 1, {{"newNumber", number}})["error"].Text(), "") << number;
    EXPECT_EQ(Copies(403) + " " + Copies(421), "14/0 6/0");

    EXPECT_NE(Do("skip", 1, {{"c", "0"}})["error"].Text(), "") << "the player names no price";
    EXPECT_EQ(Status(Do("skip", 1, {{"c", "5"}})), "Done");
    EXPECT_EQ(Money("gems"), 99) << "three minutes cost one";
    const Json claimed = Do("claim", 1);
    EXPECT_EQ(Copies(302), "4/0");
    // Progress counts the potions made, three, and not the single claim.
    EXPECT_EQ(claimed["qUpd"]["qs"]["a"].At(0)["p"].Int(), 3);
}

TEST_F(WorkshopOnServer, DismantledCardsLeaveTheDecks) {
    // Seven copies with four upgraded leave three plain ones, so a fourth would have to be an
    // upgraded one.
    EXPECT_NE(Begin(0, "Dismantle", "101,101,101,101")["error"].Text(), "") << "upgraded copies stay";
    EXPECT_NE(Begin(0, "Dismantle", "201,201")["error"].Text(), "") << "a hero wears one";
    EXPECT_NE(Begin(0, "Dismantle", "401")["error"].Text(), "");
    EXPECT_EQ(Copies(101) + " " + Copies(201), "7/4 2/0") << "a refused job takes nothing";

    Own(R"("cards":{"101":[5,2],"201":[2,0],"401":[0,0]})");
    const Json begun = Begin(0, "Dismantle", "101,101,201")["craftaction"];
    // Two of five copies go, so deck 1, which held four, is cut to the three that remain.
    EXPECT_EQ(begun["dcs"].Print(), R"([{"did":1,"cid":101,"nn":3}])");
    EXPECT_EQ(begun["cj"]["c"].Size(), 3u);
    // The client saves a deck before it knows that a copy is gone: the server keeps the other three.
    const Json late = Ann.Play("deck", {{"deckID", "3"}, {"cards", "101=4"}, {"heroes", "11,0,0"}});
    EXPECT_EQ(late["deck"]["cards"].Text().substr(0, 6), "101=3;") << "and what comes to it";
    Control("clock", {{"seconds", 31}});
    Do("claim", 0);
    EXPECT_EQ(Copies(401), "3/0");

    Own(R"("cards":{"121":[130,0]})");
    std::string all = "121";
    // The list starts with one number and the loop adds 129, which makes all 130 copies.
    for (int i = 1; i < 130; ++i) all += ",121";
    EXPECT_EQ(Status(Begin(0, "Dismantle", all)), "Working") << "as many as he puts in";
}

TEST_F(WorkshopOnServer, AnUpgradeMakesOneCardOfThreeCopies) {
    // Three plain copies are there, but four are upgraded already, as many as a deck takes.
    EXPECT_EQ(Status(Begin(0, "Upgrade", "101")), "");
    Own(R"("cards":{"101":[4,1]})");
    EXPECT_EQ(Status(Begin(0, "Upgrade", "101")), "Working");
    // Two of the three plain copies go at once. The third still counts as plain until the claim
    // turns 2/1 into 2/2.
    EXPECT_EQ(Copies(101), "2/1");
    EXPECT_NE(Begin(1, "Dismantle", "101")["error"].Text(), "") << "the last copy is being upgraded";
    Control("clock", {{"seconds", 61}});
    Do("claim", 0);
    EXPECT_EQ(Copies(101), "2/2");
}

TEST_F(WorkshopOnServer, OnlyAsManyCopiesAreUpgradedAsADeckTakes) {
    // Each card starts one short of its limit: 101 goes from 3 to 4 upgraded copies, 104 from 1 to
    // 2. At least three plain copies are left after the first job, so the second is refused for
    // the limit and not for want of copies.
    for (const auto& [card, copies] : {std::pair{"101", "[9,3]"}, {"104", "[9,1]"}}) {  // 104 is mythic
        Own(R"("cards":{")" + std::string(card) + R"(":)" + copies + "}");
        EXPECT_EQ(Status(Begin(0, "Upgrade", card)), "Working") << card;
        EXPECT_EQ(Begin(1, "Upgrade", card)["error"].Text(), "CRAFT") << card;
        Control("clock", {{"seconds", 24 * 3600}});
        Do("claim", 0);
    }
}

TEST_F(WorkshopOnServer, TheSecondWorkshopPlaceNeedsThePremiumAccount) {
    Own(R"("notes":{"premium":0})");
    EXPECT_EQ(Begin(1, "Craft", "302")["error"].Text(), "CRAFT");
    EXPECT_EQ(Begin(2, "Craft", "302")["error"].Text(), "CRAFT");
}

}  // namespace
