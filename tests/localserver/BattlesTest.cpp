// Battles through the requests of a client.
#include "Player.h"

#include <algorithm>
#include <fstream>
#include <functional>

namespace {

// Gives the tests a signed-up player and the requests of one battle. Battle holds the ID that Act
// and Claim send, so a test that begins a battle through Ann.Play instead of Start has to set
// Battle itself before using them.
class Fighting : public ServerTest {
  protected:
    Fighting() { Ann.SignUp("Ann"); }

    // Begins a battle in area 6 with deck 1, and appends further values such as a deck update or a
    // challenge. Battle is overwritten from whatever reply comes. If the player still has an
    // unfinished battle there, the server hands out that one again instead of a new one.
    Json Start(const Values& more = {}) {
        Values values{{"area", "6"}, {"deckID", "1"}};
        values.insert(values.end(), more.begin(), more.end());
        Json reply = Ann.Play("newgame", values);
        Battle = reply["game"]["ID"].Text();
        return reply;
    }
    // Sends one order. Its keys get the prefix A0 as the first order of the request, so {"t",
    // "eti"} travels as A0t=eti, and aCount tells the server that there is one.
    Json Act(const Values& action) {
        Values values{{"gameid", Battle}};
        for (const auto& [key, value] : action) values.emplace_back("A0" + key, value);
        values.emplace_back("aCount", "1");
        return Ann.Play("actions", values);
    }
    // Ends the turn and with it the battle. Returns the last action of the reply: an open question of the
    // battle, or "egf", which asks whether the player has seen the end.
    Json End(const char* outcome) {
        // The control request only fixes the outcome; the battle ends when the turn does, which is
        // why the order follows. The reply must hold at least one action, because the last is read
        // without a check.
        Control("battle", {{"end", outcome}});
        const Json actions = Act({{"t", "eti"}})["actions"];
        return actions.At(actions.Size() - 1);
    }
    Json Claim() { return Ann.Play("claim", {{"t", "game"}, {"gameid", Battle}}); }
    // Confirms that the player has seen the end. It needs the bid of an "egf" action, so a result
    // of End that is still another question must be answered before this is called.
    Json Close(const Json& asked) {
        return Act({{"t", "egf"}, {"blockid", asked["bid"].Text()}, {"clientResponse", "claimOK"}});
    }
    Json Profile() { return Control("profile", {{"uid", Ann.UserID}}); }
    // Takes the wish by value because it adds the user's ID to it. Members are merged into the
    // profile, and those not named keep their value, so changes from earlier in a test still
    // count. A list replaces the old list as a whole.
    void Change(Json wish) {
        wish["uid"] = Ann.UserID;
        Control("profile", wish);
    }

