/*
 * Asks the controller which tutorials a screen would start, and opens and closes the battle panel
 * to see that hints need the battle's tag, stop with the panel and come back when it opens again.
 */
#include "TutorialTest.h"
#include "screens/flow/tutorials/TutorialController.h"

class TutorialControllerTest : public TutorialTest {
  protected:
    // Tells two cases apart: "none" if the controller has no list for the screen, and an empty
    // string if the list is there but holds no tutorial.
    static std::string Leading(const GUIScreen& screen) {
        const auto tutorials = TutorialController::GetTutorialsToActivateOnScreen(screen);
        if (!tutorials) return "none";
        std::string tags;
        for (const TutorialController* one : *tutorials) tags += one->Index;
        return tags;
    }
};

TEST_F(TutorialControllerTest, GivesHintsOnlyInBattlesWithItsTagWhileThePanelIsOpen) {
    EXPECT_EQ(Leading(*ThePanel), "");
    EXPECT_EQ(Leading(*ThePanel->PanelPauseMenu), "none");
    Begin("other");
    SetLeft(1, 1);
    Foe->Select();
    EXPECT_EQ(Shown(), "");
    ThePanel->GoBack();
    Frames(10);

    Game->Tags.insert("tut1B");
    EXPECT_EQ(Leading(*ThePanel), "tut1B");
    Show();
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");
    ThePanel->GoBack();
    Frames(10);
    // A listener left behind would still answer after the panel has closed.
    EXPECT_FALSE(ThePanel->OnHeroSelectionChanged.HasListeners());
    Show();
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");
}

TEST_F(TutorialControllerTest, IsForgottenWithItsScene) {
    Game->Tags.insert("tut1B");
    EXPECT_EQ(Leading(*ThePanel), "tut1B");
    engine::Destroy(*ThePanel->Host().Find("FirstBattle"));
    Frames(1);
    EXPECT_NE(Leading(*ThePanel), "tut1B");
}
