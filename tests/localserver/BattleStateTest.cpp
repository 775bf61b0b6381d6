/*
 * Fills a battle state with unusual values, saves it as JSON text, loads a second state from that
 * text and compares the two. The whole printed save is compared first, then single values through
 * lookups, and last a roll of each generator.
 */
#include "battle/rules/BattleState.h"

#include <gtest/gtest.h>

namespace {

TEST(BattleState, ASavedBattleGoesOnAsItWas) {
    BattleState state;
    state.Turn = 5;
    state.IsTurnOver = true;
    state.Ground = Board(Json::Parse(
        R"({"b":[0,1,9,7],"os":["4,2|fence|1,2|1|0|90"],"obs":{"zone":{"race":[5,1,2,7,"g"]}}})"));
    // The first number lies above the signed 64-bit range. Passing through a signed integer or a
    // double would change it, and the restored generator could then roll differently.
    state.Chance = {0xFFFFFFFFFFFFFFF1u, 3};
    Unit unit{.ID = 10000, .Name = "Nib", .Key = "nib", .Owner = Side::None, .At = {7, 3}, .Life = 4};
    unit.Own = {.Life = 12, .Effects = {{"st", 1}}, .Elements = {{Element::Ice, 'w'}}};
    unit.IsHidden = true;
    state.Units = {unit};
    state.InPlay = {
        {.ID = 10001, .Number = 23, .Owner = Side::Enemy, .On = 10000, .Expires = 2, .Markers = 3}};
    state.PilesOf(Side::Player).Hand = {
        {.ID = 10002, .Number = 111, .IsUpgraded = true, .DrawnBy = "Breath"}};
    state.PilesOf(Side::Player).Potions = {{77, 2}};
    state.Offered = {10002};
    state.NextID = 10003;

    BattleState again(Json::Parse(state.Save().Print()));
    EXPECT_EQ(again.Save().Print(), state.Save().Print());
    EXPECT_EQ(again.Find("nib")->Own, unit.Own);
    EXPECT_EQ(again.Find("nib")->At, unit.At);
    EXPECT_TRUE(again.Find("nib")->IsHidden);
    EXPECT_EQ(again.InPlay.at(0).Markers, 3);
    EXPECT_EQ(again.PilesOf(Side::Player).Hand.at(0).DrawnBy, "Breath");
    EXPECT_TRUE(again.Ground.ObstacleAt({4, 3})->BlocksSight);
    EXPECT_TRUE(again.Ground.HasGround({6, 7}, 'g'));
    EXPECT_EQ(again.Chance.Roll(1000), state.Chance.Roll(1000));
}

}  // namespace
