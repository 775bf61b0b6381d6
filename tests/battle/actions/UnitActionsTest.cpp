#include "ActionTest.h"
#include "battle/actions/units/PostActionMessage.h"
#include "state/battles/ServerGameUser.h"

using UnitActionsTest = ActionTest;

TEST_F(UnitActionsTest, HeroesAreMovedAndLeave) {
    Play(
        R"({"t":"x","fmv":[{"hid":11,"pos":"6,5"},{"hid":12,"pos":"1,1","t":"tp"},{"hid":99,"pos":"1,1"}]})");
    EXPECT_EQ(Hero(11).Pos(), Coordinate(6, 5));
    EXPECT_EQ(Hero(12).Pos(), Coordinate(1, 1));
    Play(R"({"t":"x","ds":[11,99,12],"dsins":1})");
    EXPECT_FALSE(Board->GetHero(11) || Board->GetHero(12));
    EXPECT_EQ(Board->GetGameUnitAtPos({6, 5}), nullptr);
}

TEST_F(UnitActionsTest, TheBattlesRecordFollows) {
    Play(R"({"t":"x","ugs":{"55":"55|0|f|a||0|3|45|7|2|3|1|1|7"},"WV":{"cwave":2,"tpw":3,"nwt":9,"mf":0}})");
    EXPECT_EQ(Board->Game()->PluginWavesCurrent, 2);
    EXPECT_EQ(Board->Game()->CurrentUser()->HandSize, 3);
}

TEST_F(UnitActionsTest, RulesAndHeroesSpeak) {
    const double seconds = Play(R"({"t":"x","tlk":["1|Halt!","99|Who?"],"ams":["One","Two"]})");
    EXPECT_EQ(Shown(), "says Halt!\nOne\nTwo\n");
    EXPECT_NEAR(seconds, 3.7, 0.5);
    Play(R"({"t":"x","ams":[]})");
}

TEST_F(UnitActionsTest, AMessageFollowsAnAction) {
    const auto actions = Read(R"({"t":"x"})");
    auto& message = PostAction::CreatePostAction<PostActionMessage>(*actions[0]);
    message.MessageText = "Your turn";
    message.Delay = message.DurationBeforeContinue = 1;
    const double start = engine::Clock::Time();
    Board->PerformActions(actions, {}, false);
    Wait([&] { return !Board->PerformingActions(); });
    EXPECT_EQ(Shown(), "Your turn\n");
    EXPECT_NEAR(engine::Clock::Time() - start, 2, 0.5);
}
