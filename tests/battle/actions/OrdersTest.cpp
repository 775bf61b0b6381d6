/*
 * Checks how moves and attacks run between the client and the server. An own order starts at once
 * and is sent; the answer then confirms it, corrects its values, cancels it or refuses it. Orders
 * that the server sends for other units go through the same actions. OrdersTest looks at the
 * resulting state and at the values sent, while SeenOrdersTest makes heroes take their time and
 * adds a camera, to check what happens in the middle of an action.
 */
#include "ActionTest.h"
#include "battle/board/PathData.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"

// Moves and attacks: the player's own, and those that the server sends.
class OrdersTest : public ActionTest {
  protected:
    // The tile must be within reach, since its node is used without a check.
    void Move(const Coordinate& tile) {
        const auto paths = Board->PathFinding->GetValidMoveNodes(Hero(1), Hero(1).Pos(), 9, false);
        Hero(1).OrderMove(*paths->GetNode(tile));
    }
    // Each value is followed by a space, the last one too, which is why the expected texts end
    // with one.
    std::string SentValues(std::initializer_list<const char*> keys) const {
        std::string values;
        for (const char* key : keys)
            values += Connector->Sent.back()->QueryValues().Get(std::string("A0") + key) + " ";
        return values;
    }
    // Both are needed: an action may have finished while its answer is still awaited.
    bool IsReady() const { return !Board->PerformingActions() && !Board->Link.SendingActions(); }
};

// ---- moves ------------------------------------------------------------------------------------------------

TEST_F(OrdersTest, AnOwnMoveIsMadeAtOnce) {
    Move({4, 3});
    EXPECT_EQ(Hero(1).Pos(), Coordinate(4, 3));
    EXPECT_EQ(SentValues({"t", "hid", "sp", "ep"}), "mv 1 2,2 4,3 ");
    const std::string steps = Connector->Sent.back()->QueryValues().Get("A0moves");
    Frames(5);
    EXPECT_FALSE(IsReady()) << "it has not been confirmed";
    // The answer repeats the steps that were sent, so the client can know its own walk again. What
    // it adds is the final facing 7 and the one move left.
    Answer(R"({"actions":[{"t":"mv","a":"1|)" + steps + R"(|7","p":"4,3","hsm":[{"id":1,"ml":1}]}]})");
    Wait([&] { return IsReady(); });
    EXPECT_EQ(Hero(1).Pos(), Coordinate(4, 3));
    EXPECT_EQ(Hero(1).Facing, 7);
    EXPECT_EQ(Hero(1).MovesLeft(), 1);
}

TEST_F(OrdersTest, AnOwnWalkIsWalkedOnceEvenIfItsAnswerIsNotTheFirstAction) {
    Move({4, 3});
    const std::string steps = Connector->Sent.back()->QueryValues().Get("A0moves");
    // The walk comes second in the answer. It must still be recognised, or the hero would walk the
    // same steps again from his goal.
    Answer(R"({"actions":[{"t":"x"},{"t":"mv","a":"1|)" + steps + R"("}]})");
    Wait([&] { return IsReady(); });
    EXPECT_EQ(Hero(1).Pos(), Coordinate(4, 3));
}

TEST_F(OrdersTest, AWalkThatTheServerCancelsIsTakenBack) {
    const std::string before = Board->DescribeState().Readable;
    // Done twice, to show that a cancelled walk leaves nothing behind that would disturb the next
    // one.
    for (int time = 0; time < 2; ++time) {
        Move({4, 3});
        Answer(R"({"actions":[{"t":"x","cancelCurrentAction":1},{"t":"x"}]})");
        Wait([&] { return IsReady(); });
        EXPECT_EQ(Board->DescribeState().Readable, before);
    }
}