    Player Ann{Running, "ann's phone"};
    std::string Battle{};
};

TEST_F(Fighting, AVictoryIsPaidOnceAndItsClaimCanBeRepeated) {
    EXPECT_EQ(Start()["campaign"]["gameID"].Text(), Battle);
    const Json last = End("won");
    EXPECT_EQ(last["t"].Text(), "egf");
    // Area 6 ends with its fourth victory, so the first one completes 1 of 4 levels, which is 25
    // percent.
    EXPECT_EQ(last["next"]["areaCpl"]["6"].Int(), 25);
    EXPECT_FALSE(last.Has("qUpd")) << "somebody may still speak";

    // The restart comes between the victory and the claim, so the loot has to come from what was
    // saved and not from the memory of the server that ran the battle.
    Restart();
    const Json first = Claim();
    EXPECT_GT(first["qUpd"]["qs"].Size(), 0u);
    EXPECT_EQ(first["campaign"]["gold"].Int(), 510);
    const Json& claim = first["claim"];
    // sg is the gold from which the client counts up: what he owns now less the loot. Here that is
    // 510 - 10 = 500. With 410 gold a repeated claim tells 400, and with 0 gold it stops at 0
    // instead of telling -10.
    EXPECT_EQ(claim["sg"].Int(), 500);
    EXPECT_EQ(claim["hIDs"].Print(), "[11]");
    EXPECT_EQ(claim["next"]["action"].Text(), "level");
    EXPECT_EQ(claim["rws"]["main"]["v"].Int(), 10);
    EXPECT_EQ(claim["rws"]["std"].Size(), 2u);
    EXPECT_EQ(Fields(claim["xp"].At(0)["h"].Text()).at(3), "2") << "the first victory is worth a level";
    // A repeated claim must print exactly the same, and the gold in the profile must stay at 510.
    // Otherwise a client that asks again after a lost reply would be paid twice.
    EXPECT_EQ(Claim()["claim"].Print(), claim.Print());
    EXPECT_EQ(Profile()["gold"].Int(), 510);
    Change({{"gold", 410}});
    EXPECT_EQ(Claim()["claim"]["sg"].Int(), 400) << "counted onto what he has, wherever he was meanwhile";
    Change({{"gold", 0}});
    EXPECT_EQ(Claim()["claim"]["sg"].Int(), 0) << "he has spent the loot too";

    // Closing removes the battle from the menu. The same confirmation may arrive again and must
    // not be an error then, but from here on there is nothing left to claim. The next start is
    // level 2, so the victory was counted once in spite of all repetitions.
    const Json end = Close(last);
    EXPECT_EQ(end["campaign"]["gameID"].Int(), 0);
    EXPECT_EQ(end["actions"].At(end["actions"].Size() - 1)["tutid"].Text(), "Cards") << end.Print();
    EXPECT_FALSE(Close(last).Has("error")) << "the reply was lost";
    EXPECT_EQ(Claim()["error"].Text(), "CLAIM");
    EXPECT_EQ(Start()["ca"].IsNull(), true);
    EXPECT_EQ(Profile()["battle"]["occasion"]["level"].Int(), 2);
}

// After levels 1 and 2 the player has to finish a tutorial in the deck editor before he can go on.
TEST_F(Fighting, ATutorialIsRepeatedAtEachStartUntilItIsFinished) {
    // Asks as a client does when the game is opened, and returns the battle that it is sent back
    // to, or "0" when the player may go to the menu.
    const auto comeBack = [this] { return Ann.Play("fullinfo")["campaign"]["gameID"].Text(); };
    // Level is the one that the start must lead to. Done is the change to deck 1 that finishes the
    // tutorial after it: further cards after level 1, worn gear after level 2.
    struct Lesson {
        int Level;
        Json Done;
    };
    for (const Lesson& lesson : {Lesson{1, {{"cards", {{"111", 4}, {"112", 2}}}}},
                                 {2, {{"worn", Json::List({Json::List({202, 211, 0})})}}}}) {
        Start();
        EXPECT_EQ(Profile()["battle"]["occasion"]["level"].Int(), lesson.Level);
        // A chest can stand between the victory and its end. OpenChest takes the last action of
        // End, deals with the chest and returns the action that Close can confirm.
        const Json last = Ann.OpenChest(Battle, End("won"));
        const Json claimed = Claim()["claim"];
        // Read after the first claim, so it already includes the loot. The comparisons below then
        // show that the repeated claims have added nothing.
        const Json before = Profile();
        // Each visit leaves the battle and restarts the server. The menu reports no battle right
        // after closing, yet the next opening of the game leads back to it, because the deck is
        // still unchanged. Two visits show that the first one has not used this up.
        for (int visits = 0; visits < 2; ++visits) {
            EXPECT_EQ(Close(last)["campaign"]["gameID"].Int(), 0);
            Restart();
            EXPECT_EQ(comeBack(), Battle);
            const Json actions = Ann.Play("gamedata", {{"gameid", Battle}})["game"]["ca"];
            EXPECT_EQ(actions.Size(), 1u) << "he has seen how it was won";
            EXPECT_EQ(actions.At(0)["t"].Text(), "egf");
            EXPECT_EQ(Claim()["claim"].Print(), claimed.Print());
        }
        EXPECT_EQ(Profile()["gold"].Int(), before["gold"].Int());
        EXPECT_EQ(Profile()["cards"].Print(), before["cards"].Print());
        // Only a closed battle with a changed deck is really over. The last visit ended with the
        // battle open again, so it has to be closed once more before the deck is changed.
        Close(last);
        Change({{"decks", {{"1", lesson.Done}}}});
        EXPECT_EQ(comeBack(), "0");
    }
}

TEST_F(Fighting, ALevelThatWasWonBeforeHasNoTutorial) {
    // Before is merged into the profile ahead of the start, and IsTaught tells whether the level
    // must then carry tags, by which the client learns of the tutorial.
    struct Walk {
        Json Before;
        bool IsTaught;
    };
    const Json done{{"areas", {{"6", {{"won", 1}, {"done", 1}}}}}};
    // The cases build on each other, because Change keeps what it does not name. The third still
    // has the finished area of the second and is taught nevertheless, as the level is noted as
    // unwon. The fourth opens the area again, and there the note about 6.2 is enough to leave the
    // tutorial out.
    for (const Walk& walk :
         {Walk{{{"areas", {{"6", {{"won", 1}}}}}}, true},
          {done, false},
          {{{"notes", {{"unwon", {{"6.2", 1}}}}}}, true},  // he has skipped the level
          {{{"areas", {{"6", {{"done", 0}}}}}, {"notes", {{"explored", {{"6.2", 1}}}}}}, false}}) {
        SCOPED_TRACE(walk.Before.Print());
        Change(walk.Before);
        EXPECT_EQ(Start()["game"]["lo"].Has("tags"), walk.IsTaught);
        // The battle is given up so that the next case gets a fresh start. Otherwise Start would
        // return the running battle, whose level was prepared under the previous case.
        Ann.Play("cancelgame", {{"gameid", Battle}});
        EXPECT_EQ(Ann.Play("fullinfo")["campaign"]["gameID"].Int(), 0);
    }
}

TEST_F(Fighting, WonCardsFillUpTheDeck) {
    // Plays one level through and returns the reply to the claim. The battle is closed before the
    // lambda returns, so the deck can be read in the state that the player finds in the menu.
    const auto win = [this] {
        Start();
        const Json last = Ann.OpenChest(Battle, End("won"));
        const Json claimed = Claim();
        Close(last);
        return claimed;
    };
    const auto deck = [this] { return Profile()["decks"]["1"]["cards"]; };
    // The first victory must leave the deck at its four cards and announce nothing, since the
    // tutorial that follows needs something for the player to add.
    EXPECT_FALSE(win()["claim"].Has("conTitle"));
    EXPECT_EQ(deck().Print(), R"({"111":4})") << "he learns to add cards";

    // The hero wears gear, so the tutorial about gear is not due.
    Change({{"decks", {{"1", {{"worn", Json::List({Json::List({202, 211, 0})})}}}}}});
    const Json second = win();
    EXPECT_EQ(deck().Print(), R"({"111":4,"151":3,"154":3})");
    EXPECT_EQ(second["claim"]["conTitle"].Text(), "New cards are in your deck");
    EXPECT_EQ(second["campaign"]["decks"].Size(), 1u);

    // The deck keeps 151 and 154 with three copies each, so 42 of card 111 make 48 cards. The
    // third victory has room for two more and must stop at 50.
    Change({{"decks", {{"1", {{"cards", {{"111", 42}}}}}}}});
    // This victory also brings a hero, and the title speaks of him instead of the new cards.
    EXPECT_EQ(win()["claim"]["conTitle"].Text(), "Ysolde Marsh has joined you");
    std::int64_t size = 0;
    for (const auto& [card, copies] : deck().AsMembers()) size += copies.Int();
    EXPECT_EQ(size, 50);
}

TEST_F(Fighting, WonCardsAreShownOnlyAfterTheClaimOrOnLeavingTheBattle) {
    // Collects the card records that a reply tells the client. Records are compared as whole
    // texts, so a card counts as new if anything in its record differs from what was told before.
    const auto told = [](const Json& reply) {
        std::set<std::string> cards;
        for (const Json& card : reply["campaign"]["cards"].AsItems()) cards.insert(card.Text());
        return cards;
    };
    const auto deck = [this] { return Profile()["decks"]["1"]["cards"].Print(); };
    // One round learns of the cards by claiming, the other by leaving the battle without a claim.
    // The number is how many levels are won beforehand, so they play levels 3 and 4.
    for (const auto& [level, claims] : {std::pair(2, true), {3, false}}) {
        SCOPED_TRACE(level);
        Change({{"areas", {{"6", {{"won", level}}}}}});
        Start();
        const auto before = told(Ann.Play("fullinfo"));
        const std::string held = deck();
        const Json last = End("won");
        // After a restart the client asks for everything anew, which is when cards could slip out
        // too early. Neither the list of cards nor the deck may differ from the time before the
        // victory.
        Restart();
        EXPECT_EQ(told(Ann.Play("fullinfo")), before);
        EXPECT_EQ(deck(), held) << "it holds none that he does not know";
        // Whichever way the player takes, this one reply has to bring all that is new: at least
        // two records, none of them told before. The deck may change from this moment on.
        const auto won = told(claims ? Claim() : Ann.Play("cancelgame", {{"gameid", Battle}}));
        EXPECT_GE(won.size(), 2U);
        for (const std::string& card : won) EXPECT_FALSE(before.contains(card)) << card;
        EXPECT_NE(deck(), held);
        if (claims) Close(last);
    }
}

// The outcome is set by hand because End returns just the last action, while this check needs the
// whole reply. The campaign part would carry the new gold, and the client would show it before the
// loot is presented.
TEST_F(Fighting, MoneyIsNotSentBeforeTheClaim) {
    Start();
    Control("battle", {{"end", "won"}});
    EXPECT_FALSE(Act({{"t", "eti"}}).Has("campaign"));
    EXPECT_FALSE(Ann.Play("gamedata", {{"gameid", Battle}}).Has("campaign"));
}

// Ends one turn, restarts the server and loads the battle again. The load must bring back the
// opponent's turn as a single action, so the player sees what happened even if the first reply did
// not reach him.
TEST_F(Fighting, ABattleGoesOnAfterARestart) {
    const Json opening = Start()["game"];
    EXPECT_GT(opening["ca"].Size(), 0u);
    EXPECT_TRUE(opening["to"].Text().starts_with("light")) << "else the board is dark";
    Act({{"t", "eti"}});
    Restart();
    const Json load = Ann.Play("gamedata", {{"gameid", Battle}});
    ASSERT_EQ(load["actions"].Size(), 1u);
    EXPECT_EQ(load["actions"].At(0)["turn"].Int(), 1) << "the opponent's turn can be seen again";
    EXPECT_GT(load["campaign"]["cards"].Size(), 0u) << "a reply that was lost may have told of some";
    // Taken after the load, so the comparison below concerns the start alone. Asking for a new
    // battle while one is running must return the running one and leave the profile's file as it
    // is, byte for byte.
    const std::string before = FileOf(Ann.UserID);
    EXPECT_EQ(Start()["actions"].Print(), load["actions"].Print()) << "the same battle, not a new one";
    EXPECT_EQ(FileOf(Ann.UserID), before);
}

TEST_F(Fighting, AWonBattleMakesRoomForTheNextOnceItsEndWasSeen) {
    Enrich(Ann.UserID);
    const Values gauntlet{{"area", "8"}, {"deckID", "1"}}, other{{"area", "2"}, {"deckID", "1"}};
    const auto begin = [&](const Values& where) { return Ann.Play("newgame", where); };
    // The first round closes the battle properly. The second lets the time limit of the gauntlet
    // pass after the victory and does not send the last confirmation, so the server has to
    // conclude from the next start that the end was seen. The late hour must not turn the victory
    // into a defeat.
    for (const int seconds : {0, 1801}) {
        SCOPED_TRACE(seconds);
        Change({{"areas", {{"8", {{"open", 1}, {"won", 5}}}, {"2", {{"open", 1}}}}}});
        Battle = begin(gauntlet)["game"]["ID"].Text();
        const Json last = End("won");
        Control("clock", {{"seconds", seconds}});
        // Another area is refused as long as the end has not been seen, even though the battle is
        // won. The menu in the refusal must name the battle and offer to go on with it, or the
        // player would be stuck.
        const Json refused = begin(other);
        EXPECT_EQ(refused["errorTitle"].Text(), "Unfinished battle");
        const Json& menu = refused["campaign"];
        EXPECT_EQ(menu["gameID"].Text(), Battle);
        EXPECT_NE(menu["gxt"].At(0).At(1).Int(), 0) << "or the menu does not offer to go on with it";
        EXPECT_EQ(begin(gauntlet)["game"]["ID"].Text(), Battle) << "he sees it there, too";
        EXPECT_TRUE(Claim().Has("claim"));
        // Claiming is not yet leaving: the loot is still on his screen, so the refusal stands.
        EXPECT_EQ(begin(other)["errorTitle"].Text(), "Unfinished battle") << "he is still looking at it";
        if (seconds == 0) Close(last);
        Values next = seconds == 0 ? other : gauntlet;
        // fromGameID names the battle that the client comes from. With it the gauntlet can begin
        // anew even when the closing order was lost; without it the same start returned the old
        // battle above.
        next.emplace_back("fromGameID", Battle);
        const std::string another = begin(next)["game"]["ID"].Text();
        // The refused starts and the repeated one must not have used up a number, so the new
        // battle has the very next ID.
        EXPECT_EQ(another, std::to_string(std::stoi(Battle) + 1))
            << "though the server has missed the last word";
        Ann.Play("cancelgame", {{"gameid", another}});
    }
}

TEST_F(Fighting, AVictoryWithAnOpenQuestionBlocksOtherBattlesAndADefeatDoesNot) {
    Enrich(Ann.UserID);
    const auto enter = [&](const char* area) {
        return Ann.Play("newgame", {{"area", area}, {"deckID", "1"}});
    };
    Change({{"areas", {{"9", {{"open", 1}, {"won", 6}}}, {"2", {{"open", 1}}}}}});
    Battle = enter("9")["game"]["ID"].Text();
    const Json asked = End("won");
    // This victory ends in a question of the story and not in "egf". Until it is answered, another
    // area is refused and the same area leads back to this battle. The answer then lets the battle
    // be claimed, and the area counts as done.
    ASSERT_EQ(asked["t"].Text(), "nd");
    EXPECT_EQ(enter("2")["errorTitle"].Text(), "Unfinished battle");
    EXPECT_EQ(enter("9")["game"]["ID"].Text(), Battle);
    Act({{"t", "nd"}, {"blockid", asked["bid"].Text()}, {"oc", "1"}});
    EXPECT_EQ(Claim()["claim"]["next"]["action"].Text(), "area");
    EXPECT_EQ(Profile()["areas"]["9"]["done"].Int(), 1);
    Ann.Play("cancelgame", {{"gameid", Battle}});

    Battle = enter("2")["game"]["ID"].Text();
    // With mayRise at 0 the defeat is final, as the player is not asked whether the fallen heroes
    // shall stand up. It is neither claimed nor closed, and still the next start in another area
    // succeeds.
    Change({{"battle", {{"occasion", {{"mayRise", 0}}}}}});
    End("lost");
    EXPECT_TRUE(enter("9").Has("game"));
}

TEST_F(Fighting, AnOrderForAnUnknownBattleIsRefused) {
    const std::string before = FileOf(Ann.UserID);
    // Ann has begun no battle, and no battle has a negative ID. The order must be answered with
    // the error for a board that no longer matches the server, and must not bring her a gift.
    Battle = "-1";
    EXPECT_EQ(Act({{"t", "eti"}})["error"].Text(), "GAMESYNC");
    EXPECT_EQ(Profile()["gifts"].Size(), 0u);
}

TEST_F(Fighting, CompletedQuestsAreAnnouncedOnlyAfterTheFirstArea) {
    std::int64_t toClaim = 0;
    // Makes the claim and adds up two numbers over all quests told: the tiers announced as
    // completed, which it returns, and those waiting to be claimed, which it leaves in toClaim.
    // Since toClaim is reset and filled by the call, it has to be read afterwards.
    const auto completed = [&] {
        std::int64_t tiers = toClaim = 0;
        const Json told = Claim()["qUpd"]["qs"];
        for (const auto& [kind, quests] : told.AsMembers())
            for (const Json& quest : quests.AsItems()) {
                tiers += quest["co"].At(0).Int();
                toClaim += quest["cl"].Int();
            }
        return tiers;
    };
    Change({{"quests", {{"lasting", {{"1", Json::List({9, 0})}}}}}});  // ten victories complete this quest
    // The quest stands at nine, so this victory is the tenth and completes it. In the first area
    // it is not announced, but it must already wait in the menu. The second battle begins with
    // three levels won, so it finishes the area and the announcements begin.
    Start();
    const Json last = End("won");
    EXPECT_EQ(completed(), 0);
    EXPECT_EQ(toClaim, 1) << "in the menu";
    Close(last);
    Change({{"areas", {{"6", {{"won", 3}}}}}});
    Start();
    End("won");
    EXPECT_GT(completed(), 0);
}

TEST_F(Fighting, AClaimOnTheNextDayShowsThatDaysQuests) {
    Start();
    End("won");
    // A whole day passes between victory and claim. The victory counted for the quests of its own
    // day, so the daily quests shown now must stand at zero.
    Control("clock", {{"seconds", 24 * 3600}});
    for (const Json& quest : Claim()["qUpd"]["qs"]["d"].AsItems()) EXPECT_EQ(quest["p"].Int(), 0);
}

TEST_F(Fighting, ARefusedBattleGivesAReasonAndChangesNothing) {
    Enrich(Ann.UserID);
    // Prepares decks that cannot fight: hero 14 has three wounds and is still resting, and deck 3
    // holds no hero at all.
    Change({{"heroes", {{"14", {{"wounds", 3}, {"restedAt", 4'000'000'000}}}}},
            {"decks", {{"3", {{"heroes", Json::List({0, 0, 0})}}}}}});
    // This request comes before the file is read, so that whatever it writes is already part of
    // the text that the refusals are compared with.
    Ann.Play("fullinfo");
    const std::string before = FileOf(Ann.UserID);
    // The first two name an area that is closed or unknown, the next three a deck that cannot be
    // used. The last sends a deck update along with the start. As the start is refused, the update
    // must not be kept either, which the comparison of the file shows.
    for (const Values& wrong : std::vector<Values>{{{"area", "2"}, {"deckID", "1"}},
                                                   {{"area", "99"}, {"deckID", "1"}},
                                                   {{"area", "6"}, {"deckID", "2"}},
                                                   {{"area", "6"}, {"deckID", "3"}},
                                                   {{"area", "6"}, {"deckID", "4"}},
                                                   {{"area", "6"},
                                                    {"updateDeck", "1"},
                                                    {"uddeckID", "1"},
                                                    {"udcards", "104=4"},
                                                    {"udheroes", "11,0,0"}}}) {
        const Json reply = Ann.Play("newgame", wrong);
        EXPECT_EQ(reply["loadGameError"].Int(), 1) << reply.Print();
        EXPECT_NE(reply["errorText"].Text(), "");
        EXPECT_EQ(FileOf(Ann.UserID), before) << reply.Print();
    }
    // The same kind of update with cards that the player may use is accepted, and the battle
    // begins with the deck as just sent.
    EXPECT_EQ(Start({{"updateDeck", "1"},
                     {"uddeckID", "1"},
                     {"udcards", "111=3"},
                     {"udheroes", "11,0,0"}})["deck"]["cards"]
                  .Text(),
              "111=3");
    // The area is opened now, so the refusal that follows has a different cause than the first
    // case above: the battle in area 6 is still running.
    Change({{"areas", {{"2", {{"open", 1}}}}}});
    EXPECT_EQ(Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}})["errorTitle"].Text(),
              "Unfinished battle");
}

TEST_F(Fighting, GivingUpBringsNoExperience) {
    Enrich(Ann.UserID);
    Change({{"areas", {{"2", {{"open", 1}}}}}});
    Battle = Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}})["game"]["ID"].Text();
    // The second request stands for a client that has not received the first reply. It gets the
    // same answer, although the battle is already gone.
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(Ann.Play("cancelgame", {{"gameid", Battle}})["cancelGameID"].Text(), Battle);
    EXPECT_TRUE(Profile()["battle"].IsNull());
    EXPECT_EQ(Profile()["heroes"]["11"]["xp"].Int(), 0);
}

