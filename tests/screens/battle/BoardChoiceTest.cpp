/*
 * Drives the battle panel with simulated taps, long presses and button calls, and checks which
 * step Board->Choice is in, which hero is selected and which requests have gone out. The shared
 * setup puts an archer beside an enemy, deals three cards and selects the archer; single tests add
 * a camera, a second hero or path finding. Effects appear after some frames, so the tests
 * alternate input with Frames, and a request that was sent stays open until Answer supplies its
 * actions. Tests that loop over cases reuse one board, so each round has to end with the cards put
 * away and no request open.
 */
#include "PanelTest.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "battle/scene/tiles/PathFinding.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "gui/buttons/GUIButton.h"
#include "state/player/GameOptions.h"

#include <set>

// What taps choose while cards lie over the board, and how these cards are put away again.
class BoardChoiceTest : public PanelTest {
  protected:
    using Step = BoardChoice::Step;

    // The heroes stand on neighbouring tiles, {1, 1} and {2, 1}, so the archer can strike without
    // a walk. The tile template is set before Init, which lays out the 5 x 5 field from {0, 0} to
    // {4, 4}. The archer is selected last, when cards, tiles and panel are in place.
    void SetUp() override {
        PanelTest::SetUp();
        Archer = &AddHero(1, 55, {1, 1});
        Archer->IsPlayerCharacter = true;
        Archer->UpdateStat(Stat::AttacksLeft, 1);
        Archer->UpdateStat(Stat::Power, 3);
        Foe = &AddHero(2, 900, {2, 1});
        Foe->Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
        for (const int32_t id : {12, 13, 14}) Board->Table.AddCardToHand(MakeCard(id));
        // The tests change this card and then tap the first one in the panel's list, so both lists
        // have to begin with the same card.
        Card = Board->Table.PlayerHand().front();
        Board->Host().Add<engine::BoxCollider>();
        Board->TileManager->TileTemplate = *Tile;
        Board->TileManager->Init({{0, 0}, {4, 4}}, 5, 5, Board->_gameUnitsMap, Board->_obstacles);
        Show();
        Archer->Select();
    }
    // Looks the card up anew on each call. The first tap opens the card for reading; a second one
    // plays it, which leads to casting, aiming or discarding, depending on the card.
    void TapInHand() { Tap(ThePanel->PlayerCardList->GetCards().front()->Host()); }
    // Has to run before PointOf, because Eye is empty until then. The camera looks straight down,
    // so the up vector is {0, 0, 1}: the y axis would be parallel to the view and give no
    // orientation.
    void LookFromAbove() {
        engine::Object& eye = engine::Object::Create("Camera");
        eye.Transform().SetPosition({8, 15, 0});  // past the heroes, so that an open card does not cover them
        eye.Transform().LookAt({8, 0, 0}, {0, 0, 1});
        Eye = eye.Add<engine::Camera>();
    }
    // Projects the hero's tile with the camera as it stands now, so a point taken before the
    // camera or the hero moves is out of date.
    glm::vec2 PointOf(const GameHero& hero) const {
        return Eye->WorldToScreen(Board->TileManager->GetTilePosition(hero.Pos()));
    }
    Step Now() const { return Board->Choice.Now().What; }

    // The fixture owns the template, so it exists before SetUp hands it to the tile manager and
    // lasts for the whole test body.
    std::unique_ptr<engine::Object> Tile = engine::MakeTemplate(engine::ParseNode(
        "<template><object><OverlayTile/><SpriteRenderer/></object></template>", "test.xml"));
    engine::Ref<engine::Camera> Eye{};
    GameHero *Archer = nullptr, *Foe = nullptr;
    std::shared_ptr<ServerCard> Card{};
};