TEST_F(OrdersTest, AMoveEndsWhereTheServerSays) {
    struct Case {
        const char *Element, *Pos;
        int32_t Facing;
    };
    const int32_t before = Hero(11).Facing;
    ExpectedLog::AllowExceptions(2);  // one each time that the damaged path "79" is read
    // Unit 11 starts at 7,5, and a step in direction 7 lowers y by one, so "77" leads to 7,3. The
    // number after the path is the final facing; if it is missing or -1, he keeps the direction of
    // his last step.
    for (const Case& way : {
             Case{R"("a":"11|77|5","p":"7,3")", "7,3", 5}, Case{R"("a":"11|77","p":"7,3")", "7,3", 7},
             Case{R"("a":"11|77|-1")", "7,3", 7},
             Case{R"("a":"11|77|3","p":"7,5")", "7,5", 3},  // the path does not end at "p": no walk
             Case{R"("a":"11|7,4|-1")", "7,4", 7},          // along a path that the client finds
             Case{R"("a":"11|5,7|-1")", "5,7", before},     // no path: he is put there
             Case{R"("a":"11|79|5")", "7,5", before},       // no valid direction
             Case{R"("a":"77|77|5")", "7,5", before},       // an unknown unit
         }) {
        // A skipped move must end in the same place and facing as one that is played.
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

TEST_F(OrdersTest, AnInvisibleUnitIsAtItsGoalAtOnce) {
    // Nobody sees this unit walk, so no time is spent on it. Below, the black screen does the same
    // for a unit that is active.
    Hero(11).Host().SetActive(false);
    EXPECT_LT(Play(R"({"t":"mv","a":"11|77|5"})"), 0.5);
    EXPECT_EQ(Hero(11).Pos(), Coordinate(7, 3));
    Story.ShowBlackInstant();
    EXPECT_LT(Play(R"({"t":"mv","a":"12|55|5"})"), 0.5);
    EXPECT_EQ(Hero(12).Pos(), Coordinate(7, 7));
}

// ---- attacks ----------------------------------------------------------------------------------------------

TEST_F(OrdersTest, AnOwnAttackDoesTheDamageThatTheServerSends) {
    Hero(1).OrderAttack(AttackType::Melee, Hero(11), {});
    EXPECT_EQ(SentValues({"t", "hid", "at", "tid", "tpos"}), "atk 1 m 11 7,5 ");
    Frames(20);
    // The blow may already be seen, but no damage is done before the server has told how much.
    EXPECT_EQ(Hero(11).Life(), 25);
    Answer(R"({"actions":[{"t":"atk","hid":1,"ar":[{"ID":11,"fd":6}],"d":9,"at":"m","pos":"7,5",
               "al":0,"ml":1}]})");
    Wait([&] { return IsReady(); });
    // The life falls from 25 to 19 by the target's own "fd" of 6; the 9 in "d" is not what is
    // taken off.
    EXPECT_EQ(Hero(11).Life(), 19);
    EXPECT_EQ(Hero(1).AttacksLeft(), 0);
    EXPECT_EQ(Hero(1).MovesLeft(), 1);
    EXPECT_EQ(Shown(), "hit 11 by 6\n");

    // This attack has no "al" or "ml" of its own. The attacks left come from "hsm", and the moves
    // stay as they were.
    Play(R"({"t":"atk","hid":1,"ar":[{"ID":11,"fd":6}],"at":"m","pos":"7,5","hsm":[{"id":1,"al":2}]})");
    EXPECT_EQ(Hero(1).AttacksLeft(), 2);
    EXPECT_EQ(Hero(1).MovesLeft(), 1) << "this attack does not tell it";
}

// ---- on a visible board -----------------------------------------------------------------------------------

// The board is visible: heroes take their time and the camera follows. An awaited tap comes only when the
// test makes it.
class SeenOrdersTest : public OrdersTest {
  protected:
    // Keeps the tap instead of giving it, and reports as covered whatever area a test puts into
    // Hand.
    struct Untouched : Twins::Panel {
        int32_t ModalEnable(Callback tapped, float) override {
            Tapped = std::move(tapped);
            return 1;
        }
        std::vector<engine::Rect> Covered() const override { return Hand; }
        Callback Tapped{};
        std::vector<engine::Rect> Hand{};
    };