TEST_F(Fighting, AHerosSkillsAreAddedToTheDeck) {
    // A hero has no skill at level 4, one at level 5 and three at level 15.
    for (const auto& [level, learnt] : {std::pair(4, 0U), {5, 1U}, {15, 3U}}) {
        Change({{"heroes", {{"11", {{"level", level}}}}}});
        Start();
        const Json cards = Profile()["battle"]["battle"]["player"];
        Ann.Play("cancelgame", {{"gameid", Battle}});
        // The deck of four cards is filled up with 46 others to 50. Skills come on top and are not
        // part of that count, so at level 15 hand and deck together hold 50 + 3 = 53 cards.
        EXPECT_EQ(cards["filledUp"].Int(), 46) << "his deck has four cards, as its editor says";
        EXPECT_EQ(cards["deck"].Size() + cards["hand"].Size(), 50 + learnt) << level;
    }
}

TEST_F(Fighting, CardsOfTheLastVictoryAreInTheNextFirstHand) {
    Start();
    End("won");
    Claim();
    // Starts straight from the finished battle, without closing it, and brings a changed deck
    // along. The server has to apply the deck before it deals, or the new cards 112 and 115 could
    // not be in the first hand.
    Start({{"fromGameID", Battle},
           {"updateDeck", "1"},
           {"uddeckID", "1"},
           {"udcards", "111=4,112=3,115=3"},
           {"udheroes", "11,0,0"}});
    std::set<std::int64_t> hand;
    // A saved card begins with a pair of its ID in this battle and its number. The numbers go into
    // a set, so copies do not matter, but a card other than these three would fail the comparison.
    for (const Json& card : Profile()["battle"]["battle"]["player"]["hand"].AsItems())
        hand.insert(card.At(0).At(1).Int());
    EXPECT_EQ(hand, (std::set<std::int64_t>{111, 112, 115}));
}

