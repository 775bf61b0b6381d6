/*
 * Checks what a tap, a long press or a played card leads to: an order, a question, a log message
 * or nothing. Archer belongs to the player and is selected, Foe is an enemy next to him with a
 * crosshair, and Tile is the overlay tile that receives the gestures. Tap sends a gesture through
 * Board->Choice and answers the order at once, so that several gestures can follow each other in
 * one test. Card tests go through Board->Table.PlayCard and then give Choice a target or let the
 * panel choose.
 */
#include "BoardTest.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/authored/Loader.h"
#include "engine/core/Layers.h"
#include "engine/scene/MeshRenderer.h"
#include "net/boxes/NetBoxes.h"
#include "state/player/GameOptions.h"

// The orders that taps and long presses on shown tiles send.
class InputTest : public BoardTest {
  protected:
    using Action = OverlayTile::ClickAction;

    void SetUp() override {
        BoardTest::SetUp();
        Options = &engine::Object::Create("Options").Add<GameOptions>();
        Archer = &AddHero(1, 55, {1, 1});
        // One attack and 3 power let him act; a later test asks for a card that costs more than
        // this power.
        Archer->UpdateStat(Stat::AttacksLeft, 1);
        Archer->UpdateStat(Stat::Power, 3);
        Foe = &AddHero(2, 900, {2, 1});
        Foe->Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
        Archer->Select();
        Tile = &engine::Object::Create("Tile").Add<OverlayTile>();
        // Empties the log, so that a test sees only what it causes itself.
        Happened();
    }
    // The order that the tap has sent. Without an order: "handled" if the tile has taken the tap, else "".
    std::string Tap(Action action, GameUnit* unit, bool longClick) {
        Tile->Action2 = action;
        const size_t requests = Requests();
        const bool handled = Board->Choice.MoveOrAttackClicked(*Tile, unit, longClick);
        if (Requests() == requests) return handled ? "handled" : "";
        const auto& values = Connector->Sent.back()->QueryValues();
        const std::string order = values.Get("A0t") + " " + values.Get("A0p");
        // Without an answer the order would stay open and be in the way of the next tap. The
        // values have been copied into a string before this.
        Answer(R"({"actions":[{"t":"x"}]})");
        Frames(3);
        return order;
    }

    GameOptions* Options = nullptr;
    GameHero *Archer = nullptr, *Foe = nullptr;
    OverlayTile* Tile = nullptr;
};

TEST_F(InputTest, TheOptionDecidesWhichGestureAttacks) {
    const auto node = std::make_shared<PathNode>();
    // The tile's path node gives the destination, hence "mv 3,4" below.
    node->Pos = {3, 4};
    Tile->PathNode = node;
    // Moves and attacks by TargetTile go out on a short tap under both options. Only Melee and
    // Ranged change over to the long press when the option is Attack, and None sends nothing in
    // any case.
    const struct {
        Action Tap;
        bool OnFoe;
        std::string Short, Long;              // the orders of a tap and a long press, if the latter inspects
        std::string ShortAttack, LongAttack;  // the same, if a long press attacks
    } cases[]{{Action::Move, false, "mv 3,4", "", "mv 3,4", ""},
              {Action::Melee, true, "atk m2", "", "", "atk m2"},
              {Action::Ranged, true, "atk r2", "", "", "atk r2"},
              {Action::TargetTile, true, "atk r2", "", "atk r2", ""},
              {Action::None, true, "", "", "", ""}};
    for (const auto& tap : cases) {
        SCOPED_TRACE(engine::EnumName(tap.Tap));
        GameUnit* unit = tap.OnFoe ? Foe : nullptr;
        Options->Longpress = LongpressOption::Inspect;
        EXPECT_EQ(Tap(tap.Tap, unit, false), tap.Short);
        EXPECT_EQ(Tap(tap.Tap, unit, true), tap.Long);
        Options->Longpress = LongpressOption::Attack;
        EXPECT_EQ(Tap(tap.Tap, unit, false), tap.ShortAttack);
        EXPECT_EQ(Tap(tap.Tap, unit, true), tap.LongAttack);
    }
    Options->Longpress = LongpressOption::Inspect;
    Foe->Crosshair->Host().SetActive(false);
    // The same tap sent "atk r2" above. With the crosshair off, the tile does not even take the
    // tap.
    EXPECT_EQ(Tap(Action::Ranged, Foe, false), "") << "he is not marked";
    GameUnit::ClearSelection();
    EXPECT_EQ(Tap(Action::Move, nullptr, false), "");
}