    void SetUp() override {
        OrdersTest::SetUp();
        Board->HeroesMove = true;
        Camera = &engine::Object::Create("Camera").Add<LevelCamera>();
        Board->CameraTarget = Camera;
        // Loaded again, now that movement and camera are set, so that the battle starts with both.
        Load(Recorded("skirmish")["load"]);
        Frames(2);
    }
    bool IsFollowed(int32_t hero) const { return Camera->TrackingTarget() == &Hero(hero).Host(); }
    // Counts the time until the loading sign appears. It stops at about 9 seconds, so the caller
    // has to check the result.
    double SecondsToLoading() const {
        double seconds = 0;
        for (; !Screen.Fader && seconds < 9; seconds += 0.1) Frames();
        return seconds;
    }

    Untouched Screen{};
    LevelCamera* Camera = nullptr;
};

TEST_F(SeenOrdersTest, ARefusedOrderIsUndoneAtAnyMoment) {
    const std::string before = Board->DescribeState().Readable;
    const int32_t facing = Hero(1).Facing;
    const glm::vec3 place = Hero(1).Host().Transform().Position();
    // The refusal comes before the first frame, twice on the way, and long after the walk or blow
    // has ended. The hero must be back in each case.
    for (const bool moves : {true, false})
        for (const int frames : {0, 4, 9, 60}) {
            SCOPED_TRACE(fmt::format("moves {}, after {} frames", moves, frames));
            Board->Link.Forget();  // two refusals in a row would load the battle again
            if (moves)
                Move({2, 6});
            else
                Hero(1).OrderAttack(AttackType::Melee, Hero(11), {});
            Frames(frames);
            Answer(R"({"error":"7","errorShow":1})");
            EXPECT_TRUE(IsReady());
            EXPECT_EQ(Shown(), "failed: Combat Action Failed\n");
            // Gives leftovers of the undone action time to show, such as a walk that still goes
            // on.
            Frames(40);
            EXPECT_EQ(Board->DescribeState().Readable, before);
            EXPECT_EQ(Hero(1).Facing, facing);
            EXPECT_EQ(Hero(1).Host().Transform().Position(), place);
        }
}

TEST_F(SeenOrdersTest, AFinishedMoveWithoutAnAnswerShowsTheLoadingSign) {
    Move({3, 2});
    // The sign must wait for the walk to end: one step takes more than half a second, and only
    // then is the missing answer noticed.
    const double walked = SecondsToLoading();
    EXPECT_GT(walked, 0.5);
    EXPECT_LT(walked, 1.2);
    Answer(R"({"actions":[{"t":"mv","a":"1|5|5","p":"3,2"}]})");
    EXPECT_FALSE(Screen.Fader);
}

TEST_F(SeenOrdersTest, InTheOpponentsTurnWhoActsAndWhomHeHitsIsMarkedUntilTheNextDeed) {
    const auto marked = [&] {
        std::string ids;
        for (const GameHero* hero : Board->GetHeroes())
            if (hero->IsInDeed()) ids += std::to_string(hero->HeroID) + " ";
        return ids;
    };
    const std::string hits =
        R"({"t":"atk","hid":11,"at":"m","pos":"7,4","ar":[{"ID":3,"fd":1},{"ID":1,"fd":1}]})";
    // User 55 is the player, in whose own turn nobody is marked. User 900 is the opponent.
    for (const int32_t user : {55, 900}) {
        SCOPED_TRACE(user);
        Board->Game()->ActiveUserID = user;
        Begin(hits);
        Frames(1);
        EXPECT_EQ(marked(), user == 900 ? "1 3 11 " : "");
        Wait([&] { return !Board->PerformingActions(); });
    }
    EXPECT_EQ(marked(), "1 3 11 ") << "the numbers of the damage are still rising";
    // The next deed clears the marks of the old one: 1 and 3 lose theirs, while 11 is marked again
    // as the one who acts.
    Begin(R"({"t":"mv","a":"11|777|7","p":"7,2","ct":"0"})");
    Frames(1);
    EXPECT_EQ(marked(), "11 ");
    Wait([&] { return !Board->PerformingActions(); });
    Frames(10);
    EXPECT_EQ(marked(), "");
}