TEST_F(Fighting, ThePremiumAccountUnlocksTheLastBattlesCardUntilTheNextBattle) {
    // Orders the premium account and then presents a receipt that names the order. The notes are
    // reset first, so that it can be bought a second time, and gid tells the server which battle's
    // card is to be unlocked.
    const auto buyPremium = [this] {
        Change({{"notes", {{"premium", 0}, {"bought", Json::List()}}}});
        const Json order = Ann.Play("iap", {{"action", "req"}, {"prodid", "8"}})["order"];
        Ann.Play("iap", {{"action", "val"}, {"productid", "premium"}, {"gid", Battle}},
                 {{"receipt", "desk:premium:" + order["dpl"].Text()}});
    };
    const auto cards = [this] { return Profile()["cards"]["132"].At(0).Int(); };
    Enrich(Ann.UserID);
    Change({{"areas", {{"5", {{"open", 1}}}}}, {"notes", {{"premium", 0}}}});
    // Sets area 5 back to its beginning and wins its first level without premium. The second
    // reward must then be marked as locked and listed beside the usual ones, not instead of them.
    const auto win = [this] {
        Change({{"areas", {{"5", {{"won", 0}, {"done", 0}}}}}});
        Battle = Ann.Play("newgame", {{"area", "5"}, {"deckID", "1"}})["game"]["ID"].Text();
        const Json last = End("won");
        const Json won = Claim()["claim"]["rws"];
        EXPECT_EQ(won["std"].At(1)["l"].Int(), 1);
        EXPECT_EQ(won["res"].Size(), 1u) << "it comes beside the two that he has always won";
        Close(last);
    };
    win();
    // Counted after the victory, so the card that was locked is not in it. The first purchase adds
    // exactly one copy, and the second must not unlock the same card again.
    const auto before = cards();
    buyPremium();
    EXPECT_EQ(cards(), before + 1);
    buyPremium();
    EXPECT_EQ(cards(), before + 1) << "once";

    // Premium is taken away before the next victory, so that its card is locked once more. Then
    // another battle begins before the purchase, and the count must stay where it was.
    Change({{"notes", {{"premium", 0}}}});
    win();
    Ann.Play("newgame", {{"area", "5"}, {"deckID", "1"}});
    buyPremium();
    EXPECT_EQ(cards(), before + 1) << "his heroes have gone on";
}

TEST_F(Fighting, ANewHeroJoinsTheDeckWithHisCards) {
    // Two levels are won beforehand, so this is the third victory. It must add hero 12 to the
    // party and three copies each of cards 105 and 110 to the deck, or he would join with nothing
    // to play.
    Change({{"areas", {{"6", {{"won", 2}}}}}});
    Start();
    End("won");
    EXPECT_EQ(Claim()["claim"]["hIDs"].Print(), "[11,12]") << "the player finds him in the deck";
    const Json deck = Profile()["decks"]["1"];
    EXPECT_EQ(deck["heroes"].Print(), "[11,12,0]");
    EXPECT_EQ(deck["cards"]["105"].Int(), 3);
    EXPECT_EQ(deck["cards"]["110"].Int(), 3);
}

TEST_F(Fighting, AnAreaEndsWithItsLastLevelAndOpensTheNext) {
    Change({{"areas", {{"6", {{"won", 3}}}}}});
    Start();
    const Json last = End("won");
    EXPECT_EQ(last["next"]["completedAreaFull"]["cpl"].Int(), 1);
    const Json opened = last["next"]["newAreas"];
    // The area that opens must also name area 6 as the one it follows, and it may stand anywhere
    // in the list.
    const auto isNext = [](const Json& area) { return area["ID"].Int() == 2 && area["pID"].Int() == 6; };
    EXPECT_TRUE(std::ranges::any_of(opened.AsItems(), isNext)) << opened.Print();
    const Json claimed = Claim();
    EXPECT_EQ(claimed["claim"]["title"].Text(), "The bar is up");
    EXPECT_EQ(claimed["claim"]["next"]["action"].Text(), "area");
    // The hero who comes as a reward is 13. He takes the free second place in the deck, and the
    // menu moves on to area 2.
    EXPECT_EQ(claimed["claim"]["rws"]["hero"].At(0)["v"].Int(), 13);
    EXPECT_EQ(claimed["claim"]["rws"]["area"].Size(), 2u);
    EXPECT_EQ(claimed["campaign"]["heroes"].Size(), 2u);
    EXPECT_EQ(claimed["campaign"]["decks"].At(0)["hs"].Text(), "11|13|0") << "he comes along";
    EXPECT_EQ(claimed["campaign"]["areaID"].Int(), 2);

    Close(last);
    // The heroes are counted before the area is played again. A repeated victory must bring
    // neither its cards nor another hero.
    const Json heroes = Profile()["heroes"];
    Start();
    End("won");
    EXPECT_FALSE(Claim()["claim"]["rws"].Has("std")) << "cards are won once";
    EXPECT_EQ(Profile()["heroes"].Size(), heroes.Size());
}

TEST_F(Fighting, ASkippedLevelGivesItsCardsWhenTheAreaIsPlayedAgain) {
    // Two skipped levels count as passed, so the start leads to level 3. Its victory makes them
    // part of the three levels won, and the note about them is removed.
    Change({{"notes", {{"skipped", {{"6.1", 1}, {"6.2", 1}}}}}});
    Start();
    EXPECT_EQ(Profile()["battle"]["occasion"]["level"].Int(), 3);
    Close(End("won"));
    EXPECT_EQ(Profile()["areas"]["6"]["won"].Int(), 3);
    EXPECT_FALSE(Profile()["notes"].Has("skipped"));
    // With all four levels won, the next walk through the area begins at level 1 again. That level
    // was skipped, so its cards are still owed. They come with the first of the two victories
    // below and not with the second.
    Change({{"areas", {{"6", {{"won", 4}, {"done", 1}}}}}});
    for (const bool isPaid : {true, false}) {
        Start();
        EXPECT_EQ(Profile()["battle"]["occasion"]["level"].Int(), 1);
        const Json last = End("won");
        EXPECT_EQ(Claim()["claim"]["rws"].Has("std"), isPaid) << "its cards wait for him, once";
        Close(last);
        // The victory in this walk has changed the count. Setting it back to four makes the next
        // start lead to level 1 once more, so both rounds play the same level.
        Change({{"areas", {{"6", {{"won", 4}}}}}});
    }
}

TEST_F(Fighting, FallenHeroesStandUpForTheLastScene) {
    Enrich(Ann.UserID);
    // The note marks the account as a tester's, without which the order that kills all enemies is
    // refused.
    Change({{"notes", {{"tester", 1}}}, {"areas", {{"2", {{"open", 1}}}}}});
    Battle = Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}})["game"]["ID"].Text();
    Fell(Ann.UserID, 1);
    std::size_t risen = 0;
    const Json actions = Act({{"t", "tm"}, {"testAction", "killAll"}})["actions"];
    // The heroes who rise are listed in hid and may be spread over several actions, so the lists
    // are added up. One hero fell, and exactly one must rise.
    for (const Json& action : actions.AsItems())
        if (action["cmd"].Text() == "state=rise") risen += action["hid"].Size();
    EXPECT_EQ(risen, 1U);
}

TEST_F(Fighting, AHeroWithoutASubstituteNeverHasToRest) {
    // Enrich is not called here, so the player has just these three heroes. Each has two wounds,
    // and a third would send all of them to rest with nobody to take their place.
    Json heroes = Json::Object();
    for (const char* id : {"11", "12", "13"}) heroes[id] = {{"wounds", 2}};
    Change({{"areas", {{"2", {{"open", 1}}}}}, {"heroes", heroes}});
    Battle = Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}})["game"]["ID"].Text();
    // All three fall, and with mayRise at 0 nobody is asked to raise them. The defeat would bring
    // each a third wound, but they stay at two, and the next battle can begin at once.
    Fell(Ann.UserID, 3);
    Change({{"battle", {{"occasion", {{"mayRise", 0}}}}}});
    const Json last = End("lost");
    for (const Json& hero : Claim()["campaign"]["heroes"].AsItems()) EXPECT_EQ(hero["i"].Int(), 2);
    Close(last);
    EXPECT_TRUE(Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}}).Has("game"));
}

