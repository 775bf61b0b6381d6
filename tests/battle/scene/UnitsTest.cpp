/*
 * Checks which unit a board finds on a tile after units are moved, replaced, hidden or destroyed,
 * and the positions it works out for large units and for the player's heroes.
 */
#include "BoardTest.h"

using UnitsTest = BoardTest;

TEST_F(UnitsTest, TheBoardKnowsWhoCoversATile) {
    GameHero& large = AddHero(1, 55, {1, 1});
    large.SetSize({2, 2});
    large.SetPosition(2, 1);
    // From {2, 1} a size of 2 by 2 reaches to {3, 2}, and {1, 1} has been left.
    EXPECT_EQ(Board->GetGameUnitAtPos({3, 2}), &large);
    EXPECT_EQ(Board->GetGameUnitAtPos({1, 1}), nullptr);

    GameHero& again = AddHero(1, 55, {5, 5});
    EXPECT_EQ(Board->GetHero(1), &again);
    EXPECT_EQ(Board->GetGameUnitAtPos({3, 2}), nullptr) << "a second record of a hero leaves no ghost";

    AddHero(2, 900, {6, 5});
    // An unknown id is passed over, while -1 brings in all heroes.
    EXPECT_EQ(Board->GetHeroes({2, 7}).size(), 1u);
    EXPECT_EQ(Board->GetHeroes({7, -1}).size(), 2u);
    EXPECT_EQ(Board->PlayerHeroes(), LevelManager::Heroes{&again});

    int done = 0;
    // The second pass finds no hero 2 any more, yet its callback must run too, or a caller waiting
    // for it would hang.
    for (const int32_t id : {2, 2}) Board->DestroyGameHero(id, true, [&] { ++done; });
    EXPECT_EQ(done, 2);
    EXPECT_EQ(Board->GetGameUnitAtPos({6, 5}), nullptr);
}

TEST_F(UnitsTest, HiddenAndFallenUnitsCoverNoTile) {
    GameHero& hero = AddHero(1, 55, {1, 1});
    // Added later on the same tile but without life, this hero must not displace the first.
    AddHero(2, 55, {1, 1}, 0);
    EXPECT_EQ(Board->GetGameUnitAtPos({1, 1}), &hero);
    GameHero& hidden = AddHero(3, 900, {2, 1});
    hidden.Hidden = true;
    hidden.SetPosition(1, 1);
    EXPECT_EQ(Board->GetGameUnitAtPos({1, 1}), &hero);
    hidden.SetPosition(2, 1);
    EXPECT_EQ(Board->GetGameUnitAtPos({2, 1}), nullptr);
}

TEST_F(UnitsTest, ALargeUnitStandsInTheMiddleOfItsTiles) {
    auto& large = engine::Object::Create("Hero", Board->HeroContainer()).Add<GameHero>();
    large.Anchor = engine::Object::Create("Anchor", &large.Host());
    large.SetPos({2, 1});
    large.SetSize({2, 2});
    Board->PutOnBoard(large);
    EXPECT_EQ(large.Anchor->Transform().Position(),
              (Board->TilePosition({2, 1}) + Board->TilePosition({3, 2})) / 2.F);
}

TEST_F(UnitsTest, TheCenterIsThatOfTheLivingOwnHeroes) {
    // Without heroes there is nothing to average, and the result is zero.
    EXPECT_EQ(Board->GetCenterHeroPosition(), glm::vec3(0));
    AddHero(1, 55, {0, 0});
    AddHero(2, 55, {2, 0});
    // This hero and the next lie far out, so counting either would shift the mean.
    AddHero(3, 55, {9, 9}, 0);
    AddHero(4, 900, {9, 0});
    EXPECT_EQ(Board->GetCenterHeroPosition(),
              (Board->TilePosition({0, 0}) + Board->TilePosition({2, 0})) / 2.0F);
}