TEST_F(BoardChoiceTest, ACardThatIsBeingCastCannotBePutAway) {
    const struct {
        const char* Name;
        std::function<void()> Do;
    } taps[]{{"the grass", [] { ThePanel->DoClick(); }},
             {"a long press", [] { ThePanel->DoLongClick(); }},
             {"End Turn", [] { Tap(ThePanel->ButtonEndTurn->Host()); }},
             {"the end of the turn", [this] { Board->EndTurn(); }},
             {"the next enemy", [] { ThePanel->ClickNextHero(true); }},
             {"his details", [] { ThePanel->ClickHeroInfo(); }},
             {"another card", [] { Tap(ThePanel->PlayerCardList->GetCards().back()->Host()); }}};
    for (const auto& tap : taps) {
        SCOPED_TRACE(tap.Name);
        // The count grows through all rounds, so each one compares with its own start: the first
        // expects 0 to become 1, the second 1 to become 2.
        const size_t before = Requests();
        TapInHand();
        Frames(5);
        TapInHand();
        ASSERT_EQ(Now(), Step::CastsCard);
        tap.Do();
        // The tap may neither hurry the cast nor send something itself. Three frames later there
        // must be exactly one new request, and it must be the card's, even when the tap was on End
        // Turn.
        EXPECT_EQ(Requests(), before) << "it is still cast";
        Frames(3);
        ASSERT_EQ(Requests(), before + 1);
        EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("A0t"), "plc");
        // The answer ends the cast. Without it the next round would not start from Step::Free, and
        // its first tap could not open a card.
        Answer(R"({"actions":[{"t":"x"}]})");
        Frames(5);
        EXPECT_EQ(Now(), Step::Free);
        EXPECT_TRUE(ThePanel->ButtonEndTurn->Interactable());
    }
}

// Runs three states against four ways out, twelve rounds on one board. Changes to Card last from
// state to state, so the order of the states matters.
TEST_F(BoardChoiceTest, PuttingCardsAwayShowsTheHerosTargetsAgain) {
    const auto play = [this] {
        TapInHand();
        Frames(5);
        TapInHand();
        Frames(10);
    };
    const struct {
        const char* Name;
        Step Expected;
        std::function<void()> Begin;
    } states[]{{"an open card", Step::ReadsCard, [this] { TapInHand(); }},
               {"discards for a card", Step::Discards,
                [&] {
                    // A card that costs a discard stops at Step::Discards on the second tap,
                    // before anything is sent.
                    Card->PlayDiscard = 1;
                    play();
                }},
               {"a card that is aimed", Step::AimsCard, [&] {
                    // Takes back the 1 from the state before, which would make the card ask for
                    // discards again instead of a target.
                    Card->PlayDiscard = 0;
                    Card->Target = ServerCard::TargetType::Ally;
                    play();
                }}};
    const struct {
        const char* Name;
        std::function<void()> Do;
    } ways[]{{"a tap on the board", [] { ThePanel->DoClick(); }},
             {"Escape", [] { ThePanel->ClickBackKey(); }},
             {"his details",
              [] {
                  // This way opens a panel of its own, so it has to be closed again before the
                  // board is checked.
                  ThePanel->ClickHeroInfo();
                  Frames(5);
                  ThePanel->PanelHeroInfo->ClickBack();
              }},
             {"the next one", [] { ThePanel->ClickNextHero(false); }}};
    for (const auto& state : states)
        for (const auto& way : ways) {
            SCOPED_TRACE(std::string(state.Name) + ", " + way.Name);
            state.Begin();
            EXPECT_EQ(Now(), state.Expected);
            // The enemy's crosshair marks him as a target of the selected archer. It must vanish
            // while a card is in play and return once the card is put away, though nobody selects
            // the archer anew.
            EXPECT_FALSE(Foe->Crosshair->Host().IsActive()) << "the card is not for him";
            way.Do();
            Frames(5);
            EXPECT_EQ(Now(), Step::Free);
            EXPECT_FALSE(ThePanel->DisplayCard->Host().IsActive());
            EXPECT_EQ(Board->TileManager->GridState(), TileManager::TileGridState::HeroSelected);
            EXPECT_TRUE(Foe->Crosshair->Host().IsActive());
            EXPECT_TRUE(ThePanel->ButtonEndTurn->Interactable());
        }
    // Opening, aiming and putting away stay on the client: none of the twelve rounds may have sent
    // a request.
    EXPECT_EQ(Requests(), 0U);
}

