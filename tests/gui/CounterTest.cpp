/*
 * Checks how numbers on screen follow the values behind them: a single counter, the currency bar
 * of the campaign and the experience bar of a hero. A new value becomes a target at once while the
 * label counts towards it over several frames, so the tests look before, during and after the
 * count. Tests that need server data put a hub on an inactive object and make it current before
 * the widgets are loaded. Finish and level callbacks are noted in Told(), in the order in which
 * they come.
 */
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/GuiTest.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/counters/InfoBarCampaign.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

namespace {

using Names = std::vector<std::string>;

class CounterTest : public GuiTest {
  protected:
    static std::string Shown(const std::string& label) { return At<engine::Label>(label).Text(); }
};

TEST_F(CounterTest, ANumberWaitsThenCountsToItsNewValue) {
    Load(R"(<widget name="Gold"><GUICounter Label="Number" TimerDuration="1"/>
                <widget name="Number"><Label/></widget></widget>)");
    auto& gold = At<GUICounter>("Gold");
    gold.FinishCallback = [] { Told().push_back("there"); };
    EXPECT_EQ(gold.UpdateValue(1000, 0.5f), 0) << "the first value is there at once";
    // The result is the change of the target, 1500 - 1000 = 500, not of the number shown; setting
    // the same target again gives 0.
    EXPECT_EQ(gold.UpdateValue(1500, 0.5f), 500);
    EXPECT_EQ(gold.UpdateValue(1500, 0.5f), 0);
    // With frames of 0.02 s the three waits end at 0.48 s, 1.02 s and 1.62 s: before the delay of
    // 0.5 s is over, within the count of one second, and after its end at 1.5 s.
    Frames(24);
    EXPECT_EQ(Shown("Number"), "1.000");
    Frames(27);
    EXPECT_NE(Shown("Number"), "1.000");
    EXPECT_EQ(TakeTold(), Names{});
    Frames(30);
    EXPECT_EQ(Shown("Number"), "1.500");
    EXPECT_EQ(TakeTold(), Names{"there"});
    gold.UpdateValue(1000, 0);
    Frames(45);
    const std::string half = Shown("Number");
    gold.UpdateValue(900, 0);
    Frames(1);
    // These are strings, compared character by character. That agrees with the order of the
    // numbers only while both have four digits, as "999" would be greater than "1.000".
    EXPECT_LE(Shown("Number"), half) << "he has bought again: it does not go up";
    gold.UpdateValue(100, 0);
    Frames(5);
    gold.Host().SetActive(false);
    EXPECT_EQ(Shown("Number"), "100") << "hidden, it does not count on";
    // All three later counts were cut short, two by a new target and one by hiding, and none of
    // them may call FinishCallback.
    EXPECT_EQ(TakeTold(), Names{});
}

TEST_F(CounterTest, MoneySpentTwiceInAFrameAddsUpAlsoWhileTheBarIsHidden) {
    LoadGui(R"(<use template="gui/counters/InfoBarCampaign"/>)");
    auto& bar = *InfoBarCampaign::Instance;
    const auto gems = [&bar] { return bar.GemCounter->Label->Text(); };
    bar.Show();
    bar.SetGems(1000);
    bar.ModifyGems(-50, false);
    // The second change must start from the target 950, not from the 1.000 still shown, to arrive
    // at 920.
    bar.ModifyGems(-30, false);
    EXPECT_EQ(gems(), "1.000");
    Frames(60);
    EXPECT_EQ(gems(), "920");
    bar.Hide();
    Frames(15);
    EXPECT_FALSE(bar.Host().IsActive());
    bar.ModifyGems(80, false);
    EXPECT_EQ(gems(), "1.000") << "at once";
}

TEST_F(CounterTest, MoneyIsHeardWhenItIsPaidNotWhenItIsAwarded) {
    LoadGui(R"(<use template="gui/counters/InfoBarCampaign"/>)");
    engine::Object::Create("Sounds").Add<SoundConfig>().PayCoinsSound = engine::Sound::Of({0, 0}, 1, 44100);
    auto& bar = *InfoBarCampaign::Instance;
    bar.Show();
    bar.SetGems(1000);
    bar.AddCurrencies({.Gems = 50});
    EXPECT_EQ(engine::Object::FindActive("TempAudio"), nullptr);
    // No frame passes before the next check, so the sound has to start within this call.
    bar.ModifyGems(-50, true);
    EXPECT_NE(engine::Object::FindActive("TempAudio"), nullptr);
}

TEST_F(CounterTest, LootIsCountedOnceWhateverNewsComeMeanwhile) {
    engine::Object& object = engine::Object::Create("Hub");
    object.SetActive(false);  // so that it sends no requests
    auto& hub = object.Add<Quillvane::GameManager>();
    auto& campaign = object.Add<ServerCampaign>();
    hub.ServerCampaign = campaign;
    hub.MakeCurrent();
    LoadGui(R"(<use template="gui/counters/InfoBarCampaign"/>)");
    auto& bar = *InfoBarCampaign::Instance;
    const auto gold = [&bar] { return bar.GoldCounter->Value(); };
    campaign.Gold = 130;  // 30 of it are loot
    bar.Withhold({.Gold = 30});
    bar.Show();
    // The bar shows the campaign's gold less what is still withheld: 130 - 30 = 100.
    EXPECT_EQ(gold(), 100);
    bar.UpdateCounters();
    EXPECT_EQ(gold(), 100);
    bar.CountLoot({.Gold = 20});
    EXPECT_EQ(gold(), 120);
    campaign.Gold = 5;  // the player has spent it in the shop
    bar.UpdateCounters();
    // 10 of the loot are still withheld, and 5 - 10 would be negative, so the bar stops at 0.
    EXPECT_EQ(gold(), 0);
    bar.CountLoot({.Gold = 10});
    bar.CountLoot({.Gold = 10});  // no loot is left to count
    EXPECT_EQ(gold(), 5);
}

class LevelBarTest : public CounterTest {
  protected:
    void SetUp() override {
        CounterTest::SetUp();
        engine::Object& object = engine::Object::Create("Hub");
        object.SetActive(false);  // so that it sends no requests
        auto& hub = object.Add<Quillvane::GameManager>();
        hub.ServerRules = std::make_shared<ServerRules>();
        // Level n begins at entry n - 1, so level 2 runs from 100 to 300 and level 3 is the last.
        hub.ServerRules->LevelXPTiers = {0, 100, 300};
        hub.MakeCurrent();
        Load(R"(<widget name="Hero"><GUILevelBar CounterLevel="Level" SliderXP="Bar" CounterXP="Amount"/>
                    <widget name="Level"><Label/></widget><widget name="Amount"><Label/></widget>
                    <widget name="Bar"><Slider/></widget></widget>)");
        _bar = &At<GUILevelBar>("Hero");
    }
    void Count(int from, int to) {
        // Starts from a known level, also when an earlier count has left the bar higher up.
        _bar->SetXP(from);
        _bar->Count(
            from, to, [] { Told().push_back("end"); },
            [](int level) { Told().push_back("level " + std::to_string(level)); });
    }
    GUILevelBar* _bar = nullptr;
};

TEST_F(LevelBarTest, ShowsTheProgressWithinTheLevel) {
    struct Case {
        int XP;
        std::string Level, Amount;
        float Bar;
    };
    // The bar never looks empty: it starts at 0.1 and the progress fills the other 0.9. For 150
    // that is 0.1 + 0.9 * 50 / 200 = 0.325. The 99 after 300 checks that the bar comes back from
    // "Max".
    for (const Case& one : {Case{0, "1", "0 / 100", 0.1f},
                            {150, "2", "50 / 200", 0.325f},
                            {300, "3", "Max", 1},
                            {99, "1", "99 / 100", 0.991f}}) {
        _bar->SetXP(one.XP);
        EXPECT_EQ(Shown("Level"), one.Level);
        EXPECT_EQ(Shown("Amount"), one.Amount);
        EXPECT_FLOAT_EQ(At<engine::Slider>("Bar").Value(), one.Bar);
    }
}

TEST_F(LevelBarTest, ACountTellsEachLevelThenItsEnd) {
    Count(90, 320);
    // 90 frames are 1.8 s. A steady count of 2 s passes 300 after 210 of 230 points, at about 1.83
    // s, so level 3 is just not told yet.
    Frames(90);
    EXPECT_EQ(TakeTold(), Names{"level 2"});
    Frames(15);
    EXPECT_EQ(TakeTold(), (Names{"level 3", "end"}));
    Count(95, 100);  // a small difference takes less time
    Frames(27);
    EXPECT_EQ(TakeTold(), (Names{"level 2", "end"}));
}

TEST_F(LevelBarTest, ACountThatIsStoppedAtItsLastLevelTellsNoEnd) {
    _bar->SetXP(95);
    _bar->Count(
        95, 100, [] { Told().push_back("end"); }, [this](int) { _bar->StopAndSetXP(100); });
    // 0.8 s is longer than the same count needs in the test before, so an "end" that was still to
    // come would be seen.
    Frames(40);
    EXPECT_EQ(Shown("Level"), "2");
    EXPECT_EQ(TakeTold(), Names{});
}

}  // namespace