TEST_F(Fighting, AHeroWithThreeWoundsHasToRest) {
    Enrich(Ann.UserID);
    // Aldwen starts with two wounds and the others with none. After all have fallen he has three
    // and must rest, while the next hero has one and may go on.
    Change({{"areas", {{"2", {{"open", 1}}}}}, {"heroes", {{"11", {{"wounds", 2}}}}}});
    Battle = Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}})["game"]["ID"].Text();
    Fell(Ann.UserID, 3);
    Change({{"battle", {{"occasion", {{"mayRise", 0}}}}}});
    const Json last = End("lost");
    EXPECT_EQ(last["t"].Text(), "egf");
    const Json claimed = Claim(), heroes = claimed["campaign"]["heroes"];
    EXPECT_EQ(claimed["claim"]["next"]["action"].Text(), "area") << "where he can try again";
    EXPECT_EQ(heroes.At(0)["i"].Int(), 3);
    // The rest lasts four hours, which is 14400 seconds. A minute is allowed for the time that
    // passes between the defeat and this reading.
    EXPECT_GT(heroes.At(0)["it"].Int(), 4 * 3600 - 60);
    EXPECT_EQ(heroes.At(1)["i"].Int(), 1);
    Close(last);
    const Json refused = Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}});
    EXPECT_EQ(refused["errorTitle"].Text(), "A hero must rest");
    EXPECT_EQ(refused["errorText"].Text(),
              "Aldwen has three wounds and must rest for 4 h 0 min. Choose another hero, or your party \"The "
              "Quiet Ones\". Ferryman's Broth in your inventory heals him at once.");
    // One second more than the full rest is enough. No further request is needed to heal him
    // before the start succeeds.
    Control("clock", {{"seconds", 4 * 3600 + 1}});
    EXPECT_TRUE(Ann.Play("newgame", {{"area", "2"}, {"deckID", "1"}}).Has("game"));
}

TEST_F(Fighting, NoBonusWhenAHeroHadFallenAndWasRaised) {
    Enrich(Ann.UserID);
    Change({{"areas", {{"5", {{"open", 1}, {"won", 0}}}}}});
    for (const int raised : {0, 1}) {
        Battle = Ann.Play("newgame", {{"area", "5"}, {"deckID", "1"}})["game"]["ID"].Text();
        // Lists are replaced as a whole by Change, so the units are copied, marked where needed
        // and written back together. In the second round the mark says that a unit has fallen and
        // was raised. A standing party is then not enough for the bonus, which must be missing
        // from the claim.
        Json units = Json::List();
        for (Json unit : Profile()["battle"]["battle"]["units"].AsItems()) {
            if (raised == 1) unit["f"] = Json::List({0, 0, 0, 0, 0, 0, 0, 1});
            units.Add(unit);
        }
        Change({{"battle", {{"battle", {{"units", units}}}}}});
        const Json last = End("won");
        EXPECT_EQ(Claim()["claim"].Has("xpbNoDeath"), raised == 0);
        Close(last);
    }
}

TEST_F(Fighting, APackFromALevelOrAnAreaIsOpenedOnceAndItsCardsAreShown) {
    // The server gets its own copy of the world in the test's folder, so the files can be altered
    // without touching those of the project.
    World = Folder / "world";
    std::filesystem::copy(SOURCE_DIR "/localserver/world", World, std::filesystem::copy_options::recursive);
    // Replaces the first occurrence of a text in a file of the copied world. If the text is not
    // there, find returns npos and replace throws, so the test cannot run on with an unaltered
    // file.
    const auto change = [&](const char* file, const std::string& from, const std::string& to) {
        std::string text = *ReadFile(World / file);
        WriteFile(World / file, text.replace(text.find(from), from.size(), to));
    };
    const std::string pack = R"({ "t": "pack", "tt": "cp2" })";
    change("areas.json", R"({ "t": "gold", "v": 60 })", pack);
    WriteFile(World / "levels/6.1.json",
              R"({ "box": [0, 0, 9, 5], "start": ["1,1", "1,3", "1,5"], "tags": "test",
        "units": { "near": { "is": "ogre", "at": "8,1" } }, "won": [)" +
                  pack + "] }");
    // The files are altered before the restart, so the server begins with the new rewards.
    Restart();
    const auto win = [&](int wonBefore) {
        Change({{"areas", {{"6", {{"won", wonBefore}}}}}});
        Start();
        const Json last = Ann.OpenChest(Battle, End("won"));
        const Json shown = Claim()["claim"]["rws"];
        Close(last);
        return shown;
    };
    // Checks that each card shown was really added to the collection. The entry of the pack itself
    // is passed over because its record names no card.
    const auto expectOwned = [&](const Json& rewards) {
        for (const Json& reward : rewards.AsItems()) {
            if (reward["t"].Text() == "pack") continue;
            const std::string card = Fields(reward["d"].Text()).at(0);
            EXPECT_GT(Profile()["cards"][card].At(0).Int(), 0) << card;
        }
    };
    constexpr std::size_t InPack = 3;
    // The first victory is level 1, whose reward is the pack; the second, with three levels won,
    // finishes the area and pays the area's rewards. Declarators are evaluated from left to right,
    // so the battles run in this order.
    const Json ofLevel = win(0), ofArea = win(3)["area"];
    EXPECT_EQ(ofLevel["std"].Size() + ofLevel["res"].Size(), InPack) << ofLevel.Print();
    expectOwned(ofLevel["std"]);
    // An area shows the pack beside its contents, so there are 1 + 3 + 1 = 5 entries. The level
    // showed just the three cards.
    EXPECT_EQ(ofArea.Size(), 2 + InPack) << "the pack, its cards, and the area's card: " << ofArea.Print();
    expectOwned(ofArea);
    EXPECT_EQ(win(0).Print(), "{}") << "it was won before";
}

TEST_F(Fighting, AStoryThatBeginsAnewGivesNoOrdinaryCardTwice) {
    // The first round is an ordinary victory, and the story is reset after it. The second wins the
    // same level again: gold is still paid, but the reset must not be a way to collect the cards a
    // second time.
    for (const bool isAnew : {false, true}) {
        Start();
        const Json last = End("won");
        const Json won = Claim()["claim"]["rws"];
        EXPECT_GT(won["main"]["v"].Int(), 0);
        EXPECT_NE(won.Has("std") || won.Has("res"), isAnew) << won.Print();
        Close(last);
        Ann.Play("profile", {{"type", "resetStory"}});
    }
}

TEST_F(Fighting, BattlesWithALastRoundShowWhichTurnItIs) {
    // Round is the one in which the turn is ended, and Told is the announcement expected from the
    // reply. It is empty where no last round exists.
    struct Limit {
        const char *Area, *Challenge, *Told;
        int Won, Round;
    };
    Enrich(Ann.UserID);
    // The reply announces the round that follows. Ending round 11 tells "Turn 12 of 12", and
    // ending round 12 tells that the challenge is lost. In area 4 the limit belongs to the level
    // itself, so it is shown without a challenge.
    for (const Limit& limit :
         {Limit{"6", "swift", "Turn 2 of 12", 0, 1}, Limit{"6", "swift", "Turn 12 of 12", 0, 11},
          Limit{"6", "swift", "Turn 13: challenge lost", 0, 12}, Limit{"6", "unhurt", "", 0, 1},
          Limit{"4", "", "Turn 2 of 5", 1, 1}}) {
        Change({{"areas", {{limit.Area, {{"open", 1}, {"done", 1}, {"won", limit.Won}}}}}});
        Battle = Ann.Play("newgame",
                          {{"area", limit.Area}, {"deckID", "1"}, {"chl", limit.Challenge}})["game"]["ID"]
                     .Text();
        // A round consists of two turns, the player's and the opponent's, counted from 0. Round 12
        // therefore begins at turn 2 * 11 = 22.
        Change({{"battle", {{"battle", {{"turn", 2 * (limit.Round - 1)}}}}}});
        std::string told;
        // Texts are appended and not replaced, so an announcement made twice in one reply would
        // fail the comparison.
        for (const Json& action : Act({{"t", "eti"}})["actions"].AsItems())
            if (const std::string text = action["ams"].At(0).Text(); text.starts_with("Turn ")) told += text;
        EXPECT_EQ(told, limit.Told) << limit.Area << limit.Challenge << limit.Round;
        Ann.Play("cancelgame", {{"gameid", Battle}});
    }
}

TEST_F(Fighting, ALostChallengeIsAnnouncedOnceAndAtOnce) {
    Enrich(Ann.UserID);
    // Brings the battle to the point where the challenge is lost with the next end of turn: a hero
    // falls, or the turn is set to 22, the player's turn in round 12, after which round 13 is too
    // late.
    const auto lose = [&](const std::string& challenge) {
        if (challenge == "unhurt") return Fell(Ann.UserID, 1);
        Change({{"battle", {{"battle", {{"turn", 22}}}}}});
    };
    for (const auto& [challenge, told] : {std::pair("swift", "Turn 13: challenge lost"),
                                          std::pair("unhurt", "A hero has fallen: challenge lost")}) {
        Change({{"areas", {{"6", {{"open", 1}, {"done", 1}, {"won", 0}}}}}});
        Start({{"chl", challenge}});
        lose(challenge);
        // The first end of turn must tell of the loss, and the second must not repeat it although
        // the reason still holds.
        EXPECT_NE(Act({{"t", "eti"}}).Print().find(told), std::string::npos);
        EXPECT_EQ(Act({{"t", "eti"}}).Print().find("challenge lost"), std::string::npos) << challenge;
        Ann.Play("cancelgame", {{"gameid", Battle}});
    }
}

