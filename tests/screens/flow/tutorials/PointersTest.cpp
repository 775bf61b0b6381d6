/*
 * Brings a battle of three heroes into states where a careless pointer would ask for the wrong
 * tap, and compares the pointers shown, name and words, with the expected ones. Most states are
 * rows of a table: a row holds the lesson's tag, a function that sets the state up, the pointers
 * and the long press option, and one parameterised test runs them all. Two more tests change the
 * state halfway and look again. BeginBattle has to run before the other helpers, because it
 * creates Ysolde and Ivo.
 */
#include "gui/buttons/GUIButton.h"
#include "screens/flow/tutorials/TutorialTest.h"

#include <functional>

namespace {

using Pointers = std::vector<std::string>;

// Situations in which the game would refuse the next step of a lesson, or a tap would do something else.
class PointersTest : public TutorialTest {
  public:
    // A battle for three: Aldwen and Ysolde, and Ivo, who has a staff, but no cards.
    void BeginBattle(const std::string& tag) {
        Begin(tag);
        Hero->Name = "Aldwen";
        Ysolde = AddHero(3, 55, {1, 4});
        Ysolde->Name = "Ysolde";
        Ivo = AddHero(4, 55, {3, 4});
        Ivo->Name = "Ivo";
        Ivo->UpdateFromShortJSON(engine::Json::Parse(R"({"e":"cpc=1"})"));
        for (GameHero* hero : {Hero.Get(), Ysolde.Get(), Ivo.Get()}) {
            hero->IsPlayerCharacter = true;
            hero->UpdateStat(Stat::Move, 3);
        }
    }
    // Leaves Life alone and raises LifeMax to 20 instead, so the hero lacks life until Life is 20
    // too. The hero is selected afterwards, so a test that wants another selection has to make it
    // after this call.
    void Wound(GameHero& hero) {
        GivePotions(3);
        hero.UpdateStat(Stat::LifeMax, 20);
        hero.Select();
        Shown();
    }
    // Aldwen stands beside the enemy whom the lesson wants to be inspected.
    void StandBesideWounded() {
        const auto wound = MakeCard(27, 2);
        wound->Name = "Wounded";
        Board->Table.AddCardToPlay(wound);
        SetLeft(0, 1);
        Hero->Select();
    }
    void AimPotion() {
        // This comes first because it hands out the potions and selects Aldwen before the card is
        // played.
        Wound(*Hero);
        Board->Table.PlayCard(Campaign->Cards.Get(77));
    }
    // Fills the eight tiles around the hero. The number 20 + 3x + y differs for each of them: 16
    // for (-1, -1), 19 for (0, -1), 24 for (1, 1). The hero's own tile, which would be 20, is left
    // out.
    void ShutIn(const GameHero& hero) {
        for (int x = -1; x <= 1; ++x)
            for (int y = -1; y <= 1; ++y)
                if (x != 0 || y != 0) AddHero(20 + 3 * x + y, 0, hero.Pos() + Coordinate(x, y));
        ThePanel->RefreshEndTurnButton(true);
    }

