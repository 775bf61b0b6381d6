/*
 * Lets a wounded hero stand idle and counts the speech bubbles that a fake story collects, first
 * while a potion would help him and then while it would not. The frame counts add up over the
 * test, so the second bubble is due between frames 48 and 68.
 */
#include "BoardTest.h"
#include "battle/board/BattleStory.h"

using TalkTest = BoardTest;

TEST_F(TalkTest, AWoundedHeroAsksForAPotionWhileThePlayerThinks) {
    struct Story : BattleStory {
        std::vector<Bubble> Bubbles{};
        void ShowBubble(const Bubble& bubble) override { Bubbles.push_back(bubble); }
    } story;
    BattleStory::Use(&story);
    Rules->HealSpeak_Enabled = true;
    Rules->HealSpeak_Interval = 1;
    Rules->HealSpeak_MinTime = 4;
    Rules->HealSpeak_CounterIncrease = 1;
    Rules->HealSpeak_CounterMax = 2;
    GameHero& hero = AddHero(1, 55, {1, 1}, 3);
    hero.UpdateStat(Stat::LifeMax, 12);
    hero.UpdateStat(Stat::PotionsLeftInTurn, 1);
    hero.IsPlayerCharacter = true;

    Board->ShowAndStart();
    Frames(8);
    EXPECT_TRUE(story.Bubbles.empty());
    Frames(5);
    ASSERT_EQ(story.Bubbles.size(), 1u);
    EXPECT_EQ(story.Bubbles[0].Speaker, &hero.SpeechPosition());
    // Within 35 frames of this point a second bubble would break the pause between two requests.
    Frames(35);
    EXPECT_EQ(story.Bubbles.size(), 1u) << "not so soon";
    Frames(20);
    EXPECT_EQ(story.Bubbles.size(), 2u);

    hero.UpdateFromShortJSON(engine::Json::Parse(R"({"e":"sick=1"})"));
    Frames(100);
    EXPECT_EQ(story.Bubbles.size(), 2u) << "none would help him";
    hero.UpdateFromShortJSON(engine::Json::Parse(R"({"e":""})"));
    // Life 3 of 12 made him ask; 4 of 12, exactly a third, must not.
    hero.UpdateStat(Stat::Life, 4);
    Frames(100);
    EXPECT_EQ(story.Bubbles.size(), 2u) << "a third of his life is enough";
    // The story is a local object registered by its address, so it has to be withdrawn before it
    // goes out of scope.
    BattleStory::Forget(story);
}
