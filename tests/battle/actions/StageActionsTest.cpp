/*
 * Plays or skips JSON elements that change the stage of a battle (obstacles, owners, level
 * objects, heroes, waits, camera) and compares the board with what they should leave behind. The
 * fixture builds a small level below the board's host, whose toggle and animated object the
 * elements address by key or by object name. Played and skipped elements have to end in the same
 * state, so one test runs its whole scene both ways. The timing tests rely on Play returning the
 * seconds that passed.
 */
#include "ActionTest.h"
#include "battle/scene/level/LevelTemplate.h"
#include "battle/scene/level/LevelTemplateModifierToggle.h"
#include "engine/animation/ClipPlayer.h"

class StageActionsTest : public ActionTest {
  protected:
    void SetUp() override {
        // Board is used from the next line on, so the base fixture has to be set up first.
        ActionTest::SetUp();
        engine::Object& model = engine::Object::Create("Model", &Board->Host());
        Board->GameBoard = model.Add<LevelTemplate>();
        Gate = &engine::Object::Create("Gate", &model);
        // An nlm element finds the toggle by this Index: key "gate" with val "1" switches Gate on.
        Gate->Add<LevelTemplateModifierToggle>().Index = "gate";
        Board->GameBoard->AnimationObjects.push_back(
            engine::Object::Create("Mill", &model).Add<engine::ClipPlayer>());
    }

    engine::Object* Gate = nullptr;
};

TEST_F(StageActionsTest, ASkippedStoryLeavesTheSameBoard) {
    for (const bool skips : {false, true}) {
        SCOPED_TRACE(skips);
        // Both passes use one board. A different owner in each, 55 and then 900, keeps the second
        // from passing on what the first left; for the same reason the obstacle, the gate and the
        // hidden heroes are set again below.
        const int32_t owner = skips ? 900 : 55;
        const auto tell = [&](const std::string& elements) {
            if (skips)
                Skip(elements);
            else
                Play(elements);
        };
        Board->Block({5, 5});
        Gate->SetActive(false);
        for (const int32_t id : {11, 12}) Hero(id).Hidden = true, Hero(id).Host().SetActive(false);
        Board->MoveGameUnit(Hero(11));
        tell(fmt::format(R"({{"t":"nobstr","sk":1,"pos":"5,5"}},{{"t":"no","sk":1,"hid":20,"o":{}}},
            {{"t":"nlm","sk":1,"key":"gate","val":"1"}},{{"t":"nshow","sk":1,"hids":[11]}})",
                         owner));
        EXPECT_FALSE(Board->GetObstacle({5, 5}));
        EXPECT_TRUE(Gate->IsActive());
        EXPECT_EQ(Hero(20).UserID, owner);
        EXPECT_TRUE(Hero(11).Host().IsActive());
        EXPECT_EQ(Board->GetGameUnitAtPos(Hero(11).Pos()), &Hero(11));
        EXPECT_FALSE(Hero(12).Host().IsActive());
        EXPECT_TRUE(Hero(11).CanBeTargetedBy(Hero(1), true));
        EXPECT_FALSE(Hero(12).CanBeTargetedBy(Hero(1), true)) << "nobody sees him";
        // Without a list of hids the element also shows hero 12, whom the first nshow left hidden.
        tell(R"({"t":"nshow","sk":1})");
        EXPECT_FALSE(Hero(12).Hidden);
    }
}

TEST_F(StageActionsTest, AHeroJoinsWithHisCards) {
    const size_t cards = Board->CardsInPlay().size();
    // The compact form keeps the JSON quotes. substr(3) cuts the opening quote and two more
    // characters, which the new id replaces; the closing quote stays, so the format string adds
    // none after it.
    const std::string record = Recorded("skirmish")["load"]["game"]["hs"][4].ToCompact();
    const auto spawn = [&](int32_t id) {
        return fmt::format(R"({{"t":"nspawn","sk":1,"gh":"{}{},"cs":["1{}|24|{}"]}})", id, record.substr(3),
                           id, id);
    };
    Play(spawn(31));
    Skip(spawn(32));
    EXPECT_EQ(Hero(31).Pos(), Coordinate(5, 7));
    EXPECT_EQ(Hero(32).Name, "Goblin");
    EXPECT_EQ(Board->CardsInPlay().size(), cards + 2);
}

TEST_F(StageActionsTest, AnActionLastsAsLongAsItsAnimationMessageOrWait) {
    struct Case {
        const char* Elements = "";
        double Seconds = 0;
    };
    // Mill is in AnimationObjects and Boat is not, so the order to Boat takes no time. A wait
    // without dtn also ends at once, while gm with dtn -1 still lasts 2 seconds.
    for (const auto& [elements, seconds] :
         {Case{R"({"t":"na","a":["Mill:turn","Mill:stop"]})", 2}, Case{R"({"t":"na","a":["Boat:sink"]})", 0},
          Case{R"({"t":"na"})", 0}, Case{R"({"t":"nw","dtn":3})", 3}, Case{R"({"t":"nw"})", 0},
          Case{R"({"t":"gm","dtn":-1})", 2}, Case{R"({"t":"nc","hid":[-1],"cmd":"idle=casual"})", 0},
          Case{R"({"t":"nc","hid":[99]})", 0}})
        EXPECT_NEAR(Play(elements), seconds, 0.25) << elements;
}

TEST_F(StageActionsTest, ACountdownStartsWhenTheServerSendsIt) {
    const auto actions = Read(R"({"t":"nblt","title":"Closed","time":60})");
    // The time counts from Read, not from the start of the action: 20 frames of 0.5 seconds use up
    // 10 of the 60, and 50 are shown.
    Frames(20, 0.5);
    Board->Queue.PerformActions(actions, {}, false);
    EXPECT_EQ(Shown(), "timer Closed 50\n");
    Wait([&] { return !Board->PerformingActions(); });
}

TEST_F(StageActionsTest, OfSkippedCameraMovesOnlyTheLastIsMade) {
    Skip(R"({"t":"ncam","sk":1,"p":"2,2"},{"t":"ncam","sk":1,"p":"CENTER"},{"t":"x"})");
    EXPECT_EQ(ExpectedLog::Count("FINAL CAM MOVE: A3: ClientAction"), 1);
    // A place that cannot be found must not hold up the queue.
    EXPECT_LT(Play(R"({"t":"ncam","p":"nowhere"})"), 1);
}