TEST_F(SeenOrdersTest, AnEnemyWhomHisFriendHasJustHelpedCanBeStruckAtOnce) {
    engine::Object& tile = engine::Object::Create("Tile");
    tile.Add<OverlayTile>();
    // The template must be in place before the battle is loaded for its tiles to be made from it.
    Board->TileManager->TileTemplate = tile;
    Load(Recorded("skirmish")["load"]);
    GameHero &goblin = Hero(12), &striker = Hero(1);
    goblin.Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    goblin.Crosshair->Host().SetActive(false);
    // Puts the striker on the tile beside the goblin, so that he is within reach of a blow.
    striker.SkipMoveAndFace(goblin.Pos() - Coordinate(1, 0), 1);
    Board->Game()->ActiveUserID = 900;
    // The damage of -1 is the help: it marks the goblin in the opponent's turn. Then the turn
    // passes to the player while that mark is still there.
    Play(R"({"t":"atk","hid":11,"at":"m","ar":[{"ID":12,"fd":-1}]},{"t":"etf","nt":3,"nau":55})");
    ASSERT_TRUE(goblin.IsInDeed());
    striker.UpdateStat(Stat::AttacksLeft, 1);
    striker.Select();
    // The crosshair must show from the first frame on, also while the mark lasts, and stay when
    // the mark goes.
    for (int i = 0; i < 12; ++i, Frames()) EXPECT_TRUE(goblin.Crosshair->Host().IsActive()) << i;
    EXPECT_FALSE(goblin.IsInDeed());
}

TEST_F(SeenOrdersTest, ATapSpeedsUpOnlyTheAttackThatPlays) {
    const auto camera = engine::Copy(engine::Template("battle/scene/camera/LevelCamera")).Get<LevelCamera>();
    camera->SetCameraZone({0, 0, 0}, {30, 30}, true);
    Board->CameraTarget = camera;
    Board->Game()->ActiveUserID = 900;
    // The attack may end by itself or by its time limit of 0.3. Either way the clock must return
    // to normal speed, or the rest of the battle would run too fast.
    for (const char* end : {"", R"(,"dtn":0.3)"}) {
        SCOPED_TRACE(end);
        camera->SetPosition(Board->TilePosition({0, 20}));  // so that the camera has to move
        Begin(R"({"t":"atk","hid":11,"at":"m","pos":"7,4","ar":[{"ID":3,"fd":1}])" + std::string(end) + "}");
        Screen.Tapped();
        EXPECT_GT(engine::Clock::Speed(), 1);
        Wait([&] { return !Board->PerformingActions(); });
        EXPECT_EQ(engine::Clock::Speed(), 1);
    }
}