TEST_F(Fighting, TheChallengeGoesOnWhenTheHeroesWereBroughtBack) {
    Enrich(Ann.UserID);
    Change({{"areas", {{"5", {{"open", 1}, {"done", 1}, {"won", 0}}}}}});
    Battle = Ann.Play("newgame", {{"area", "5"}, {"deckID", "1"}, {"chl", "unhurt"}})["game"]["ID"].Text();
    const auto tells = [](const Json& reply, const char* text) {
        return reply.Print().find(text) != std::string::npos;
    };
    // One fallen hero loses the challenge. When all three have fallen the player is asked whether
    // they shall rise, and that answer must also take back the loss, up to the end of the battle.
    Fell(Ann.UserID, 1);
    EXPECT_TRUE(tells(Act({{"t", "eti"}}), "A hero has fallen: challenge lost"));
    Change({{"battle", {{"battle", {{"player", {{"hand", Json::List()}}}}}}}});  // no cards to discard
    Fell(Ann.UserID, 3);
    const Json asked = Act({{"t", "eti"}});
    const Json& question = asked["actions"].At(asked["actions"].Size() - 1);
    ASSERT_EQ(question["t"].Text(), "res");
    const Json risen = Act({{"t", "res"}, {"blockid", question["bid"].Text()}, {"res", "1"}});
    EXPECT_TRUE(tells(risen, "All stand again: the challenge goes on")) << risen.Print();
    EXPECT_NE(End("won")["next"]["chl"].Text(), "lost");
}

TEST_F(Fighting, NightIsAnnouncedBeforeItTakesLife) {
    Enrich(Ann.UserID);
    // Each pair is a round and the announcement expected when its turn ends. The warning comes
    // once, three rounds before the first loss of life, and the loss grows from 2 in round 13 to 6
    // in round 15.
    for (const auto& [round, text] :
         {std::pair(9, ""),
          {10, "It gets dark. After 3 more turns the night takes life from everybody."},
          {11, ""},
          {13, "The night takes 2 life from everybody."},
          {15, "The night takes 6 life from everybody."}}) {
        Start();
        Change({{"battle", {{"battle", {{"turn", 2 * (round - 1)}}}}}});
        std::string told;
        bool isHurt = false;
        for (const Json& action : Act({{"t", "eti"}})["actions"].AsItems()) {
            // Damage from before the announcement belongs to the fight and is forgotten here. The
            // line below still counts damage in the same action and in those after it, which is
            // what the night takes.
            if (const std::string rule = action["ams"].At(0).Text(); rule.find("night") != std::string::npos)
                told = rule, isHurt = false;
            isHurt = isHurt || action.Has("dmg");
        }
        EXPECT_EQ(told, text) << round;
        EXPECT_EQ(isHurt, round >= 13) << round;
        Ann.Play("cancelgame", {{"gameid", Battle}});
    }
}

TEST_F(Fighting, EachStarOfRenownUpgradesASkill) {
    // Level 15 gives the hero three skills, so three stars are the case in which all of them are
    // upgraded.
    for (const int stars : {0, 2, 3}) {
        Change({{"heroes", {{"11", {{"level", 15}, {"renown", stars}}}}}});
        const Json game = Start()["game"];
        EXPECT_EQ(Fields(game["hs"].At(0).Text()).at(8), std::to_string(stars));
        int upgraded = 0;
        const Json piles = Profile()["battle"]["battle"]["player"];
        // A skill may have been dealt already, so both piles are searched. The first entry of a
        // card's second list is 1 when it is upgraded, and the sum is the number of upgraded
        // cards.
        for (const char* pile : {"hand", "deck"})
            for (const Json& card : piles[pile].AsItems()) upgraded += int(card.At(1).At(0).Int());
        EXPECT_EQ(upgraded, stars);
        Ann.Play("cancelgame", {{"gameid", Battle}});
    }
}

TEST_F(Fighting, AnOrderAfterTheTimeIsUpLosesTheBattle) {
    Enrich(Ann.UserID);
    // Begins the gauntlet anew for each of the three cases. The area is set back first, because
    // the earlier cases have already played there.
    const auto start = [&] {
        Change({{"areas", {{"8", {{"open", 1}, {"won", 5}}}}}});
        Battle = Ann.Play("newgame", {{"area", "8"}, {"deckID", "1"}})["game"]["ID"].Text();
    };
    // Asks for the remaining time without giving an order, so aCount is 0. The reply holds the
    // seconds left in xp, or noExpire, or the actions of the end when the time has just run out.
    const auto ask = [&] {
        return Ann.Play("actions", {{"tryExpire", "1"}, {"gameid", Battle}, {"aCount", "0"}});
    };
    start();
    EXPECT_GT(ask()["xp"].Int(), 1790);
    Control("clock", {{"seconds", 1801}});
    // The order arrives too late. Its own effect is cancelled in the client first, and then the
    // battle ends. A later question about the time finds nothing left to expire.
    const Json actions = Act({{"t", "eti"}})["actions"];
    EXPECT_TRUE(actions.At(0).Has("cancelCurrentAction"));
    const Json last = actions.At(actions.Size() - 1);
    EXPECT_EQ(last["title"].Text(), "expire");
    EXPECT_EQ(ask()["noExpire"].Int(), 1);
    Close(last);

    start();
    // Here the question itself discovers that the time is up and ends the battle. The end is saved
    // as an open question, so the client can still confirm it.
    Control("clock", {{"seconds", 1801}});
    EXPECT_EQ(ask()["actions"].At(0)["t"].Text(), "x") << "an order may wait for its reply";
    EXPECT_EQ(Profile()["battle"]["scene"]["question"]["t"].Text(), "egf");
    Ann.Play("cancelgame", {{"gameid", Battle}});

    start();
    Fell(Ann.UserID, 3);
    // The offer to raise the heroes is open when the time runs out. The answer must end the battle
    // without taking gems, so they are read just before it and compared afterwards.
    const Json told = Act({{"t", "eti"}})["actions"], rising = told.At(told.Size() - 1);
    ASSERT_EQ(rising["t"].Text(), "res");
    Control("clock", {{"seconds", 1801}});
    const Json gems = Profile()["gems"];
    const Json end = Act({{"t", "res"}, {"blockid", rising["bid"].Text()}, {"res", "1"}})["actions"];
    EXPECT_EQ(end.At(end.Size() - 1)["title"].Text(), "expire");
    EXPECT_EQ(Profile()["gems"].Text(), gems.Text()) << "nobody pays for a battle that is over";
}

TEST_F(Fighting, ABattleWhoseTimeRunsOutInTheMenuIsLost) {
    Enrich(Ann.UserID);
    const Values other{{"area", "2"}, {"deckID", "1"}};
    // The ways by which a player away from the board can meet the end of his time. Each Look sends
    // its requests and returns the reply that has to contain the message.
    const struct {
        const char* Name;
        std::function<Json()> Look;
    } ways[]{{"he begins another one", [&] { return Ann.Play("newgame", other); }},
             {"he starts the game", [&] { return Ann.Play("fullinfo"); }},
             {"he stays in the menu", [&] {
                  // Directly after the time is up the menu stays silent, so that a board still
                  // open can fetch the end itself. After another minute the menu tells it.
                  EXPECT_EQ(Ann.Play("infoRefresh")["msgs"].Size(), 0u) << "the board may still ask";
                  Control("clock", {{"seconds", 60}});
                  return Ann.Play("infoRefresh");
              }}};
    for (const auto& way : ways) {
        SCOPED_TRACE(way.Name);
        Change({{"areas", {{"8", {{"open", 1}, {"won", 5}}}, {"2", {{"open", 1}}}}}});
        Battle = Ann.Play("newgame", {{"area", "8"}, {"deckID", "1"}})["game"]["ID"].Text();
        // Before the time is up the gauntlet blocks other areas, which shows that it is the expiry
        // that makes room.
        EXPECT_EQ(Ann.Play("newgame", other)["errorTitle"].Text(), "Unfinished battle");
        Control("clock", {{"seconds", 1801}});
        const std::string reply = way.Look().Print();
        EXPECT_NE(reply.find("Time's up!"), std::string::npos) << reply;
        // The old battle must be gone, but beginning another one may already have put a new battle
        // in its place. If there is none, the other area must be open now.
        EXPECT_NE(Profile()["battle"]["occasion"]["battle"].Text(), Battle);
        if (Profile()["battle"].IsNull()) {
            EXPECT_TRUE(Ann.Play("newgame", other).Has("game"));
        }
        // Whether the new battle came from the request or from the check above, it has the next
        // number. Giving it up lets the next way begin without a battle.
        Ann.Play("cancelgame", {{"gameid", std::to_string(std::stoi(Battle) + 1)}});
    }
}