TEST_F(BoardChoiceTest, ADoubleTapInTheHandOnlyOpensTheCard) {
    TapInHand();
    const engine::Object& card = ThePanel->PlayerCardList->GetCards().front()->Host();
    // Pokes the centre of the same card straight after the tap. If this counted as the second tap,
    // the card would be cast before it could be read; the separate tap below does count.
    Poke(glm::vec2(card.Transform().ToWorld({card.Rect()->Local().Center(), 0})));
    EXPECT_EQ(Now(), Step::ReadsCard);
    TapInHand();
    EXPECT_EQ(Now(), Step::CastsCard);
}

TEST_F(BoardChoiceTest, ALongPressAimsAnOpenCardAtATileThatTheHeroCouldWalkTo) {
    LookFromAbove();
    auto& options = engine::Object::Create("Options").Add<GameOptions>();
    Card->Target = ServerCard::TargetType::Tile;
    Board->PathFinding = std::make_unique<PathFinding>(BoundingBox({0, 0}, {4, 4}), 5, 5,
                                                       PathFinding::Obstacles(), Board->_gameUnitsMap);
    Archer->UpdateStat(Stat::Move, 4);
    // With two moves left, the tile {1, 2} next to the archer at {1, 1} is within his reach.
    Archer->UpdateStat(Stat::MovesLeft, 2);
    const Coordinate place(1, 2);
    for (const LongpressOption option : {LongpressOption::Inspect, LongpressOption::Attack}) {
        SCOPED_TRACE(engine::EnumName(option));
        options.Longpress = option;
        Archer->Select();
        TapInHand();
        // Makes sure that the tile really offers a walk. Otherwise the test would not show that
        // the open card takes precedence over it.
        EXPECT_EQ(Board->TileManager->GetTile(place)->Action2, OverlayTile::ClickAction::Move);
        const glm::vec2 at = Eye->WorldToScreen(Board->TileManager->GetTilePosition(place));
        LookFirst(at);
        engine::Input::Feed({.What = engine::InputEvent::Kind::Press, .Position = at});
        // The press is held for twelve frames before the release, which makes it a long press. The
        // card must be aimed under either option, even where long presses are set to attack.
        Frames(12);
        engine::Input::Feed({.What = engine::InputEvent::Kind::Release, .Position = at});
        Frames(9);
        EXPECT_EQ(Now(), Step::AimsCard);
        Board->Choice.PutCardsAway();
    }
}

TEST_F(BoardChoiceTest, ATapSelectsAHeroIfTheOpenCardCannotBePlayed) {
    LookFromAbove();
    GameHero& friendly = AddHero(3, 55, {3, 3});
    friendly.IsPlayerCharacter = true;
    friendly.UpdateStat(Stat::Power, 0);
    // The price decides the cases below: the archer's power of 3 covers 1, the friendly hero's 0
    // does not, and the enemy is no player character.
    Card->Power = 1;
    const struct {
        const char* Name;
        GameHero &Before, &Tapped, &After;
    } cases[]{{"an enemy plays no cards", *Foe, *Archer, *Archer},
              {"nor does another enemy", *Foe, *Foe, *Foe},
              {"he has no mana for it", friendly, *Archer, *Archer},
              {"the archer can play it: the tap only puts it away", *Archer, friendly, *Archer}};
    // Before is selected when the card opens, Tapped is hit, and After must be selected at the
    // end. In the last case the archer could play the card, so the tap on his friend is used up by
    // closing it.
    for (const auto& one : cases) {
        SCOPED_TRACE(one.Name);
        one.Before.Select();
        TapInHand();
        ASSERT_NE(Now(), Step::Free);
        Frames(5);
        Tap(PointOf(one.Tapped));
        EXPECT_EQ(Now(), Step::Free);
        EXPECT_EQ(GameUnit::SelectedHero(), &one.After);
    }
}

TEST_F(BoardChoiceTest, AHeroTappedWhileAnotherWalksIsSelectedAfterwards) {
    LookFromAbove();
    GameHero& friendly = AddHero(3, 55, {3, 3});
    friendly.IsPlayerCharacter = true;
    Tap(PointOf(*Archer));
    Order();
    // Arrives while the order is still unanswered. The selection must not change at once, but the
    // tap is kept and takes effect when the answer has been played.
    Poke(PointOf(friendly));
    EXPECT_TRUE(Archer->IsSelected());
    Answer(R"({"actions":[{"t":"x"}]})");
    Frames(5);
    EXPECT_TRUE(friendly.IsSelected());
}

