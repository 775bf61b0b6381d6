/*
 * Puts a LevelCamera over the test board and checks when BoardView moves it, how near it comes,
 * and where the numbers of a hero are drawn. A test places the camera and the figures, asks the
 * view for something, lets frames run until the motion has ended, and compares the camera's place
 * or the screen points of what must be visible. The outcome depends on state that the tests change
 * on purpose: a drag by the player, the turn and state of Game, the lives of heroes, and the
 * screen areas that the current BattlePanel covers.
 */
#include "BoardTest.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/HeroHud.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "foundation/look/GameConfig.h"
#include "state/player/GameOptions.h"

namespace {

// Which reasons move the camera, and when the camera stays where it is.
class BoardViewTest : public BoardTest {
  protected:
    using Reason = BoardView::Reason;

    void SetUp() override {
        BoardTest::SetUp();
        // The screen points and rectangles in the tests count on a picture of 1280 by 720, with y
        // growing upwards.
        engine::Screen::Set({1280, 720}, 320);
        auto objects = engine::Build(engine::ParseNode(
            "<scene><use template=\"battle/scene/camera/LevelCamera\"/></scene>", "test.xml"));
        // Fetched before the next line, which moves the objects away.
        Camera = objects[0]->Get<LevelCamera>();
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        Camera->SetCameraZone({0, 0, 0}, {60, 60}, true);
        Board->CameraTarget = Camera;
        Frames(2);
    }
    void Drag() {
        // Each event is stepped and shown to the view by itself, so the view sees the press before
        // the move.
        const auto hold = [&](glm::vec2 at, engine::InputEvent::Kind what) {
            engine::Input::Feed({.What = what, .Position = at});
            engine::Input::Step();
            Board->View.DoHoldDown();
        };
        hold({640, 360}, engine::InputEvent::Kind::Press);
        // The finger goes 200 pixels down from the middle of the screen, and from then on the view
        // counts as chosen by the player.
        hold({640, 160}, engine::InputEvent::Kind::Move);
        Board->View.StopHoldDown();
    }
    // Whether the camera moves for this reason. The callback must come even if it does not move.
    bool Moves(Reason why) {
        // Each check starts at the origin with a goal 30 units away, so one case does not profit
        // from the motion of the last.
        Camera->SetPosition({0, 0, 0});
        int arrived = 0;
        Board->View.GoTo(why, {30, 0, 0}, [&] { ++arrived; });
        Frames(60);
        // Exactly one call: the callback may be neither lost nor repeated.
        EXPECT_EQ(arrived, 1);
        return glm::distance(Place(), glm::vec3(0)) > 1;
    }
    glm::vec3 Place() const { return Camera->Host().Transform().Position(); }