TEST_F(SeenOrdersTest, AttacksPushesAndSpeakersAreShownAboveTheHand) {
    engine::Screen::Set({960, 720}, 320);
    constexpr float HandTop = 300;
    // Screen heights grow upwards from the bottom edge, so a unit is above the hand if its height
    // is over 300.
    Screen.Hand = {{{200, 0}, {560, HandTop}}};
    const auto camera = engine::Copy(engine::Template("battle/scene/camera/LevelCamera")).Get<LevelCamera>();
    camera->SetCameraZone({0, 0, 0}, {30, 30}, true);
    Board->CameraTarget = camera;
    Board->Game()->ActiveUserID = 900;
    const auto height = [&](int32_t hero) {
        return camera->GameCam->WorldToScreen(Board->TilePosition(Hero(hero).Pos())).y;
    };
    // An attack, a push, a note and a spoken line: each must bring unit 11 into the free part of
    // the screen.
    for (const char* told :
         {R"({"t":"atk","hid":11,"at":"m","pos":"7,4","ar":[{"ID":3,"fd":1}]})",
          R"({"t":"x","fmv":[{"hid":11,"pos":"7,4"}]})", R"({"t":"nt","hid":11,"txt":"Two coins!","dtn":1})",
          R"({"t":"x","tlk":["11|Two coins!|D"]})"}) {
        SCOPED_TRACE(told);
        camera->SetPosition(Board->TilePosition({7, 4}) + glm::vec3(0, 0, 4.5F));
        // Makes sure that he starts behind the hand. Otherwise the check after the action would
        // prove nothing.
        EXPECT_LT(height(11), HandTop);
        Play(told);
        Frames(20);
        EXPECT_GT(height(11), HandTop);
    }
}

TEST_F(SeenOrdersTest, AllUnitsOfAWaveAreInViewTogether) {
    engine::Screen::Set({960, 720}, 320);
    const auto camera = engine::Copy(engine::Template("battle/scene/camera/LevelCamera")).Get<LevelCamera>();
    camera->SetCameraZone({0, 0, 0}, {30, 30}, true);
    camera->SetPosition(Board->TilePosition({0, 20}));
    Board->CameraTarget = camera;
    const std::string record = Recorded("skirmish")["load"]["game"]["hs"][4].ToCompact();
    const std::string tile = "|5,7|";
    std::string wave;
    for (const int y : {2, 5, 8}) {
        // Turns a recorded unit into a new one: the quote and the two digits of its ID are cut off
        // and replaced, so y = 2 gives the ID 32, and its tile 5,7 becomes 9,2.
        std::string one = fmt::format("\"3{}{}", y, record.substr(3));
        one.replace(one.find(tile), tile.size(), fmt::format("|9,{}|", y));
        wave += fmt::format(R"({}{{"t":"nspawn","gh":{},"cs":[]}})", wave.empty() ? "" : ",", one);
    }
    // The three arrive in one go. Following them singly could leave the first outside the view by
    // the time the last one is there.
    Play(wave);
    Frames(40);
    for (const int id : {32, 35, 38}) {
        const glm::vec2 seen = camera->GameCam->WorldToScreen(Hero(id).Host().Transform().Position());
        EXPECT_TRUE(seen.x > 0 && seen.x < 960 && seen.y > 0 && seen.y < 720) << id;
    }
}

TEST_F(SeenOrdersTest, TheCameraFollowsAWalkUntilItEnds) {
    // However the walk ends, the camera must let go of the unit, and he must stand at 7,2: three
    // steps up from 7,5.
    for (const char* end : {"arrives", "skipped", "in time", "tapped"}) {
        SCOPED_TRACE(end);
        const std::string_view how = end;
        Load(Recorded("skirmish")["load"]);
        Board->Game()->ActiveUserID = 900;
        Begin(std::string(R"({"t":"mv","a":"11|777|7","p":"7,2","sk":1)") +
              (how == "in time" ? R"(,"dtn":2})" : "}"));
        Wait([&] { return IsFollowed(11); });
        if (how == "skipped") Board->Queue.SkipActions();
        if (how == "tapped") Screen.Tapped();
        Wait([&] { return !Board->PerformingActions(); });
        EXPECT_FALSE(IsFollowed(11));
        // Time for anything that still runs after the action, which must not change where he
        // stands or looks.
        Frames(60);
        EXPECT_EQ(Hero(11).Pos(), Coordinate(7, 2));
        EXPECT_EQ(Hero(11).Facing, 7);
    }
}