TEST_F(BoardChoiceTest, ATapThatClosesAPanelSelectsNobodyBehindIt) {
    LookFromAbove();
    GameHero& friendly = AddHero(3, 55, {3, 3});
    friendly.IsPlayerCharacter = true;
    // Plays a whole action after a panel was closed. A tap wrongly kept for later would select the
    // other hero at its end, so checking right after the tap would not be enough.
    const auto playBatch = [this] {
        Order();
        Answer(R"({"actions":[{"t":"x"}]})");
        Frames(5);
        EXPECT_TRUE(Archer->IsSelected());
    };
    ThePanel->ClickHeroInfo(Archer);
    Frames(20);
    Tap(PointOf(friendly));
    EXPECT_FALSE(ThePanel->PanelHeroInfo->IsActive());
    playBatch();

    Order();
    // Moves the camera above {3, 3}, so that the friendly hero lies at the centre of the screen,
    // behind the cards shown next. The poke at the centre then hits both, and it comes during an
    // open order, when taps on heroes can be kept.
    Eye->Host().Transform().SetPosition(Board->TileManager->GetTilePosition({3, 3}) + glm::vec3(0, 15, 0));
    ThePanel->DisplayCardsInfo("You draw", {Card});
    Frames(20);
    Poke(engine::Screen::Size() / 2.F);
    Answer(R"({"actions":[{"t":"x"}]})");
    Frames(5);
    EXPECT_TRUE(Archer->IsSelected());
}

TEST_F(BoardChoiceTest, HastyTapsDuringAnActionSelectNobodyAfterwards) {
    LookFromAbove();
    GameHero& friendly = AddHero(3, 55, {3, 3});
    const glm::vec2 place = PointOf(friendly);
    Tap(place);
    // The tap before may have moved the selection, so the archer is selected again before the
    // order is given.
    Archer->Select();
    Order();
    Poke(place);
    Answer(R"({"actions":[{"t":"x"}]})");
    Frames(5);
    Archer->Select();
    Poke(place);
    EXPECT_TRUE(Archer->IsSelected());
    // The same point selects the hero now, which proves that the pokes before did not simply miss
    // him.
    Tap(place);
    EXPECT_TRUE(friendly.IsSelected());
}

