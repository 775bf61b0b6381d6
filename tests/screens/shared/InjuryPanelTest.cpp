/*
 * Checks that an InjuryPanel shows a scar per injury, adds a countdown at three injuries, and
 * vanishes once the hero is well. Shown() condenses the visible state into a short string.
 */
#include "engine/ui/Label.h"
#include "screens/shared/InjuryPanel.h"
#include "state/cards/ServerHero.h"
#include "support/UiTest.h"

namespace {

class InjuryPanelTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        Panel =
            Load(R"(<widget name="Panel"><InjuryPanel Scars="A; B; C" CounterContainer="Box" Counter="Time"/>
            <widget name="A"/><widget name="B"/><widget name="C"/>
            <widget name="Box"><widget name="Time"><Label/></widget></widget></widget>)")
                .GetBelow<InjuryPanel>(engine::Parts::All);
        // 3725 seconds are 1 h 2 min 5 s, so the counter starts with "01".
        Hero->InjuryTimer->StartTimer(3725, 3725);
    }
    std::string Shown(int injuries) {
        Hero->Injuries = injuries;
        Panel->SetHero(Hero);
        Frame();
        // Tells a hidden panel from a visible one without scars, which would give an empty string.
        if (!Panel->Host().IsActive()) return "nothing";
        std::string shown;
        for (const auto& scar : Panel->Scars)
            if (scar->IsActive()) shown += "x";
        return shown + (Panel->CounterContainer->IsActive() ? " " + Panel->Counter->Text() : "");
    }
    InjuryPanel* Panel = nullptr;
    std::shared_ptr<ServerHero> Hero = std::make_shared<ServerHero>();
};

TEST_F(InjuryPanelTest, ShowsScarsAndTheTimeUntilTheHeroIsWell) {
    EXPECT_EQ(Shown(1), "x");
    // Compares just the hours, as the rest of the counter runs on.
    EXPECT_EQ(Shown(3).substr(0, 6), "xxx 01");
    Hero->Injuries = 0;  // the hero's record says that he is well again
    // SetHero() is not called again: the panel must notice the change by itself within a frame.
    Frame();
    EXPECT_FALSE(Panel->Host().IsActive());
    EXPECT_EQ(Shown(2), "xx");
}

}  // namespace