TEST_F(InputTest, ATreeInFrontOfAUnitIsTransparent) {
    Board->CameraTarget =
        engine::Copy(engine::Template("battle/scene/camera/LevelCamera")).Get<LevelCamera>();
    const auto plant = [&](glm::vec3 place) -> engine::MeshRenderer& {
        engine::Object& tree = engine::Object::Create("Tree", Board->_obstacleContainer.Get());
        tree.Add<GameObstacle>();
        tree.Transform().SetPosition(place);
        // Tall enough to hide a unit that stands behind it.
        tree.Transform().SetLocalScale({1.5F, 6, 1.5F});
        auto& mesh = tree.Add<engine::MeshRenderer>();
        mesh.Mesh = engine::Mesh::Box();
        return mesh;
    };
    const glm::vec3 foe = Foe->Host().Transform().Position();
    // The camera looks along z, so the first tree stands between it and the foe and the second
    // stands beyond him.
    const engine::MeshRenderer &before = plant(foe - glm::vec3(0, 0, 2)),
                               &behind = plant(foe + glm::vec3(0, 0, 2));
    Frames(30);
    EXPECT_LT(before.Color.A, 0.5F);
    EXPECT_EQ(behind.Color.A, 1);
    // With nobody left behind it, the tree must become opaque again.
    Foe->Host().Transform().SetPosition({900, 0, 0});
    Frames(30);
    EXPECT_EQ(before.Color.A, 1);
}

TEST_F(InputTest, TheMarkOfAnEnemyBehindAFriendLiesOverBoth) {
    Board->CameraTarget =
        engine::Copy(engine::Template("battle/scene/camera/LevelCamera")).Get<LevelCamera>();
    // The layer is checked on a child of the crosshair, so a change has to reach the whole mark
    // and not just its root.
    const engine::Object& ring = engine::Object::Create("Ring", &Foe->Crosshair->Host());
    engine::Object& figure = engine::Object::Create("Figure", &Archer->Host());
    figure.Transform().SetLocalScale({1, 4, 1});
    figure.Add<engine::MeshRenderer>().Mesh = engine::Mesh::Box();
    const glm::vec3 foe = Foe->Host().Transform().Position();
    // At -2 the archer stands between the camera and the foe, and the mark has to be drawn over
    // the board. At 2 he stands behind the foe and the usual layer will do.
    for (const auto& [way, layer] : {std::pair(-2.F, "OverBoard"), {2.F, "BoardGUI"}}) {
        Archer->Host().Transform().SetPosition(foe + glm::vec3(0, 0, way));
        Frames(2);
        EXPECT_EQ(ring.Layer(), engine::Layers::Find(layer)) << way;
    }
}

