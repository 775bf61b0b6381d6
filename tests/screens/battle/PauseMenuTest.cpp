/*
 * Opens the pause menu over a running battle and checks what it names, when it closes and how it
 * treats the clock. The fixture shows the panel first, because the back key leads into the menu
 * from there. Open and Close wait nine frames, until the fade is through. Time runs out by
 * replacing Game->Expire and calling OnTimerEachSecond by hand. Whatever way leads out of the
 * menu, the clock has to run again, which is why Clock::Pause is compared with 1 so often.
 */
#include "PanelTest.h"
#include "engine/core/Clock.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "screens/battle/panel/PanelInGamePauseMenu.h"
#include "state/rules/ChallengeMode.h"

#include <algorithm>

namespace {

class PauseMenuTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Show();
    }
    static PanelInGamePauseMenu& Menu() { return *PanelInGamePauseMenu::Instance; }
    static void Open() {
        GUIRoot::Instance->ClickBackKey();
        Frames(9);
    }
    static void Close() {
        Menu().ClickBack();
        Frames(9);
    }
};

TEST_F(PauseMenuTest, TheBattleIsPausedWhileTheMenuIsOpen) {
    Game->Name = "Wolf upon the old road";
    // The key is pressed without Open here, to look at the menu after three frames, in the middle
    // of its fade.
    GUIRoot::Instance->ClickBackKey();
    Frames(3);
    EXPECT_LT(Menu().Contents->Opacity(), 1) << "it fades in";
    Frames(6);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), &Menu());
    // Pause works as a factor: 0 while the menu is open, 1 when the battle goes on.
    EXPECT_EQ(engine::Clock::Pause(), 0);
    EXPECT_EQ(Text(Menu().TextLevelName), "Wolf upon\n  the old road");
    EXPECT_EQ(Text(Menu().TextAreaName), "");
    EXPECT_TRUE(Menu().ButtonResign->Interactable());
    Close();
    EXPECT_EQ(engine::Clock::Pause(), 1);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get());

    // This action is still unfinished when the menu opens, yet resigning stays possible.
    Play(R"({"t":"a","s":-1})");
    ThePanel->ShowToast({.Title = "Your Turn", .Seconds = 1});
    Open();
    EXPECT_FALSE(ThePanel->Message->Host().IsActive()) << "it would stand behind the menu";
    EXPECT_TRUE(Menu().ButtonResign->Interactable()) << "the menu holds what moves on the board";
    Close();
    Play(R"({"t":"b"},{"t":"eg"})");
    Open();
    EXPECT_FALSE(Menu().ButtonResign->Interactable()) << "he may have won";
    Close();
    // A toast of this kind outlasts the menu, while the plain message above is taken away when the
    // menu opens.
    ThePanel->ShowToast({.Kind = BattlePanel::ToastKind::Defeat, .Title = "Defeat!"});
    Open();
    Close();
    EXPECT_TRUE(ThePanel->DefeatMessage->Host().IsActiveInTree()) << "he still reads how it ended";
}

TEST_F(PauseMenuTest, FadesOutSteadily) {
    Open();
    Menu().ClickBack();
    const auto opacity = [] {
        float seen = Menu().Contents->Host().IsActiveInTree() ? 1 : 0;
        // The visible opacity is the product of all groups from the contents upwards, so a fade on
        // any level counts. Contents that are switched off count as 0.
        for (const engine::Object* part = &Menu().Contents->Host(); part; part = part->Parent())
            if (const auto* group = part->Get<engine::CanvasGroup>()) seen *= group->Alpha();
        return seen;
    };
    std::vector<float> seen(1, opacity());
    for (int i = 0; i < 5; ++i) Frames(1), seen.push_back(opacity());
    EXPECT_GT(seen.front(), 0.9F);
    // Equal neighbours are allowed, but a rise is not: the menu must not flash up again while it
    // goes.
    EXPECT_TRUE(std::ranges::is_sorted(seen, std::greater())) << testing::PrintToString(seen);
}

TEST_F(PauseMenuTest, NamesTheChallengeOrTheRaidedPlayer) {
    Game->ChallengeMode = std::make_shared<ChallengeMode>();
    Game->ChallengeMode->Title = "Swift";
    Game->ChallengeMode->ID = "eli";
    Open();
    EXPECT_EQ(Text(Menu().TextChallenge), "Swift");
    EXPECT_FALSE(Menu().ChallengeSkull->IsActive());
    Close();
    Game->ChallengeMode = nullptr;
    Game->Type = GameType::Duel;
    Open();
    // Both labels are read together, so this also proves that the challenge of the battle before
    // is no longer named.
    EXPECT_EQ(Text(Menu().TextChallenge) + Text(Menu().TextWarOpponent), Util::Foreign("Foe"));
    Close();
    // With no players there is no name to show, and the label has to stay empty.
    Game->Players.Clear();
    Open();
    EXPECT_EQ(Text(Menu().TextWarOpponent), "");
}

