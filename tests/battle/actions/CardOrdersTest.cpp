/*
 * Follows an order from the player's click to the server's answer and checks the hand, the heroes
 * and whose turn it is. An order is sent first and the board stays as it was; the actions in the
 * answer then make the change, while a refusal makes none. Other tests skip the order and play the
 * server's actions directly, as a live turn or as a replay. Answer() replies to a request, so the
 * order has to be sent before it.
 */
#include "ActionTest.h"
#include "battle/actions/orders/ActionPlayCard.h"
#include "battle/board/CardPlay.h"
#include "battle/board/PlayerOrders.h"
#include "state/battles/ServerGameUser.h"

// Played cards and ends of turn.
class CardOrdersTest : public ActionTest {
  protected:
    using Attack = ServerCard::AttackType;
    using Target = ServerCard::TargetType;

    // Both conditions are needed: once an order is answered, the actions of the answer still have
    // to play.
    bool IsReady() const { return !Board->PerformingActions() && !Board->Link.SendingActions(); }
    // The prefix "A0" belongs to the first action of a request, so this reads only that one.
    std::string SentValue(const char* key) const {
        return Connector->Sent.back()->QueryValues().Get(std::string("A0") + key);
    }
    std::string Hand() const {
        std::string ids;
        for (const auto& card : Board->Table.PlayerHand()) ids += std::to_string(card->CardID) + " ";
        return ids;
    }
    // The selected hero is the one who plays, so the selection must come first; the order then
    // carries hid=1.
    void PlayFirstCard() {
        Hero(1).Select();
        Board->Table.PlayCard(Board->Table.PlayerHand().front());
    }
    // Passes frames until the loading sign shows, 5 seconds at most. Returns the seconds.
    double SecondsToLoading() const {
        // One frame is a tenth of a second. If the sign never shows, the result is about 5, which
        // fails the caller's check instead of looping forever.
        double seconds = 0;
        for (; !Panel.Fader && seconds < 5; seconds += 0.1) Frames();
        return seconds;
    }

    // Card 111 as a JSON string with its quotes, ready to stand as the value of "c" or in a list.
    static constexpr const char* Bridge =
        R"("111|112|Hold the Bridge|a|a|ab|0|hold_the_bridge|1|1|1|f|No|0|Self|+3 armor.|55|ar=3|1|0|0|2|2|||strengthen|armored|0|0||0")";
    // "hp" is the power the hero has after the play, not the cost: the tests expect Power() to be
    // 5. A "thid" of -1 means no target.
    const std::string BridgePlayed =
        std::string(R"({"t":"plc","hid":1,"thid":-1,"hp":5,"c":)") + Bridge + "}";
};

// ---- cards ------------------------------------------------------------------------------------------------

TEST_F(CardOrdersTest, ACardTellsWhichChoiceIsMissing) {
    struct Case {
        Attack How;
        Target Whom;
        int32_t Discards;
        const char* Misses;  // what is missing (d: discards, h: hero, t: tile), first without a choice, then
                             // with an ally, an enemy, a tile, a discard
    };
    for (const Case& kind : {
             Case{Attack::No, Target::Self, 0, "- - - - -"},
             Case{Attack::Melee, Target::Self, 0, "h h - h h"},
             Case{Attack::RangeTile, Target::Self, 0, "t t t - t"},
             Case{Attack::No, Target::Ally, 0, "h - h h h"},
             Case{Attack::No, Target::AnyAdjacent, 0, "h - - h h"},
             Case{Attack::No, Target::Self, 2, "d d d d d"},
             Case{Attack::No, Target::Self, 1, "d d d d -"},
             Case{Attack::No, Target::Self, -1, "d d d d -"},
         }) {
        const auto card = std::make_shared<ServerCard>();
        card->Attack = kind.How;
        card->Target = kind.Whom;
        card->PlayDiscard = kind.Discards;
        std::string misses;
        for (int chosen = 0; chosen < 5; ++chosen) {
            // Each round needs a new play. If the enemy chosen in round 2 were still set in round
            // 3, the Melee row would read "h h - - -" instead of "h h - h h".
            CardPlay& play = *PlayerOrders::Instance().PlayCard(Hero(1), card);
            if (chosen == 1) play.SetReqTargetHero(&Hero(2));
            if (chosen == 2) play.SetReqTargetHero(&Hero(11));
            if (chosen == 3) play.SetReqTargetTile(Coordinate(3, 3));
            // One discard is enough for a PlayDiscard of 1 or -1, but not for 2, which still
            // misses "d".
            if (chosen == 4) play.SetReqDiscard(RecordList<ServerCard>{Board->Table.PlayerHand().front()});
            misses += misses.empty() ? "" : " ";
            // Only the first missing choice is noted, in the order discard, hero, tile, so a "d"
            // says nothing about the other two.
            misses += !play.PlayDiscardOk()      ? "d"
                      : !play.PlayTargetHeroOk() ? "h"
                      : !play.PlayTargetTileOk() ? "t"
                                                 : "-";
        }
        EXPECT_EQ(misses, kind.Misses) << fmt::format("{} {} {}", kind.How, kind.Whom, kind.Discards);
    }
}