TEST_F(InputTest, AMeleeAttackByARangedHeroIsConfirmedFirst) {
    struct Boxes : NetBoxes {
        std::function<void(bool)> Done{};
        std::string Text{};
        void ShowMessage(const Message& message) override {
            // The question is not answered here; the test keeps the callback and calls it when it
            // likes.
            Done = message.Done;
            // Keeps only the last line. Without a line break rfind returns npos, and npos + 1 is
            // 0, which keeps the whole text.
            Text = message.Text.substr(message.Text.rfind('\n') + 1);
        }
    } boxes;
    NetBoxes::Use(&boxes);
    Archer->UpdateStat(Stat::DamageMelee, 3);
    // The damage at a distance is what makes him a ranged hero, whose melee attack needs a
    // question.
    Archer->UpdateStat(Stat::DamageMissile, 5);
    // Meanwhile runs between the question and the answer. A changed selection does not matter,
    // because the attack belongs to the hero for whom it was asked, but a target that has moved
    // away or a destroyed attacker cancels it. The last case destroys Archer, so no case can
    // follow it.
    const struct {
        const char* Name;
        bool Accepts;
        std::function<void()> Meanwhile;
        std::string Ordered;
    } cases[]{{"yes", true, [] {}, "atk? "},
              {"no", false, [] {}, ""},
              {"another hero selected", true, [&] { Foe->Select(); }, "atk? "},
              {"the target has gone on", true,
               [&] {
                   Foe->SetPos({8, 8});
               },
               ""},
              {"the attacker is gone", true, [&] { engine::Destroy(Archer->Host()); }, ""}};
    const int32_t life = Foe->Life();
    // The range goes from one below Damage to one above, less the armor. Damage 3 gives 2 to 4,
    // and 0 to 2 against armor 2; armor 4 takes all of it. With damage 1 and no armor the lower
    // end is 1, not 0. The attack is said to kill only if the lower end is enough: 2 against 2
    // life, but not against 3.
    const struct {
        int32_t Damage, Crit, Armor, Left;
        const char* Told;
    } blows[]{
        {3, 0, 4, life, "This attack does no damage: the armor is too strong."},
        {3, 1, 4, life, "Only a critical hit does damage: the armor is too strong."},
        {3, 0, 2, life, "This attack does 0 to 2 damage. The target has {} life."},
        {3, 0, 0, 3, "This attack does 2 to 4 damage. The target has {} life."},
        {3, 0, 0, 2, "This attack kills the target."},
        {1, 0, 0, life, "This attack does 1 to 2 damage. The target has {} life."},
        {3, 1, 0, life, "This attack does 2 to 4 damage, more with a critical hit. The target has {} life."}};
    for (const auto& blow : blows) {
        Archer->UpdateStat(Stat::DamageMelee, blow.Damage);
        Archer->UpdateStat(Stat::Crit, blow.Crit);
        Foe->UpdateStat(Stat::ArmorMelee, blow.Armor);
        Foe->UpdateStat(Stat::Life, blow.Left);
        Archer->Select();
        // The question stays open here; the next tap simply asks again with the new numbers.
        Tap(Action::Melee, Foe, false);
        // The text is chosen at run time, hence fmt::runtime. Texts without braces ignore the
        // number.
        EXPECT_EQ(boxes.Text, fmt::format(fmt::runtime(blow.Told), blow.Left));
    }
    for (const auto& answer : cases) {
        SCOPED_TRACE(answer.Name);
        Archer->Select();
        EXPECT_EQ(Tap(Action::Melee, Foe, false), "handled");
        answer.Meanwhile();
        // Drops what has happened up to the question, so that the log below shows only the effect
        // of the answer.
        Happened();
        boxes.Done(answer.Accepts);
        EXPECT_EQ(Happened(), answer.Ordered);
        // Refused or cancelled attacks have sent nothing, so there is nothing to answer.
        if (Board->Link.SendingActions()) Answer(R"({"actions":[{"t":"x"}]})");
        Frames(3);
    }
    NetBoxes::Forget(boxes);
}

TEST_F(InputTest, ACardIsSentWhenItsDiscardAndItsTileAreChosen) {
    for (const int32_t id : {7, 8, 9}) Board->Table.AddCardToHand(MakeCard(id));
    const auto card = Board->Table.PlayerHand()[0];
    const auto sent = [&] { return Sent("A0t", "plc") != nullptr; };

    // The card needs two choices, a tile and one discard, and may go out only when it has both.
    card->Target = ServerCard::TargetType::Tile;
    card->PlayDiscard = 1;
    Board->Table.PlayCard(card);
    EXPECT_EQ(Board->CardBeingPlayed(), card);
    Frames(2);  // the screen chooses the first other card as the discard
    EXPECT_FALSE(Board->Choice.CardTargetTileClicked({3, 3}, true)) << "a tap confirms";
    EXPECT_FALSE(sent());
    EXPECT_TRUE(Board->Choice.CardTargetTileClicked({3, 3}, false));
    // No frame lies between the tap and this check: the last choice sends the card at once.
    EXPECT_TRUE(sent());
    EXPECT_FALSE(Board->Choice.IsPlayingCard());
}

