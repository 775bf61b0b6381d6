/*
 * Checks that options are stored per player id, outlive the object that holds them, and take over
 * the long-press choice the server sends. Start() replaces the live object with a fresh one, so
 * what a test reads next comes from storage, not from memory.
 */
#include "state/player/GameOptions.h"
#include "support/ScriptedServer.h"

namespace {

class OptionsTest : public ScriptedServer {
  protected:
    GameOptions& Start() {
        if (GameOptions::Instance) engine::Destroy(GameOptions::Instance->Host());
        Frames();
        auto& options = engine::Object::Create("options").Add<GameOptions>();
        Frames();
        return options;
    }
};

TEST_F(OptionsTest, EachPlayerKeepsHisOptionsEvenIfSavedBeforeTheyAreRead) {
    GameOptions& first = Start();
    EXPECT_EQ(first.Longpress, LongpressOption::Inspect);
    Connect();
    first.ShowEnemyHud = true;
    first.ChatSize = ChatSizeOption::Large;
    first.VolumeMusic = 30;
    first.ScreenClick = ScreenClickOption::Option4;
    first.SaveSettings(false);

    // This fresh object saves without having read the player's options; the 30 expected below
    // shows that such a save must not overwrite them.
    Start().SaveSettings(false);  // before the sign-in
    GameOptions& next = Start();
    EXPECT_EQ(next.VolumeMusic, 30);
    EXPECT_FLOAT_EQ(GameOptions::LongPressSeconds(), 1.1F);
    next.SetInitialOptions(engine::Json::Parse(R"({"longPress":1})"));
    EXPECT_EQ(next.Longpress, LongpressOption::Attack);
    EXPECT_EQ(next.ChatSize, ChatSizeOption::Large);

    Network->UserID = 56;
    GameOptions& other = Start();
    other.SetInitialOptions(engine::Json::Parse(R"({"longPress":0})"));
    EXPECT_FALSE(other.ShowEnemyHud);
    Network->UserID = 55;
    // The empty reply names no long press, so Attack is what user 55 had stored, not the 0 just
    // sent for user 56.
    other.SetInitialOptions({});
    EXPECT_TRUE(other.ShowEnemyHud);
    EXPECT_EQ(other.Longpress, LongpressOption::Attack);
}

TEST_F(OptionsTest, CardsStayAsLongAsThePlayerWants) {
    GameOptions& options = Start();
    // Slow picks the first argument, 3, Fast the second, 1, and Manual gives -1 instead of a time.
    for (const auto& [speed, seconds] : {std::pair(CardDisplaySpeedOption::Manual, -1.0F),
                                         {CardDisplaySpeedOption::Slow, 3.0F},
                                         {CardDisplaySpeedOption::Fast, 1.0F}}) {
        options.CardDisplaySpeed = speed;
        EXPECT_EQ(GameOptions::GetCardDisplayTime(3, 1), seconds);
    }
}

}  // namespace