// Lessons ask DeedOn what a tap would do, and show their pointers by its answer.
TEST_F(BoardChoiceTest, TapsAndLongPressesDoWhatDeedOnTells) {
    using Deed = BoardChoice::Deed;
    LookFromAbove();
    auto& options = engine::Object::Create("Options").Add<GameOptions>();
    GameHero& friendly = AddHero(3, 55, {3, 3});
    friendly.IsPlayerCharacter = true;
    // The enemy has his crosshair from SetUp; with these, each of the three units tapped below has
    // one.
    for (GameHero* unit : {Archer, &friendly})
        unit->Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    const auto press = [](glm::vec2 at) {
        LookFirst(at);
        engine::Input::Feed({.What = engine::InputEvent::Kind::Press, .Position = at});
        Frames(12);
        engine::Input::Feed({.What = engine::InputEvent::Kind::Release, .Position = at});
        Frames(2);
    };
    // Reads the deed from its effects, the strongest first: a new request, then an open details
    // panel, then the selection. The order matters, because a unit may well be selected while a
    // card is played or a panel opens. A request other than "plc" counts as a strike.
    const auto happened = [&](const GameHero& unit, size_t before) {
        Frames(6);
        if (Requests() > before)
            return Connector->Sent.back()->QueryValues().Get("A0t") == "plc" ? Deed::PlayCard : Deed::Strike;
        if (ThePanel->PanelHeroInfo->IsVisible()) return Deed::Inspect;
        return unit.IsSelected() ? Deed::Select : Deed::None;
    };
    using Target = ServerCard::TargetType;
    const auto open = [&](Target target, bool aims) {
        Card->Target = target;
        TapInHand();
        Frames(5);
        if (aims) TapInHand();
        Frames(10);
    };
    const struct {
        const char* Name;
        std::function<void()> Begin;
    } states[]{{"an archer beside his enemy", [&] { Archer->Select(); }},
               {"the enemy is selected", [&] { Foe->Select(); }},
               {"the archer has struck",
                [&] {
                    Archer->UpdateStat(Stat::AttacksLeft, 0);
                    Archer->Select();
                }},
               {"a card for himself is open", [&] { open(Target::Self, false); }},
               {"a card for an ally is open", [&] { open(Target::Ally, false); }},
               {"a card for an ally is aimed", [&] { open(Target::Ally, true); }},
               {"a card for an enemy is aimed", [&] { open(Target::Enemy, true); }},
               {"a walk is shown",
                [&] {
                    Archer->UpdateStat(Stat::MovesLeft, 2);
                    Archer->Select();
                    Tap(Eye->WorldToScreen(Board->TileManager->GetTilePosition({1, 2})));
                    ASSERT_EQ(Now(), Step::ConfirmsWalk);
                }},
               {"an open card that an enemy cannot play", [&] {
                    Foe->Select();
                    TapInHand();
                }}};
    auto preview = engine::MakeTemplate(
        engine::ParseNode("<template><object><HoverGUI/></object></template>", "test.xml"));
    // Init runs a second time because SetUp laid out the tiles before this template was set.
    Board->TileManager->HoverGUITemplate = *preview;
    Board->TileManager->Init({{0, 0}, {4, 4}}, 5, 5, Board->_gameUnitsMap, Board->_obstacles);
    Board->PathFinding = std::make_unique<PathFinding>(BoundingBox({0, 0}, {4, 4}), 5, 5,
                                                       PathFinding::Obstacles(), Board->_gameUnitsMap);
    Archer->UpdateStat(Stat::Move, 4);
    // Collects what really happened. If taps did nothing at all, told and found could agree on
    // None throughout; the final count demands each of the five results that happened can return.
    std::set<Deed> seen;
    for (const LongpressOption option : {LongpressOption::Inspect, LongpressOption::Attack})
        for (const auto& state : states)
            for (GameHero* unit : {Archer, Foe, &friendly})
                for (const bool isLong : {false, true}) {
                    SCOPED_TRACE(fmt::format("long presses {}; {}; {} on unit {}", engine::EnumName(option),
                                             state.Name, isLong ? "long press" : "tap", unit->HeroID));
                    options.Longpress = option;
                    // Undoes the state in which the archer has struck, which would otherwise leave
                    // him without attacks in later rounds.
                    Archer->UpdateStat(Stat::AttacksLeft, 1);
                    Archer->Select();
                    state.Begin();
                    // Taken after Begin, so that what the preparation sends or selects is not
                    // credited to the tap.
                    const size_t before = Requests();
                    const bool wasSelected = unit->IsSelected();
                    // Asked before the input, since the tap itself changes the state that the
                    // answer depends on.
                    Deed told = Board->Choice.DeedOn(*unit, isLong);
                    isLong ? press(PointOf(*unit)) : Tap(PointOf(*unit));
                    Deed found = happened(*unit, before);
                    seen.insert(found);
                    // Nothing changes for a unit that is selected already. Where long presses attack, others
                    // count as taps, and DeedOn tells nothing about them.
                    const bool isOther = isLong && option == LongpressOption::Attack && found < Deed::Strike;
                    for (Deed* deed : {&told, &found})
                        if (isOther || (wasSelected && *deed == Deed::Select)) *deed = Deed::None;
                    EXPECT_EQ(static_cast<int>(told), static_cast<int>(found));
                    // Leaves a clean board for the next round: an open request is answered and the
                    // details closed first, then the frames let both finish, and cards that are
                    // still open are put away last.
                    if (Requests() > before) Answer(R"({"actions":[{"t":"x"}]})");
                    if (ThePanel->PanelHeroInfo->IsVisible()) ThePanel->PanelHeroInfo->ClickBack();
                    Frames(20);
                    Board->Choice.PutCardsAway();
                }
    EXPECT_EQ(seen.size(), 5U);
}