TEST_F(InputTest, ACardThatCannotBePlayedAsksForNothing) {
    const auto card = MakeCard(7);
    Board->Table.AddCardToHand(card);
    // The hand holds only the card itself, which cannot be its own discard, so the play ends by
    // itself.
    card->PlayDiscard = 2;
    Board->Table.PlayCard(card);
    Frames(5);
    EXPECT_FALSE(Board->Choice.IsPlayingCard()) << "there is nothing to discard";

    card->PlayDiscard = 0;
    card->Target = ServerCard::TargetType::Enemy;
    Board->Table.PlayCard(card);
    // A tap that hits no hero is no target.
    EXPECT_FALSE(Board->Choice.CardTargetHeroClicked(nullptr, false));
    Board->Choice.PutCardsAway();
    // Foe would be a fitting target, but the card has been put away.
    EXPECT_FALSE(Board->Choice.CardTargetHeroClicked(Foe, false));

    // Archer has 3 power. The three attempts that follow fail for three different reasons, each
    // told in the log.
    card->Power = 9;
    Board->Table.PlayCard(card);
    EXPECT_TRUE(ExpectedLog::Has("Not enough power"));
    Foe->Select();
    Board->Table.PlayCard(card);
    EXPECT_TRUE(ExpectedLog::Has("Opponent hero selected"));
    GameUnit::ClearSelection();
    Board->Table.PlayCard(card);
    EXPECT_TRUE(ExpectedLog::Has("No hero selected"));
    EXPECT_FALSE(Board->Choice.IsPlayingCard());
    EXPECT_EQ(Sent("A0t", "plc"), nullptr);
}

TEST_F(InputTest, TheDisplayShowsACastBeforeTheCardIsSent) {
    // Records what it is asked to show. CastDisplayedCard returns true and keeps the callback, so
    // the test decides when the display is done.
    struct Display : Panel {
        bool CastDisplayedCard(const std::shared_ptr<ServerCard>&, bool complete, Callback done) override {
            Played += complete ? "cast " : "shown ";
            Gone = std::move(done);
            return true;
        }
        void DisplayDiscardCards(std::function<void(const Cards&)>, int32_t, const Cards&) override {
            Played += "discards ";
        }
        Callback Gone{};
    } display;
    BattlePanel::Use(&display);
    const auto card = MakeCard(7);
    Board->Table.PlayCard(card);
    Frames(1);
    EXPECT_EQ(Happened(), "cast ");
    // After one frame the cast is on display, but the request has not gone out yet.
    EXPECT_EQ(Sent("A0t", "plc"), nullptr);
    Frames(3);
    // The request does not wait for the display: Gone has not been called up to here.
    EXPECT_NE(Sent("A0t", "plc"), nullptr);
    Answer(R"({"actions":[{"t":"x"}]})");
    Frames(3);
    Happened();

    // With a discard still to be chosen the card is only "shown", and the choice of discards waits
    // until the display calls back.
    card->PlayDiscard = 1;
    Board->Table.PlayCard(card);
    Frames(5);
    EXPECT_EQ(Happened(), "shown ");
    display.Gone();
    EXPECT_EQ(Happened(), "discards ");
    Board->Choice.PutCardsAway();
    // The same callback, called after the card was put away, must not ask for discards again.
    display.Gone();
    EXPECT_EQ(Happened(), "");
    BattlePanel::Use(&Screen);
}
