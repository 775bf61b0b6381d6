#include "ActionTest.h"
#include "battle/board/PathData.h"
#include "battle/board/PlayerOrders.h"
#include "state/player/GameOptions.h"

// Moves and attacks: the player's own, and those that the server tells.
class OrdersTest : public ActionTest {
  protected:
    const Coordinate Start{2, 2};

    void Move(const Coordinate& tile) {
        const auto paths = Board->PathFinding->GetValidMoveNodes(Hero(1), Hero(1).Pos(), 9, false);
        Hero(1).OrderMove(*paths->GetNode(tile));
    }
    std::string SentValues(std::initializer_list<const char*> keys) const {
        std::string values;
        for (const char* key : keys)
            values += Connector->Sent.back()->QueryValues().Get(std::string("A0") + key) + " ";
        return values;
    }
    bool IsReady() const { return !Board->PerformingActions() && !Board->SendingActions(); }
};

// ---- moves ------------------------------------------------------------------------------------------------

TEST_F(OrdersTest, AnOwnMoveIsMadeAtOnce) {
    Move({4, 3});
    EXPECT_EQ(Hero(1).Pos(), Coordinate(4, 3));
    EXPECT_EQ(SentValues({"t", "hid", "sp", "ep"}), "mv 1 2,2 4,3 ");
    const std::string steps = Connector->Sent.back()->QueryValues().Get("A0moves");
    Frames(5);
    EXPECT_FALSE(IsReady()) << "it has not been confirmed";
    Answer(R"({"actions":[{"t":"mv","a":"1|)" + steps + R"(|7","p":"4,3","hsm":[{"id":1,"ml":1}]}]})");
    Wait([&] { return IsReady(); });
    EXPECT_EQ(Hero(1).Pos(), Coordinate(4, 3));
    EXPECT_EQ(Hero(1).Facing, 7);
    EXPECT_EQ(Hero(1).MovesLeft(), 1);
}

TEST_F(OrdersTest, ARefusedMoveIsTakenBackWhereverHeIs) {
    const int32_t facing = Hero(1).Facing;
    const std::string before = Board->DescribeState().Readable;
    for (const int frames : {0, 1, 20}) {
        Move({3, 2});
        Frames(frames);
        Answer(R"({"error":"7","errorShow":1})");
        EXPECT_EQ(Hero(1).Facing, facing);
        EXPECT_EQ(Board->DescribeState().Readable, before) << "after " << frames << " frames";
        EXPECT_EQ(Shown(), "failed: Combat Action Failed\n");
        EXPECT_TRUE(IsReady());
    }
}

TEST_F(OrdersTest, AMoveEndsWhereTheServerSays) {
    struct Case {
        const char *Element, *Pos;
        int32_t Facing;
    };
    const int32_t before = Hero(11).Facing;
    ExpectedLog::AllowExceptions(2);  // of a way that is none
    for (const Case& way : {
             Case{R"("a":"11|77|5","p":"7,3")", "7,3", 5}, Case{R"("a":"11|77","p":"7,3")", "7,3", 7},
             Case{R"("a":"11|77|-1")", "7,3", 7},
             Case{R"("a":"11|77|3","p":"7,5")", "7,5", 3},  // he has gone it before
             Case{R"("a":"11|7,3|-1")", "7,3", 7},          // by the way that is found
             Case{R"("a":"11|5,7|-1")", "5,7", before},     // no way: straight there
             Case{R"("a":"11|79|5")", "7,5", before},       // no direction
             Case{R"("a":"77|77|5")", "7,5", before},       // nobody
         }) {
        for (const bool skipped : {false, true}) {
            SCOPED_TRACE(fmt::format("{} skipped {}", way.Element, skipped));
            Load(Recorded("skirmish")["load"]);
            const std::string element = std::string(R"({"t":"mv","sk":1,)") + way.Element + "}";
            if (skipped)
                Skip(element);
            else
                Play(element);
            EXPECT_EQ(Hero(11).Pos().ToString(), way.Pos);
            EXPECT_EQ(Hero(11).Facing, way.Facing);
        }
    }
}

TEST_F(OrdersTest, WhoIsNotSeenIsThereAtOnce) {
    Hero(11).Host().SetActive(false);
    EXPECT_LT(Play(R"({"t":"mv","a":"11|77|5"})"), 0.5);
    EXPECT_EQ(Hero(11).Pos(), Coordinate(7, 3));
    Story.ShowBlackInstant();
    EXPECT_LT(Play(R"({"t":"mv","a":"12|55|5"})"), 0.5);
    EXPECT_EQ(Hero(12).Pos(), Coordinate(7, 7));
}

// ---- attacks ----------------------------------------------------------------------------------------------

TEST_F(OrdersTest, AnOwnAttackHitsWithWhatTheServerSays) {
    Hero(1).OrderAttack(AttackType::Melee, Hero(11), {});
    EXPECT_EQ(SentValues({"t", "hid", "at", "tid", "tpos"}), "atk 1 m 11 7,5 ");
    Frames(20);
    EXPECT_EQ(Hero(11).Life(), 25);
    Answer(R"({"actions":[{"t":"atk","hid":1,"ar":[{"ID":11,"fd":6}],"d":9,"at":"m","pos":"7,5",
               "hsm":[{"id":1,"al":0}]}]})");
    Wait([&] { return IsReady(); });
    EXPECT_EQ(Hero(11).Life(), 19);
    EXPECT_EQ(Hero(1).AttacksLeft(), 0);
    EXPECT_EQ(Shown(), "hit 11 by 6\n");
}

TEST_F(OrdersTest, ARefusedAttackStrikesNobody) {
    const std::string before = Board->DescribeState().Readable;
    for (const int frames : {0, 3, 20}) {
        Hero(2).OrderAttack(AttackType::Range, Hero(11), Coordinate(7, 5));
        Frames(frames);
        Answer(R"({"error":"7","errorShow":1})");
        EXPECT_TRUE(IsReady());
        Frames(20);
        EXPECT_EQ(Board->DescribeState().Readable, before);
    }
}
