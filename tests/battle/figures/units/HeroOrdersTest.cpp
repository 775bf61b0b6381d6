#include "HeroTest.h"

using HeroOrdersTest = HeroTest;

TEST_F(HeroOrdersTest, AHeroOfARecordWalksStrikesAndFells) {
    GameHero& hero = Make<HeroAnimator>();
    GameHero& foe = Make({.ID = 2, .User = 900, .Pos = "6,2", .Life = 4});
    int32_t done = 0;
    hero.DoMove({5, 5, 5}, [&] {
        ++done;
        EXPECT_EQ(hero.Pos(), Coordinate(5, 2));
    });
    EXPECT_EQ(hero.Host().Transform().Position(), TheBoard.TilePosition({5, 2}));
    EXPECT_EQ(TheBoard.TilesHidden, 1);

    hero.DoAttack(Attack({{2, 4}}), {}, [&] { ++done; });
    EXPECT_EQ(done, 2);
    EXPECT_EQ(foe.Life(), 0);
    EXPECT_EQ(Ordered(foe), "die ");
    EXPECT_EQ(Shown(), "4 ");
    EXPECT_FALSE(foe.BlockMovement());
}
