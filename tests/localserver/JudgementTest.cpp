#include "Skirmish.h"
#include "battle/opponent/Judgement.h"

namespace {

class JudgementTest : public Skirmish {
  protected:
    // Plays the opponent's turn and describes it in words.
    std::string Turn() {
        if (Fight->Now().Active() == Side::Player) NextTurn();
        std::string told;
        while (!Fight->Now().IsTurnOver) {
            const Order order = Judgement::Next(*Fight);
            const char who = NameOf(order.Unit), whom = NameOf(order.Target);
            EXPECT_EQ(Try(order), "");
            if (order.Does == Order::Kind::Move)
                told += std::string(1, who) + " goes to " + Text(order.At) + ". ";
            if (order.Does == Order::Kind::Melee) told += std::string(1, who) + " strikes " + whom + ". ";
            if (order.Does == Order::Kind::Shot) told += std::string(1, who) + " shoots " + whom + ". ";
        }
        return told;
    }
    char NameOf(int unit) const {
        for (const auto& [name, id] : Units)
            if (id == unit) return name;
        return '-';
    }
};

TEST_F(JudgementTest, TakesTheBestAttack) {
    Lives = {{'M', 3}};
    const std::vector<std::pair<std::vector<std::string>, std::string>> turns{
        // A target in reach that falls with this attack comes before a closer one.
        {{"gF..M..."}, "g strikes F. "},
        {{"........", "Fg.M...."}, "g goes to 2,0. g strikes M. "},
        // Otherwise the closest target, even if another one has less armor; among equally close ones the
        // weakest.
        {{"........", "Fg.A...."}, "g strikes F. "},
        {{"A.......", "Fg......"}, "g strikes A. "},
        // A slinger first steps away from an enemy beside him, if he can.
        {{"sF......"}, "s strikes F. "},
        {{"Fs......"}, "s goes to 2,0. s shoots F. "},
        // Without a target in reach, the unit walks nearer, but does not sprint.
        {{"g......F"}, "g goes to 3,0. "},
        // The way to a target may lead round rocks.
        {{"g.xF....", "..x.....", "........"}, "g goes to 3,1. g strikes F. "},
        // A target whose armor is too strong is ignored if there is another one, however far away.
        {{"........", "Tg.M...."}, "g goes to 2,0. g strikes M. "},
        {{"Tg.........M"}, "g goes to 4,0. "},
        {{"Tg......"}, "g strikes T. "},
    };
    for (const auto& [rows, told] : turns) {
        Draw(rows);
        EXPECT_EQ(Turn(), told) << rows.front();
    }
}

TEST_F(JudgementTest, ALargeUnitTakesAWayThatIsWideEnough) {
    Draw({"...#....",  //
          "...#....",  //
          "O.....A.",  //
          "...#....",  //
          "........",  //
          "........"});
    std::string told;
    for (int turns = 0; turns < 6; ++turns) {
        told += Turn();
        NextTurn();
    }
    EXPECT_NE(told.find("O strikes A"), std::string::npos) << told;
}

TEST_F(JudgementTest, AUnitThatCannotReachAnArcherHidesFromHer) {
    Draw({"....#..",  //
          "....#..",  //
          "O.....A",  //
          "....#..",  //
          "....#..",  //
          "....#.."});
    const auto shoot = [&] { return Strike('A', 'O', true); };
    EXPECT_EQ(shoot(), "");
    for (int turns = 0; turns < 3; ++turns) {
        Turn();
        NextTurn();
        EXPECT_EQ(shoot(), "Out of range or out of sight") << Text(At('O').At);
    }
}

// The player has paid for raising his heroes. Whenever in the round they fell, neither the enemy nor the
// night may fell them again before their next turn.
TEST_F(JudgementTest, RaisedHeroesAlwaysGetATurn) {
    const auto play = [&] {
        while (At('F').Life > 0 && (Fight->Now().IsTurnOver || Fight->Now().Active() == Side::Enemy))
            if (Fight->Now().IsTurnOver)
                Fight->BeginTurn(Nobody);
            else
                Fight->Do(Judgement::Next(*Fight), Nobody);
    };
    constexpr int Late = 38;  // night takes 16 life in this turn
    const auto fell = [&](int life) {
        Json saved = Fight->Now().Save();
        saved["turn"] = Late;
        Fight.emplace(Rules(), saved);
        Fight->Act(*Step::Read({{"damage", At('F').Life - life}}), {.Targets = {At('F').ID}}, Nobody);
    };
    for (const auto& [rows, life] : {std::pair("Fo......", 0), {"Fo......", 5}, {"F......k", 5}}) {
        Draw({rows});
        fell(life);
        if (life > 0) Fight->Do({}, Nobody);
        play();
        ASSERT_LE(At('F').Life, 0);
        Fight->Raise();
        play();
        EXPECT_EQ(At('F').Life, At('F').Own.Life / 2) << rows << life;
        EXPECT_EQ(At('F').MovesLeft, 2);
        EXPECT_EQ(Fight->Now().Active(), Side::Player);
        Fight->Do({}, Nobody);
        Fight->BeginTurn(Nobody);
        Fight->Do({}, Nobody);
        Fight->BeginTurn(Nobody);
        EXPECT_LT(At('F').Life, At('F').Own.Life / 2) << "once";
    }
}

TEST_F(JudgementTest, AUnitThatKeepsItsPlaceMovesWhenATargetIsInReachOrItWasHit) {
    Draw({"k......A"});
    EXPECT_EQ(Turn(), "");
    NextTurn();
    EXPECT_EQ(Walk('A', "3"), "");
    EXPECT_EQ(Turn(), "k goes to 5,0. k strikes A. ");
    Draw({"k.#.....", "......A."});
    Fight->Do({.Does = Order::Kind::Shot, .Unit = At('A').ID, .Target = At('k').ID, .At = At('k').At},
              Nobody);
    EXPECT_EQ(Turn(), "k goes to 2,0. ");
}

}  // namespace