TEST_F(Fighting, ABattlesTimeStandsStillWhileTheServerIsClosed) {
    Enrich(Ann.UserID);
    Change({{"areas", {{"8", {{"open", 1}, {"won", 5}}}}}});
    Battle = Ann.Play("newgame", {{"area", "8"}, {"deckID", "1"}})["game"]["ID"].Text();
    // Of 1800 seconds, 100 are played. The 2000 seconds of the closure must not count, so 1700
    // remain. If the second notice began the closure anew, the first 1000 seconds would be lost
    // and about 700 would remain.
    Control("clock", {{"seconds", 100}});
    Control("maintenance", {{"text", "closed"}});
    Control("clock", {{"seconds", 1000}});
    Control("maintenance", {{"text", "still closed"}});
    Control("clock", {{"seconds", 1000}});
    Control("maintenance");
    const Json left = Ann.Play("actions", {{"tryExpire", "1"}, {"gameid", Battle}, {"aCount", "0"}});
    // The real clock runs on during the requests, hence the tolerance of five seconds.
    EXPECT_NEAR(double(left["xp"].Int()), 1700, 5);
}

TEST_F(Fighting, ABattleBegunWithAnOlderCardListLoadsWithTheNewOne) {
    Start();
    const Json opening = Ann.Play("gamedata", {{"gameid", Battle}})["game"]["ca"];
    // Marks the battle as begun with another card list. The opening actions can then not be sent
    // as they were, but the hand must still arrive, so the player can go on.
    Change({{"battle", {{"cards", "older"}}}});
    const Json load = Ann.Play("gamedata", {{"gameid", Battle}});
    EXPECT_NE(load["game"]["ca"].Print(), opening.Print()) << "it tells of cards as they were";
    EXPECT_GT(load["user"]["cs"].Size(), 0u);
}

TEST_F(Fighting, ATesterKillsAllAndWinsAGauntlet) {
    Enrich(Ann.UserID);
    Change({{"notes", {{"tester", 1}}}, {"areas", {{"8", {{"open", 1}, {"won", 5}}}}}});
    // The client is told here that the account may use the orders for testers.
    EXPECT_EQ(Ann.Play("fullinfo")["test"].Int(), 1);
    Battle = Ann.Play("newgame", {{"area", "8"}, {"deckID", "1"}})["game"]["ID"].Text();
    // The reply must begin with the tester's order itself and go on to the end of the battle. One
    // order has to be enough, although a gauntlet sends more than one wave.
    const Json actions = Act({{"t", "tm"}, {"testAction", "killAll"}})["actions"];
    EXPECT_EQ(actions.At(0)["t"].Text(), "tm");
    EXPECT_EQ(actions.At(actions.Size() - 1)["t"].Text(), "egf");
    const Json waves = Claim()["claim"]["plg"]["WV"];
    EXPECT_GT(waves["score"].Int(), 100);
    EXPECT_GT(waves["rank"].Int(), 1) << "some villagers have stood more waves";
}

TEST_F(Fighting, ARaidMeetsTheDefendersOfAKeep) {
    Player ben(Running, "ben's phone");
    ben.SignUp("Ben");
    Enrich(ben.UserID);
    const Json grown{{"level", 4}}, company{{"11", grown}, {"12", grown}, {"13", grown}};
    // A keep has to be looked for before it can be raided, so the search comes first each time.
    // The type decides between a raid that counts and a mere test, and Battle follows whichever
    // was begun.
    const auto raid = [&](const char* type, const std::string& userID) {
        Ann.Play("war", {{"type", "find"}});
        const Json reply = Ann.Play("war", {{"type", type}, {"userID", userID}, {"deckID", "1"}});
        Battle = reply["game"]["ID"].Text();
        return reply;
    };
    // Change works on Ann's profile only, so Ben's heroes are raised by a direct request. Ann's
    // are still beginners at this point, and both types of raid are refused.
    Control("profile", {{"uid", ben.UserID}, {"heroes", company}});
    for (const char* type : {"start", "startTest"})
        EXPECT_EQ(raid(type, ben.UserID)["errorTitle"].Text(), "Not yet") << "a beginner knows of no war";
    Change({{"heroes", company}});
    Json before = Profile();
    // She tries her own keep, which is allowed as a test but refused as a real raid further down.
    EXPECT_EQ(raid("startTest", Ann.UserID)["game"]["tg"].Int(), 1);
    EXPECT_EQ(End("won")["testGame"].Int(), 1);
    Json after = Profile();
    // The profile before and after is compared as text. The notes are taken out of both, as they
    // change with any battle.
    for (Json* profile : {&before, &after}) profile->Remove("notes");  // the notes count battles
    EXPECT_EQ(after.Print(), before.Print()) << "a test leaves no trace";
    raid("startTest", Ann.UserID);
    EXPECT_GT(Ann.Play("cancelgame", {{"gameid", Battle}})["campaign"]["cards"].Size(), 0u)
        << "his client has taken away what he drank";

    EXPECT_EQ(raid("start", Ann.UserID)["loadGameError"].Int(), 1);
    const Json game = raid("start", ben.UserID)["game"];
    EXPECT_EQ(game["ty"].Text(), "v");
    EXPECT_EQ(Fields(game["us"].At(1).Text()).at(1), ben.UserID);
    // One hero of Ann's, Ben's three and a guard make five units.
    EXPECT_EQ(game["hs"].Size(), 5u) << "three heroes and a guard wait for Aldwen";
    const Json defender = game["ca"].At(0)["oppos"].At(0);
    EXPECT_EQ(defender["heroIDs"].Size(), 3u);
    EXPECT_EQ(defender["warCards"].Size(), 4u);
    // Counts how often a card lies in play. A record there begins with a pair whose second entry
    // is the card's number.
    const auto countInPlay = [&](int card) {
        const Json inPlay = Profile()["battle"]["battle"]["play"];
        return std::ranges::count_if(inPlay.AsItems(),
                                     [&](const Json& one) { return one.At(0).At(1).Int() == card; });
    };
    constexpr int Banner = 521, Bell = 531;
    EXPECT_EQ(countInPlay(Banner), 4) << "it helps the guard, too";
    EXPECT_EQ(countInPlay(Bell), 4);
    std::size_t lost = 0;
    // The changes of cards are nested in the actions, and those of type "dc" list what was
    // discarded. Four copies of the bell are in play, yet together they cost the player one card,
    // and none is left afterwards.
    for (const Json& element : Act({{"t", "eti"}})["actions"].AsItems())
        for (const Json& change : element["ccs"].AsItems())
            if (change["t"].Text() == "dc") lost += change["cs"].Size();
    EXPECT_EQ(lost, 1u) << "one card, however many defend the keep";
    EXPECT_EQ(countInPlay(Bell), 0);
    const Json last = End("won");
    EXPECT_EQ(Claim()["claim"]["next"]["action"].Text(), "war");
    EXPECT_EQ(Close(last)["campaign"]["wGameID"].Int(), 0);
}

// A board with a case for each refusal: Aldwen (1,1) has an enemy beside him, Ivo cannot move, Ysolde has
// fallen, and a slinger stands behind a row of trees. In the second round there is a question with an answer
// that costs more gold than the player has.
const Json Ground = Json::Parse(R"({
  "box": [0, 0, 9, 5], "start": ["1,1", "1,3", "1,5"], "top": [114, 128, 153, 131, 3], "tags": "test",
  "os": ["5,0|tree|1,6|1|0|0"],
  "units": { "near": { "is": "ogre", "name": "Near", "at": "2,1", "stays": 1 },
             "far": { "is": "slinger", "name": "Far", "at": "8,1", "stays": 1 },
             "friend": { "is": "goblin", "name": "Friend", "at": "1,2", "side": "ally" },
             "other": { "is": "goblin", "name": "Other", "at": "2,2", "side": "none" } },
  "scenes": [{ "when": "start", "do": [{ "give": "Dig In", "for": 2, "to": "ivo" }, { "damage": 99, "to": "ysolde" },
                                  { "damage": 1, "to": "aldwen" }] },
             { "when": "turn 2", "do": [
               { "t": "nd", "asks": { "hid": "friend" }, "lt": "Pay?", "opt": [
                 { "id": 1, "t": "Yes.", "d": 1, "ci": ["GLD:>=:9999"], "do": [] },
                 { "id": 2, "t": "No.", "do": [] }] }] }] })");