    using TutorialTest::Hero;
    // Both are empty until BeginBattle has added the heroes.
    engine::Ref<GameHero> Ysolde{}, Ivo{};
};

// Begin takes the fixture as its argument, so a row can hold a lambda or a method such as
// &PointersTest::AimPotion. This is why the fixture's helpers are public.
struct Situation {
    const char *Name, *Tag;
    std::function<void(PointersTest&)> Begin;
    Pointers Asked;
    LongpressOption LongPress = LongpressOption::Inspect;
    // GoogleTest finds this function by itself and prints the name of the row when a case fails,
    // in place of its raw bytes.
    friend void PrintTo(const Situation& one, std::ostream* to) { *to << one.Name; }
};

class LessonPointersTest : public PointersTest, public testing::WithParamInterface<Situation> {};

TEST_P(LessonPointersTest, AskOnlyForWhatTheTapWillDo) {
    BeginBattle(GetParam().Tag);
    // The option is set before the situation begins, as the words of some pointers depend on it.
    GameOptions::Instance->Longpress = GetParam().LongPress;
    GetParam().Begin(*this);
    EXPECT_EQ(Asked(), GetParam().Asked);
}

// Some rows share a state and differ only in the option. With an aimed potion, Inspect expects a
// tap on Aldwen and Attack a long press on him; beside the wounded enemy it is the other way
// round.
const Situation Situations[]{
    {"Ivo plays no cards",
     "tut3B",
     [](PointersTest& test) { test.Wound(*test.Ivo); },
     {"HintSelectHero: Tap Aldwen\nto give Ivo a potion"}},
    {"Aldwen can give Ivo a potion",
     "tut3B",
     [](PointersTest& test) {
         // Wound has selected Ivo, so Aldwen is selected after it. The lesson can then go straight
         // on to the potions.
         test.Wound(*test.Ivo);
         test.Hero->Select();
     },
     {"HintClickPotion: Tap your potions"}},
    {"Aldwen has used a potion this turn",
     "tut3B",
     [](PointersTest& test) {
         test.Wound(*test.Hero);
         // Aldwen may give no more this turn and Ivo plays no cards, which leaves Ysolde to help.
         test.Hero->UpdateStat(Stat::PotionsLeftInTurn, 0);
         test.Hero->Select();
     },
     {"HintSelectHero: Tap Ysolde\nto give Aldwen a potion"}},
    {"a fallen hero drinks no potion",
     "tut3B",
     [](PointersTest& test) {
         test.Wound(*test.Ivo);
         // LifeMax is still 20, so by the numbers alone he would need a potion more than anybody.
         test.Ivo->UpdateStat(Stat::Life, 0);
         test.Ivo->Select();
     },
     {}},
    {"a tap gives the aimed potion", "tut3B", &PointersTest::AimPotion, {"HintSelectHero: Tap Aldwen"}},
    {"a long press gives the aimed potion",
     "tut3B",
     &PointersTest::AimPotion,
     {"HintSelectHero: <smallcaps><b>Long Press</b></smallcaps>\non Aldwen"},
     LongpressOption::Attack},
    {"a tap would strike the wounded enemy",
     "tut3B",
     &PointersTest::StandBesideWounded,
     {"HintInspectEnemy: <smallcaps><b>Long Press</b></smallcaps>\nto inspect enemy"}},
    {"a tap selects the wounded enemy",
     "tut3B",
     &PointersTest::StandBesideWounded,
     {"HintSelectEnemy: Tap this enemy"},
     LongpressOption::Attack},
    {"Ysolde can walk",
     "tut4B",
     [](PointersTest& test) {
         test.Ysolde->UpdateStat(Stat::MovesLeft, 2);
         test.Hero->Select();
     },
     {"HintSelectNextHero: Ysolde can still move"}},
    {"Ysolde is shut in",
     "tut4B",
     [](PointersTest& test) {
         test.Ysolde->UpdateStat(Stat::MovesLeft, 2);
         // She has the same two moves as in the row before, but no free tile beside her, so nobody
         // is told to move her.
         test.ShutIn(*test.Ysolde);
         test.Hero->Select();
     },
     {}}};
INSTANTIATE_TEST_SUITE_P(Situations, LessonPointersTest, testing::ValuesIn(Situations));

TEST_F(PointersTest, OnlyOneLessonAsksAtATime) {
    Game->Tags.insert("tut4B");
    BeginBattle("tut3B");
    // Both lessons now have something to ask for: this one her moves, the other Ivo's potion.
    Ysolde->UpdateStat(Stat::MovesLeft, 2);
    Wound(*Ivo);
    EXPECT_EQ(Asked(), Pointers{"HintSelectHero: Tap Aldwen\nto give Ivo a potion"});
    // Life now equals LifeMax. The potion lesson has nothing left to ask, and the pointer that had
    // to wait appears.
    Ivo->UpdateStat(Stat::Life, 20);
    Ivo->Select();
    EXPECT_EQ(Asked(), Pointers{"HintSelectNextHero: Ysolde can still move"});
}

TEST_F(PointersTest, APointerHidesWhileItsButtonTakesNoTaps) {
    BeginBattle("tut4B");
    ThePanel->RefreshEndTurnButton(true);
    Hero->Select();
    const Pointers asked{"HintEndTurn: End your turn"};
    EXPECT_EQ(Asked(), asked);
    // Nothing but the button changes, so the pointer has to follow the button's state both ways.
    ThePanel->ButtonEndTurn->SetInteractable(false);
    EXPECT_EQ(Asked(), Pointers());
    ThePanel->ButtonEndTurn->SetInteractable(true);
    EXPECT_EQ(Asked(), asked);
}

}  // namespace
