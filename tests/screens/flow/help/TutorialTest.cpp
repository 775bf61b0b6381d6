/*
 * Drives the tutorial in a small scene of its own and reads the outcome from the message box.
 * Triggers are registered first, then ShowTutorial is asked for a text and given a callback for
 * the time after it. Closing the box with Read lets the next waiting text come, so the tests
 * alternate between Open and Read.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBoxInfo.h"
#include "screens/flow/help/Tutorial.h"
#include "state/campaign/ServerDeck.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"
#include "support/Hub.h"

namespace {

using Trigger = Tutorial::Trigger;

class HelpTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        HubTest::SetUp();
        Connect();
        constexpr const char* scene = R"(<scene><use template="config/All"/><widget name="Canvas"><Canvas/>
            <use template="gui/screens/GUIRoot"><GameUserData/><GameOptions/><Tutorial EnableTutorials="true"/></use></widget></scene>)";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Frames(2);
    }
    void TearDown() override {
        HubTest::TearDown();
        engine::ResetEngine();
    }
    // An empty title stands for a closed box, so a test can also check that nothing more is shown.
    static std::string Open() {
        const MessageBoxInfo& box = *MessageBoxInfo::Instance;
        return box.Host().IsActive() ? box.Title->Text() : "";
    }
    void Read() {
        MessageBoxInfo::Instance->ClickOK();
        Frames(5);
    }
};

TEST_F(HelpTest, TextsAreReadOneAfterAnotherAndOnlyOnce) {
    // Seven registrations lead to four texts: the second Cards is a duplicate, and HeroDamaged and
    // NA open nothing.
    for (const Trigger met : {Trigger::Cards, Trigger::Classes, Trigger::Cards, Trigger::HeroDamaged,
                              Trigger::NA, Trigger::DeckSize, Trigger::Skill})
        Tutorial::RegisterTrigger(met);
    std::string read;
    int shown = 0;
    // The callers a to d each get a text and must wait for it to be read. The fifth finds none, so
    // its callback runs at once and "e" comes first in the result.
    for (const char* name : {"a", "b", "c", "d", "e"})
        shown += Tutorial::Instance->ShowTutorial([&read, name] { read += name; }) ? 1 : 0;
    EXPECT_EQ(shown, 4);
    EXPECT_EQ(read, "e") << "for whom nothing was left";
    Tutorial::RegisterTrigger(Trigger::Cards);
    EXPECT_FALSE(Tutorial::Instance->ShowTutorial({})) << "it is open";

    for (const char* title : {"Ability Cards", "Hero Classes", "Deck Size", "Hero Skills"}) {
        EXPECT_EQ(Open(), title);
        Read();
    }
    EXPECT_EQ(Open(), "");
    EXPECT_EQ(read, "eabcd");
    Tutorial::RegisterTrigger(Trigger::Skill);
    EXPECT_FALSE(Tutorial::Instance->ShowTutorial({}));
}

TEST_F(HelpTest, HelpOnEquipmentIsSkippedIfTheGearIsWorn) {
    const auto deck = std::make_shared<ServerDeck>(1);
    Campaign->Decks.Set(1, deck);
    deck->SetHeroEquipmentID(0, 0, 202);
    deck->SetHeroEquipmentID(0, 1, 211);
    Tutorial::RegisterTrigger(Trigger::Equipment);
    EXPECT_FALSE(Tutorial::Instance->ShowTutorial({}));
    deck->SetHeroEquipmentID(0, 1, 0);
    // Registered again, so the check does not depend on whether the refusal above kept the
    // trigger.
    Tutorial::RegisterTrigger(Trigger::Equipment);
    EXPECT_TRUE(Tutorial::Instance->ShowTutorial({}));
}

TEST_F(HelpTest, HelpOnDeckSizeNamesTheCurrentRules) {
    Rules->DeckSizeMaximum = 80;
    const std::string clause = "less than 10 class cards per hero", last = "at least 8 class cards per hero";
    // With 0 the text must leave out both clauses on class cards, with 8 it must contain them and
    // end with the second.
    for (const int32_t own : {0, 8}) {
        Rules->Deck_MinCardsPerHero = own;
        Tutorial::Instance->ForceShowTutorial(Trigger::DeckSize);
        const std::string text = MessageBoxInfo::Instance->Text->Text();
        EXPECT_NE(text.find("up to 80 cards"), std::string::npos);
        EXPECT_EQ(text.find(clause) != std::string::npos, own > 0);
        EXPECT_EQ(text.ends_with(last), own > 0);
        Read();
    }
    EXPECT_FALSE(Tutorial::HasSeenTutorial(Trigger::DeckSize)) << "he asked for it";
    Tutorial::RegisterTrigger(Trigger::DeckSize);
    EXPECT_TRUE(Tutorial::Instance->ShowTutorial({}));
}

// If a long press attacks, inspecting is left to a tap, so the text must follow the option.
TEST_F(HelpTest, HelpOnInspectingNamesTheGestureOfTheOptions) {
    for (const auto& [option, gesture] :
         {std::pair(LongpressOption::Attack, "TAPPING"), std::pair(LongpressOption::Inspect, "LONG PRESS")}) {
        GameOptions::Instance->Longpress = option;
        Tutorial::Instance->ForceShowTutorial(Trigger::Inspect);
        EXPECT_NE(MessageBoxInfo::Instance->Text->Text().find(gesture), std::string::npos) << gesture;
        Read();
    }
}

}  // namespace