TEST_F(PauseMenuTest, ClosesWheneverTheBattlesTimeIsUp) {
    // With two days left the menu shows no time at all.
    Game->Expire = std::make_shared<Timer>(2 * 86400.F);
    Open();
    EXPECT_EQ(Text(Menu().TimeLabel), "");
    // 18182 seconds are 5 hours, 3 minutes and 2 seconds.
    Game->Expire = std::make_shared<Timer>(5 * 3600 + 182.F);
    Menu().OnTimerEachSecond();
    EXPECT_EQ(Text(Menu().TimeLabel), "05:03:02");
    Game->Expire = std::make_shared<Timer>(-1.F);
    Menu().OnTimerEachSecond();
    // The label is asked directly, since Text would give nothing if the closing menu had already
    // hidden it.
    EXPECT_EQ(Menu().TimeLabel->Text(), "Done");
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get());
    // Opening stays possible after the end, but the menu has to notice by itself that the time is
    // up and leave again.
    Open();
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get()) << "it closes again";
    EXPECT_EQ(engine::Clock::Pause(), 1);
}

TEST_F(PauseMenuTest, TheOptionsCloseWhenTheBattlesTimeIsUp) {
    Open();
    Menu().ClickOptions();
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), Menu().MenuOptions.Get());
    Game->Expire = std::make_shared<Timer>(-1.F);
    // The menu lies beneath its options at this moment. Its timer must close both, or the player
    // would be left in the options of a battle that is over.
    Menu().OnTimerEachSecond();
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get());
    EXPECT_FALSE(Menu().MenuOptions->IsVisible());
    EXPECT_EQ(engine::Clock::Pause(), 1);
}

TEST_F(PauseMenuTest, TheQuestionWhetherToResignClosesWhenTheBattleIsOver) {
    Open();
    Menu().ClickResign();
    Frames(5);
    EXPECT_TRUE(MessageBox::Instance->Host().IsActive());
    Game->Expire = std::make_shared<Timer>(-1.F);
    // The question belongs to the menu, so it has to go along with it; an answer would come too
    // late.
    Menu().OnTimerEachSecond();
    Frames(9);
    EXPECT_FALSE(MessageBox::Instance->Host().IsActive());
}

TEST_F(PauseMenuTest, TheMainMenuOpensWithoutEndingTheBattle) {
    Open();
    Tap(*engine::Object::FindActive("ButtonMainMenu"));
    Frames(15);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen()->Host().Name(), "Menu");
    EXPECT_EQ(engine::Clock::Pause(), 1);
    // Leaving for the main menu is no resignation, so no such request may have been sent.
    EXPECT_FALSE(Sent("a", "cancelgame"));
}

TEST_F(PauseMenuTest, ARefusedResignationUnblocksTheInputAndAnAcceptedOneLeadsToTheMenu) {
    // Resigning takes two steps, the button and the box that asks, with frames between them for
    // the box to open.
    const auto resign = [] {
        Menu().ClickResign();
        Frames(5);
        MessageBox::Instance->ClickOK();
        Frames(5);
    };
    Open();
    resign();
    EXPECT_TRUE(GUIRoot::Instance->InputBlocker->IsActive());
    EXPECT_TRUE(Menu().GlowResign->IsActive());
    // A refusal must free the input and end the glow, or the player could neither go on nor try
    // again.
    Answer(R"({"error":"NO"})");
    Frames(3);
    EXPECT_FALSE(GUIRoot::Instance->InputBlocker->IsActive());
    EXPECT_FALSE(Menu().GlowResign->IsActive());

    resign();
    // The answer names battle 41, the one being played, and so the way leads to the menu with the
    // clock running.
    Answer(R"({"cancelGameID":41})");
    Frames(15);
    EXPECT_FALSE(GUIRoot::Instance->InputBlocker->IsActive());
    EXPECT_EQ(GUIScreen::CurrentActiveScreen()->Host().Name(), "Menu");
    EXPECT_EQ(engine::Clock::Pause(), 1);
}

}  // namespace