TEST_F(CardOrdersTest, APlayedCardLeavesTheHandWhenTheServerConfirmsIt) {
    PlayFirstCard();
    EXPECT_EQ(SentValue("t") + SentValue("hid") + SentValue("cid") + SentValue("ct"), "plc1111Ability");
    EXPECT_NEAR(SecondsToLoading(), 1, 0.25);
    // The loading sign is up, yet card 111 is still in the hand, because no answer has come.
    EXPECT_EQ(Hand(), "111 112 113 114 115 ");
    Answer(R"({"actions":[)" + BridgePlayed + "]}");
    Wait([&] { return IsReady(); });
    EXPECT_EQ(Hand(), "112 113 114 115 ");
    EXPECT_EQ(Hero(1).Power(), 5);
    ASSERT_TRUE(Board->Table.GetCardInPlay(111));
    EXPECT_NE(Board->Log.GetLog().find("Hold the Bridge"), std::string::npos);
}

TEST_F(CardOrdersTest, ARefusedCardIsStillInTheHand) {
    const std::string before = Board->DescribeState().Readable;
    const int32_t power = Hero(1).Power();
    // The second round also sends discards, the two cards behind the played one. They too must be
    // back or untouched after the refusal.
    for (const int32_t discards : {0, 2}) {
        Board->Link.Forget();  // two refusals in a row would load the battle again
        Board->Table.PlayerHand().front()->PlayDiscard = discards;
        PlayFirstCard();
        Frames(5);
        EXPECT_EQ(SentValue("dc"), discards > 0 ? "112,113" : "");
        Answer(R"({"error":"7","errorShow":1})");
        EXPECT_EQ(Board->DescribeState().Readable, before);
        EXPECT_EQ(Hero(1).Power(), power);
        EXPECT_TRUE(IsReady());
    }
}

TEST_F(CardOrdersTest, ACardHasTheSameEffectHoweverItIsPlayed) {
    for (const int way : {0, 1, 2}) {
        SCOPED_TRACE(way);
        // Each way needs a fresh battle, since the one before has already taken card 111 out of
        // the hand.
        Load(Recorded("skirmish")["load"]);
        if (way == 0) Play(BridgePlayed);
        if (way == 1) Play(BridgePlayed, true);
        // substr(1) drops the opening brace, so that "dtn" can be put in front:
        // {"dtn":0,"t":"plc",...}.
        if (way == 2) Play(R"({"dtn":0,)" + BridgePlayed.substr(1));
        EXPECT_EQ(Hand(), "112 113 114 115 ");
        EXPECT_EQ(Hero(1).Power(), 5);
        EXPECT_TRUE(Board->Table.GetCardInPlay(111));
    }
    // The battle is not loaded again here, so card 111 is already in play. Two cards from the
    // start and this one make 3; a second copy would make 4.
    Play(BridgePlayed, true);
    EXPECT_EQ(Board->CardsInPlay().size(), 3u) << "a card lies there once";
}

TEST_F(CardOrdersTest, ACardWithoutATargetIsPlayedOnNobody) {
    // The element has no "thid", and reading it is enough to see the default. The cast to a
    // reference throws if the action is of another class.
    const auto played = Read(R"({"t":"plc","hid":1,"c":)" + std::string(Bridge) + "}");
    EXPECT_EQ(dynamic_cast<const ActionPlayCard&>(*played[0]).Play().TargetHeroID, -1);
}

TEST_F(CardOrdersTest, APotionIsUsedUpWhenItIsPlayedNotInAReplay) {
    const auto potion = std::make_shared<ServerCard>();
    potion->CardID = 77;
    potion->Number = 1;
    Campaign->Cards.Set(77, potion);
    const std::string drunk =
        R"({"t":"plc","hid":1,"thid":1,"i":1,"cid":77,"hp":9,"c":"77|77|Draught|c|c|he|0|draught|0|1|0|x|No|0|Ally|Heal.|55|||0|0|||||heal||0|0||0"})";
    // Number goes 1, 1, 0, 0 over the three plays: the replay leaves it alone, the live play takes
    // one, and the last play does not push it below zero.
    Play(drunk, true);
    EXPECT_EQ(potion->Number, 1) << "it was counted when the turn was played";
    Play(drunk);
    EXPECT_EQ(potion->Number, 0);
    Play(drunk);
    EXPECT_EQ(potion->Number, 0);
}