// Runs the first level of area 6 on a small board made for refusals. The world is copied and
// altered before the restart, and only then does the battle begin. Load keeps the opening reply,
// from which Unit and Card translate names and numbers into the IDs of this battle.
class Refusing : public Fighting {
  protected:
    Refusing() {
        World = Folder / "world";
        std::filesystem::copy(SOURCE_DIR "/localserver/world", World,
                              std::filesystem::copy_options::recursive);
        WriteFile(World / "levels/6.1.json", Ground.Print());
        Restart();
        Enrich(Ann.UserID);
        // The worn gear is taken off before the start, so that it cannot change what the heroes
        // are able to do on this board.
        Change({{"decks", {{"1", {{"worn", Json::List()}}}}}});
        Load = Start();
    }
    // The name is field 9 of a unit's record and its ID is field 0. If nobody has the name, the
    // returned text is no valid ID and shows the cause when the order fails.
    std::string Unit(const std::string& name) const {
        for (const Json& record : Load["game"]["hs"].AsItems())
            if (Fields(record.Text()).at(9) == name) return Fields(record.Text()).at(0);
        return "nobody is called " + name;
    }
    // Finds a card of the first hand by its number and returns its ID. Of several copies the first
    // is taken. Cards drawn later are unknown here, since Load is not renewed.
    std::string Card(const std::string& number) const {
        for (const Json& record : Load["user"]["cs"].AsItems())
            if (Fields(record.Text()).at(1) == number) return Fields(record.Text()).at(0);
        return "not in the hand: " + number;
    }
    // Expects that the order is refused for this reason, and changes nothing.
    void Expect(const std::string& reason, const Values& action) {
        // The file is read right before the order and compared right after it. Comparing inside
        // EXPECT_TRUE keeps a failure short, as EXPECT_EQ would print both files.
        const std::string before = FileOf(Ann.UserID);
        const Json reply = Act(action);
        EXPECT_EQ(reply["errortext"].Text(), reason) << reply.Print();
        EXPECT_TRUE(FileOf(Ann.UserID) == before) << reason;
    }

    Json Load{};
};

TEST_F(Fighting, AScenesCardIsGivenOnceButGoldAndBoughtCardsEachTime) {
    World = Folder / "world";
    std::filesystem::copy(SOURCE_DIR "/localserver/world", World, std::filesystem::copy_options::recursive);
    // The first action gives a card and gold, and the second gives a card marked as bought. All
    // happens at the start of the battle, so nothing has to be won.
    WriteFile(World / "levels/6.1.json",
              R"({ "box": [0, 0, 9, 5], "start": ["1,1", "1,3", "1,5"], "tags": "test",
        "units": { "near": { "is": "ogre", "at": "8,1" } },
        "scenes": [{ "when": "start", "if": "aldwen", "do": [{ "get": [{ "t": "card", "id": 165 }, { "t": "gold", "v": 60 }] },
                                             { "get": [{ "t": "card", "id": 222 }], "bought": 1 }] }] })");
    Restart();
    const auto has = [&](const char* card) { return Profile()["cards"][card].At(0).Int(); };
    // Gives the battle up each time and sets the area back to its first level. Card 165 stays at
    // one copy, card 222 has as many copies as there were walks, and each walk adds 60 gold.
    for (int walk = 1; walk <= 2; ++walk) {
        const auto gold = Profile()["gold"].Int();
        Start();
        EXPECT_EQ(has("165"), 1);
        EXPECT_EQ(has("222"), walk);
        EXPECT_EQ(Profile()["gold"].Int(), gold + 60);
        Ann.Play("cancelgame", {{"gameid", Battle}});
        Change({{"areas", {{"6", {{"open", 1}, {"done", 1}, {"won", 0}}}}}});
    }
}

TEST_F(Refusing, ARefusedOrderChangesNothing) {
    // The IDs are read once and stay valid for the whole test. Since a refusal changes nothing,
    // the orders up to the first accepted one all meet the same board and need no new start.
    const std::string aldwen = Unit("Aldwen"), ysolde = Unit("Ysolde Marsh"), ivo = Unit("Ivo of the Kiln"),
                      near = Unit("Near"), far = Unit("Far"), comrade = Unit("Friend"), other = Unit("Other");
    const auto move = [](const std::string& who, const char* from, const char* to, const char* steps) {
        return Values{{"t", "mv"}, {"hid", who}, {"sp", from}, {"ep", to}, {"moves", steps}};
    };
    const auto strike = [](const std::string& who, const char* how, const std::string& target) {
        return Values{{"t", "atk"}, {"hid", who}, {"at", how}, {"tid", target}};
    };
    const auto play = [](const std::string& who, const std::string& card, const Values& more = {}) {
        Values values{{"t", "plc"}, {"hid", who}, {"cid", card}};
        values.insert(values.end(), more.begin(), more.end());
        return values;
    };

    // Each of these orders breaks one rule. The start and the end that the client names are both
    // compared with the board and with the steps, so a client whose board is out of date is
    // refused instead of moving the wrong way.
    Expect("This is not your hero", move(near, "2,1", "3,1", "5"));
    Expect("Hero is dead", move(ysolde, "1,3", "2,3", "5"));
    Expect("Hero cannot move", move(ivo, "1,5", "2,5", "5"));
    Expect("There is no such step", move(aldwen, "1,1", "0,1", "9"));
    Expect("Something is in the way", move(aldwen, "1,1", "2,1", "5"));
    Expect("This is too far", move(aldwen, "1,1", "4,3", "7555111"));
    Expect("This hero is no longer there.", move(aldwen, "0,0", "0,1", "1"));
    Expect("These steps do not lead there", move(aldwen, "1,1", "0,0", "3"));

    // The same target is refused for two reasons: Aldwen does not stand beside it, and the trees
    // hide it from Ivo.
    Expect("Target is not adjacent", strike(aldwen, "m", far));
    Expect("Out of range or out of sight", strike(ivo, "r", far));
    Expect("This is not an enemy", strike(aldwen, "m", comrade));
    Expect("This is not an enemy", strike(aldwen, "m", other));
    // No unit has the ID 77. Further down the same number names a potion.
    Expect("There is no target to attack", strike(aldwen, "m", "77"));

    Expect("This card is not in your hand", play(aldwen, "10999"));
    Expect("Card is Priest only", play(aldwen, Card("131"), {{"tid", aldwen}}));
    Expect("Not enough mana", play(aldwen, Card("114")));
    Expect("Hero is dead", play(ysolde, Card("3")));
    Expect("Hero cannot play cards", play(comrade, Card("3")));
    Expect("This tile is taken", play(ivo, Card("128"), {{"tpos", "1,2"}}));
    // The card costs one other card. Choosing none, the card being played or the same card twice
    // is each not one valid choice.
    for (const std::string& discards : {std::string(), Card("153"), Card("3") + "," + Card("3")})
        Expect("Choose 1 card to discard", play(aldwen, Card("153"), {{"dc", discards}}));
    // Discarding without need is refused too. The error code is checked separately, because it
    // tells the client that its board does not match the server's.
    Expect("Choose 0 cards to discard", {{"t", "eti"}, {"dc", Card("3")}});
    EXPECT_EQ(Act({{"t", "eti"}, {"dc", Card("3")}})["error"].Text(), "GAMESYNC") << "from another board";

    Expect("The server does not understand this order.", {{"t", "dance"}});
    Expect("Only testers can do this.", {{"t", "tm"}, {"testAction", "killAll"}});
    Expect("This question is no longer open.", {{"t", "nd"}, {"blockid", "7"}, {"oc", "1"}});
    // Written out by hand because Act can send a single order only. Two ends of turn in one
    // request must be refused before the first is carried out.
    Values two{{"gameid", Battle}, {"A0t", "eti"}, {"A1t", "eti"}, {"aCount", "2"}};
    EXPECT_EQ(Ann.Play("actions", two)["errortext"].Text(), "One order at a time.");

    // From here on some orders succeed and change the board. The attack and the potion have to be
    // accepted once, so that their repetition meets the limit of the turn.
    EXPECT_TRUE(Act(strike(aldwen, "m", near)).Has("actions"));
    Expect("No attacks left", strike(aldwen, "m", near));
    EXPECT_TRUE(Act(play(aldwen, "77", {{"tid", aldwen}})).Has("actions"));
    Expect("This hero has used a potion this turn", play(aldwen, "77", {{"tid", aldwen}}));
    // An odd turn is the opponent's. It is set back to 0 afterwards, so that the next end of turn
    // leads into the second round and to its question.
    Change({{"battle", {{"battle", {{"turn", 1}}}}}});
    Expect("It is not your turn.", {{"t", "eti"}});
    Change({{"battle", {{"battle", {{"turn", 0}}}}}});

    const Json actions = Act({{"t", "eti"}})["actions"];
    const std::string question = actions.At(actions.Size() - 1)["bid"].Text();
    const auto answer = [&](const char* option) {
        return Values{{"t", "nd"}, {"blockid", question}, {"oc", option}};
    };
    Expect("Answer the open question first.", {{"t", "eti"}});
    // The first answer costs 9999 gold, which the player does not have, and a third one does not
    // exist. The question stays open after both refusals, so the second answer can still be given.
    Expect("You cannot do that now.", answer("1"));
    Expect("This was not offered.", answer("3"));
    const std::string first = Act(answer("2"))["actions"].Print();
    // The question is already answered, but the same answer under the same bid must return the
    // stored reply and not an error. The journal notes exactly one repetition, so the refusals
    // before it were not taken for any.
    EXPECT_EQ(Act(answer("2"))["actions"].Print(), first) << "a repeated answer gets the first reply";
    EXPECT_EQ(Control("journal")["repetitions"].Size(), 1u);
}

}  // namespace