    engine::Ref<LevelCamera> Camera{};
};

TEST_F(BoardViewTest, OnlySomeReasonsMoveAViewThatThePlayerOrTheStoryHasChosen) {
    // MovesPlayers tells whether the reason moves a view that the player has dragged, MovesStorys
    // whether it moves one that a story holds. OrdersAwaited, for example, gives way to the player
    // but not to the story, and Speech does the reverse.
    const struct {
        Reason Why;
        bool MovesPlayers, MovesStorys;
    } cases[]{{Reason::BattleBegins, true, true},   {Reason::TurnBegins, true, true},
              {Reason::OrdersAwaited, false, true}, {Reason::HeroChosen, false, true},
              {Reason::CardAimed, true, true},      {Reason::Lesson, true, true},
              {Reason::Question, true, false},      {Reason::Speech, true, false},
              {Reason::Action, true, true},         {Reason::ActionGoesOn, true, false},
              {Reason::Newcomer, true, false},      {Reason::Story, true, true}};
    for (const auto& one : cases) EXPECT_TRUE(Moves(one.Why)) << static_cast<int>(one.Why);
    Drag();
    // One drag serves the whole loop: reasons that do move the camera, such as TurnBegins, do not
    // end the player's choice, for OrdersAwaited right after it must still leave the view alone.
    for (const auto& one : cases) EXPECT_EQ(Moves(one.Why), one.MovesPlayers) << static_cast<int>(one.Why);
    // The higher turn number alone ends the player's choice; nothing else is reset.
    Game->Turn += 2;
    for (const auto& one : cases) EXPECT_TRUE(Moves(one.Why)) << "his view was for one turn";
    // From here the story holds the camera, which takes both the Story state and the fixedCam
    // option in this test.
    Game->State = GameState::Story;
    Game->Options.Set("fixedCam", "");
    for (const auto& one : cases) EXPECT_EQ(Moves(one.Why), one.MovesStorys) << static_cast<int>(one.Why);
}

TEST_F(BoardViewTest, ADraggedViewMovesOnlyIfTheChosenHeroIsOutOfSight) {
    GameHero& archer = AddHero(1, 55, {1, 1});
    AddHero(2, 900, {9, 6});
    const auto put = [&](GameHero& hero) {
        // Sets the figure itself onto its tile, so that tile and place in the world agree from the
        // start.
        hero.Host().Transform().SetPosition(Board->TilePosition(hero.Pos()));
    };
    for (GameHero* hero : Board->GetHeroes()) put(*hero);
    archer.Select();
    Drag();
    const glm::vec3 there = Board->TilePosition(archer.Pos());
    // First the camera stands right at the archer and must stay there. Then it stands 40 units to
    // the side and must move, dragged or not. Either way his tile has to lie within the picture at
    // the end.
    for (const auto& [from, moves] : {std::pair(there, false), {there + glm::vec3(40, 0, 0), true}}) {
        Camera->SetPosition(from);
        Board->View.ShowReach(Reason::HeroChosen);
        Frames(60);
        EXPECT_EQ(glm::distance(Place(), from) > 1, moves);
        const glm::vec2 seen = Camera->GameCam->WorldToScreen(there);
        EXPECT_TRUE((engine::Rect{{0, 0}, {1280, 720}}.Contains(seen)));
    }
}

TEST_F(BoardViewTest, TheViewStaysWhileAllUnitsOfAnActionAreVisible) {
    struct Hand : BattlePanel {
        // The second pair is a size: the cards cover x from 300 to 980 and y from 0 to 240, at the
        // lower edge.
        const engine::Rect Cards{{300, 0}, {680, 240}};
        std::vector<engine::Rect> Covered() const override { return {Cards}; }
    } hand;
    BattlePanel::Use(&hand);
    // Rests means that both places are visible already, so the camera has no reason to move.
    const struct {
        const char* Where;
        glm::vec3 Actor, Other;
        bool Rests;
    } cases[]{{"in sight", {-4, 0, 2}, {4, 0, 2}, true},
              {"beside the picture", {4, 0, 2}, {24, 0, 2}, false},
              {"behind the hand", {0, 0, -6}, {2, 0, 2}, false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Where);
        Camera->SetPosition({0, 0, 0});
        int shown = 0;
        Board->View.ShowDeed({one.Actor, one.Other}, [&] { ++shown; });
        // If the view can rest, the callback comes within the call itself. Otherwise it waits for
        // the camera, and after the frames below the count is 1 in both cases.
        EXPECT_EQ(shown, one.Rests);
        Frames(60);
        EXPECT_EQ(shown, 1);
        EXPECT_EQ(glm::distance(Place(), glm::vec3(0)) < 0.1F, one.Rests);
        for (const glm::vec3& place : {one.Actor, one.Other}) {
            const glm::vec2 seen = Camera->GameCam->WorldToScreen(place);
            // It is not enough to be within the picture: neither place may lie under the cards.
            EXPECT_TRUE((engine::Rect{{0, 0}, {1280, 720}}.Contains(seen)) && !hand.Cards.Contains(seen));
        }
    }
    // The panel is a local variable and must be forgotten before it goes out of scope.
    BattlePanel::Forget(hand);
}

// Moves a figure, with the numbers over its head, up the screen and out at its top edge.
TEST_F(BoardViewTest, NumbersAboveTheScreenMoveDownIntoIt) {
    struct Goal : BattlePanel {  // a panel at the upper edge, right of the figure
        const engine::Rect Place{{700, 640}, {300, 80}};
        std::vector<engine::Rect> Covered() const override { return {Place}; }
    } goal;
    BattlePanel::Use(&goal);
    GameHero& foe = AddHero(2, 900, {2, 1});
    engine::Object& anchor = engine::Object::Create("Anchor");
    auto& numbers = engine::Object::Create("Numbers", &anchor).Add<HeroHud>();
    numbers.Init(foe);
    // The usual place of the numbers, kept before any frame can shift them.
    const glm::vec3 overHead = numbers.Host().Transform().LocalPosition();
    const auto height = [&](const engine::Object& object) {
        return Camera->GameCam->WorldToScreen(object.Transform().Position()).y;
    };
    Camera->SetPosition({0, 0, 0});
    // The first value is the screen height of the figure's feet. At 400 the numbers fit over the
    // head and stay there. At 700 they would leave the picture and must come down below 720. At
    // 1500 the figure itself is far outside, so the numbers keep their usual place and are not
    // seen.
    for (const auto& [feet, isShown] : {std::pair(400.F, true), {700.F, true}, {1500.F, false}}) {
        SCOPED_TRACE(feet);
        const glm::vec3 place = engine::GroundPoint(Camera->GameCam->ScreenRay({640, feet}));
        // The numbers hang on the anchor, not on the foe, so both have to go to the same place.
        for (engine::Object* object : {&anchor, &foe.Host()}) object->Transform().SetPosition(place);
        Frames(2);
        EXPECT_EQ(height(numbers.Host()) < 720, isShown);
        EXPECT_EQ(engine::IsSame(numbers.Host().Transform().LocalPosition(), overHead), feet != 700);
    }
    // At x 850 the figure is behind the panel, which covers x from 700 to 1000 and y from 640 to
    // 720. Staying below the screen's edge is no longer enough; the numbers must go below 640.
    const glm::vec3 place = engine::GroundPoint(Camera->GameCam->ScreenRay({850, 700}));
    for (engine::Object* object : {&anchor, &foe.Host()}) object->Transform().SetPosition(place);
    Frames(2);
    EXPECT_LT(height(numbers.Host()), goal.Place.Min.y) << "they are seen below the panel";
    BattlePanel::Forget(goal);
}

TEST_F(BoardViewTest, NumbersThatWouldCoverAFaceGoDownToTheFeet) {
    const auto add = [&](int32_t id, const Coordinate& tile) {
        GameHero& hero = AddHero(id, 55, tile);
        hero.Host().Transform().SetPosition(Board->TilePosition(tile));
        hero.SpeechTransform = engine::Object::Create("Head", &hero.Host());
        // The head is 2.2 above the feet, so numbers lower than 1 count as being at the feet in
        // isLow.
        hero.SpeechTransform->Transform().SetLocalPosition({0, 2.2F, 0});
        return engine::Ref(hero);
    };
    // Only the first hero has someone on the tile right behind him; the third stands two columns
    // away with nobody behind.
    const auto front = add(1, {4, 3}), behind = add(2, {4, 4}), beside = add(3, {6, 3});
    engine::Object::Create("Options").Add<GameOptions>();
    // isLow looks for a child with this same name under a hero.
    engine::Object::Create("Look").Add<GameConfig>().HeroHUDNumbers =
        engine::Object::Create("Numbers").Add<HeroHud>().Host();
    Camera->SetPosition(Board->TilePosition({4, 3}));
    const auto isLow = [](const engine::Ref<GameHero>& hero) {
        return hero->Host().Find("Numbers")->Transform().LocalPosition().y < 1;
    };
    // With life 10 the hero behind has a face to keep free, so the numbers of the one in front go
    // down. With life 0 they return to their place over the head.
    for (const int32_t life : {10, 0}) {
        behind->UpdateStat(Stat::Life, life);
        for (const auto& hero : {front, beside}) hero->UpdateHudColor(false);
        Frames(5);
        EXPECT_EQ(isLow(front), life > 0);
        EXPECT_FALSE(isLow(beside));
    }
}

TEST_F(BoardViewTest, AfterTheFirstTurnAUnitFarAheadDoesNotMakeTheOthersSmall) {
    engine::Object::Create("Options").Add<GameOptions>().ZoomMode = ZoomModeOption::Dynamic;
    engine::Object::Create("Look").Add<GameConfig>().DeviceScreenSize = GameConfig::ScreenSize::Small;
    // The zoom mode and the screen size are set first, so that the update can take them into
    // account.
    Camera->UpdateZoomLevel();
    // The player's hero has one foe on the next tile and another nine tiles ahead.
    for (const auto& [id, tile] : {std::pair(1, Coordinate(4, 0)), {2, {4, 1}}, {3, {4, 9}}}) {
        GameHero& unit = AddHero(id, id == 1 ? 55 : 900, tile);
        unit.Host().Transform().SetPosition(Board->TilePosition(tile));
        if (id == 1) unit.Select();
    }
    std::vector<float> distances;
    for (const int32_t turn : {0, 2}) {
        Game->Turn = turn;
        // Both passes begin over the same tile, with the same units; the turn number is what
        // changes between them.
        Camera->SetPosition(Board->TilePosition({4, 0}));
        Board->View.ShowReach(Reason::OrdersAwaited);
        Frames(60);
        // The distance from the lens to the point the camera rig stands on. A smaller value means
        // larger figures.
        distances.push_back(glm::distance(Camera->GameCam->Host().Transform().Position(), Place()));
    }
    // On turn 0 the far foe still counts, on turn 2 no longer, which must bring the camera more
    // than 3 units nearer.
    EXPECT_LT(distances[1], distances[0] - 3);
}

TEST_F(BoardViewTest, TheCameraComesNearerForTheFirstDeedOfTheOpponentsTurn) {
    engine::Object::Create("Options").Add<GameOptions>().ZoomMode = ZoomModeOption::Dynamic;
    engine::Object::Create("Look").Add<GameConfig>().DeviceScreenSize = GameConfig::ScreenSize::Small;
    Camera->UpdateZoomLevel();
    for (const auto& [id, tile] : {std::pair(1, Coordinate(4, 0)), {2, {4, 1}}, {3, {4, 9}}}) {
        GameHero& unit = AddHero(id, id == 1 ? 55 : 900, tile);
        unit.Host().Transform().SetPosition(Board->TilePosition(tile));
        if (id == 1) unit.Select();
    }
    const GameHero &hero = *Board->GetHero(1), &foe = *Board->GetHero(2);
    const auto distance = [&] {
        // Lets the motion end before measuring, so each call also spends 60 frames.
        Frames(60);
        return glm::distance(Camera->GameCam->Host().Transform().Position(), Place());
    };
    Camera->SetPosition(Board->TilePosition({4, 0}));
    Board->View.ShowReach(Reason::OrdersAwaited);
    const float far = distance();
    // With the far foe dead, just the two neighbours are left, and the wide view is no longer owed
    // to him.
    Board->GetHero(3)->UpdateStat(Stat::Life, 0);
    // A deed in the player's own turn leaves the distance about as it was. In the turn of user 900
    // the same deed must bring the camera more than 3 units nearer.
    for (const auto& [turn, user, comesNearer] : {std::tuple(0, 55, false), {1, 900, true}}) {
        Game->GoToNextTurn(turn, user);
        Board->View.ShowDeed({Board->View.PlaceOf(foe), Board->View.PlaceOf(hero)});
        EXPECT_EQ(distance() < far - 3, comesNearer) << turn;
    }
}

TEST_F(BoardViewTest, WhereAStoryHoldsTheCameraItGoesToTheMiddleOfADeed) {
    Game->State = GameState::Story;
    Game->Options.Set("fixedCam", "");
    GameHero& hero = AddHero(1, 900, {4, 1});
    hero.Host().Transform().SetPosition(Board->TilePosition({4, 1}));
    const glm::vec3 own = Board->TilePosition({4, 1}), other = own + glm::vec3(8, 0, 0), far(30, 0, 30);
    const auto ends = [&](glm::vec3 there) {
        Frames(90);
        EXPECT_LT(glm::distance(Place(), there), 0.5F);
        // Sends the camera away again, so that the next request has a way to go.
        Camera->SetPosition(far);
    };
    Camera->SetPosition(far);
    Board->View.ShowDeed({own, other, far});
    // The middle of the first two places is 4 units beside the hero. The third place, far off,
    // does not pull the camera towards it.
    ends((own + other) * 0.5F);
    Board->View.GoToActor(hero, {other}, [] {});
    // For an actor the camera goes to the actor himself, not to the middle between him and the
    // other place.
    ends(own);
}

}  // namespace