TEST_F(CardOrdersTest, AUsedUpPotionIsReportedAsUsedUp) {
    const auto potion = std::make_shared<ServerCard>(engine::Json::Parse(
        R"(["77|77|Draught|c|c|he|0|draught|0|1|0|x|No|0|Ally|Heal.|55|||0|0|||||heal||9|0||0"])")[0]);
    const auto why = [&] { return CardTable::Instance().WhyNoUse(Hero(1), *potion); };
    // The second round sends an empty list and expects no reason, so a new "spent" list has to
    // replace the former one, not add to it.
    for (const auto& [spent, reason] : {std::pair("[77]", "Draught is used up"), {"[]", ""}}) {
        Play(fmt::format(R"({{"t":"x","ugs":{{"55":"55|0|i|1|1|1|1|2|0|7"}},"spent":{}}})", spent));
        EXPECT_EQ(why(), reason);
    }
}

TEST_F(CardOrdersTest, AnAttackCardIsLoggedAndHits) {
    Play(
        R"({"t":"plc","hid":2,"thid":11,"i":1,"hp":4,"c":"150|105|Pin the Hem|a|a|ab|0|pin|0|2|1|a|Range|1|Enemy|Push.|55|||0|0|||||arrow||0|0||0"},
            {"t":"atk","hid":2,"ar":[{"ID":11,"fd":3}],"d":3,"at":"r","pos":"7,5"})");
    EXPECT_NE(Board->Log.GetLog().find("Pin the Hem"), std::string::npos);
    EXPECT_EQ(Hero(11).Life(), 22);
}

// ---- the end of the turn ----------------------------------------------------------------------------------

TEST_F(CardOrdersTest, TheTurnIsHandedOver) {
    Board->EndTurn();
    EXPECT_EQ(SentValue("t") + SentValue("gid"), "eti41");
    // The key is absent when nothing has to be discarded; the test of the hand limit below shows
    // it in use.
    EXPECT_FALSE(Connector->Sent.back()->QueryValues().Has("A0dc"));
    EXPECT_TRUE(Panel.Rotates);
    EXPECT_NEAR(SecondsToLoading(), 1.5, 0.25);
    // The new state comes from "etf": "nt" becomes Turn and "nau" becomes ActiveUserID.
    Answer(R"({"actions":[{"t":"eti","au":55},{"t":"etm","au":900},{"t":"etf","nt":2,"nau":900}]})");
    Wait([&] { return IsReady(); });
    EXPECT_EQ(Board->Game()->ActiveUserID, 900);
    EXPECT_EQ(Board->Game()->Turn, 2);
    // Drops the lines of the first handover, so that the last check sees only what the turn's
    // return shows.
    Shown();
    Play(R"({"t":"eti","au":900},{"t":"etm","au":55},{"t":"etf","nt":3,"nau":55})");
    EXPECT_FALSE(Panel.Rotates);
    EXPECT_EQ(Shown(), "Your\n<size=-30>Turn</size>\n");
}

TEST_F(CardOrdersTest, CardsAboveTheHandLimitAreDiscardedAtTheEndOfTheTurn) {
    // Five cards against a limit of 4 leave one too many, and the front card, 111, is the one sent
    // as "dc".
    Board->Game()->CurrentUser()->HandMaxSize = 4;
    const std::string before = Board->DescribeState().Readable;
    Hero(2).Select();
    // The refusal comes first because it must leave everything as it was; the same order can then
    // be given again and accepted.
    for (const bool refused : {true, false}) {
        Board->EndTurn();
        Frames(2);
        EXPECT_EQ(SentValue("dc"), "111");
        Frames(3);
        EXPECT_EQ(Board->DescribeState().Readable, before);
        Answer(refused ? R"({"error":"7","errorShow":1})"
                       : std::string(R"({"actions":[{"t":"eti","au":55,"dcc":[)") + Bridge + "]}]}");
        // Checked right after the answer: a refusal leaves nothing to play, while an accepted end
        // of turn still has its action running.
        EXPECT_EQ(IsReady(), refused);
        EXPECT_EQ(Panel.Rotates, !refused);
        EXPECT_EQ(GameUnit::SelectedHero(), refused ? &Hero(2) : nullptr);
        Wait([&] { return IsReady(); });
    }
    EXPECT_EQ(Hand(), "112 113 114 115 ");
}

TEST_F(CardOrdersTest, AReplayedTurnIsNotComparedWithTheServersBoard) {
    // The "sync" value does not match this board, so the live turn asks to load battle 41 again.
    // The replay plays the same element and shows nothing.
    const std::string turn = R"({"t":"etf","nt":2,"nau":900,"sync":"#00"})";
    Play(turn, true);
    EXPECT_EQ(Shown(), "");
    Play(turn);
    EXPECT_EQ(Shown(), "reload 41\n");
}
