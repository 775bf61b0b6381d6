/*
 * Drives the developers' panel through its click methods and checks what it shows and what it
 * leaves in the stored preferences. Each test starts with the developer switch on and a freshly
 * loaded panel, and TearDown removes both switches again. Log lines go in through PanelDB and are
 * read back from the panel's text, while IsOnDisk looks at the saved file itself.
 */
#include "devtools/panel/DebugPanel.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

// With this preference at 1 the panel has its extra buttons; DebugLog alone brings just the button
// that opens it.
constexpr const char* Developer = "y86_IRTo";
constexpr const char* DebugLog = "optDebugLog";

class DebugPanelTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        VQPlayerPrefs::SetInt(Developer, 1);
        Open();
    }
    void TearDown() override {
        UiTest::TearDown();
        for (const char* key : {Developer, DebugLog}) VQPlayerPrefs::Delete(key);
        // Comes after the deletions, so that PanelDB takes up the cleared switches and the next
        // test does not inherit this one's logging.
        PanelDB::RefreshLogging();
    }
    // A second call loads another panel and points Panel at it, which lets a test see what
    // survives in the preferences.
    void Open() {
        engine::Object& canvas = Load(R"(<use template="devtools/panel/DebugPanel"/>)");
        Panel = canvas.GetBelow<DebugPanel>();
    }
    std::string Shown() const { return Panel->TextContent->Text(); }
    // Reads the file into a new Preferences object, so a value that was changed in memory but not
    // saved does not count.
    bool IsOnDisk(const std::string& key) const {
        return engine::Preferences(engine::DataFolder().Path() / "preferences.json").Has(key);
    }

    DebugPanel* Panel = nullptr;
};

TEST_F(DebugPanelTest, ShowsWhatIsSwitchedOn) {
    struct Case {
        int Developer, DebugLog;
        bool HasPanel, HasButtons;
    };
    for (const Case& c :
         {Case{0, 0, false, false}, {0, 1, true, false}, {1, 0, true, true}, {1, 1, true, true}}) {
        SCOPED_TRACE(fmt::format("developer {} log {}", c.Developer, c.DebugLog));
        VQPlayerPrefs::SetInt(Developer, c.Developer);
        VQPlayerPrefs::SetInt(DebugLog, c.DebugLog);
        PanelDB::RefreshLogging();
        EXPECT_EQ(Panel->ButtonShowDB->IsActive(), c.HasPanel);
        EXPECT_EQ(Panel->PanelExtraButtons->IsActive(), c.HasButtons);
    }
}

TEST_F(DebugPanelTest, KeepsChannelsApartAndTheLastOneOpen) {
    // The two channel names differ in case alone and must not share their lines.
    PanelDB::AddLine("iap", "small");
    PanelDB::AddLine("IAP", "<b>large");
    Panel->ClickShow();
    ASSERT_TRUE(Panel->ButtonsContent->Find("iap"));
    Panel->ButtonsContent->Find("IAP")->GetBelow<engine::Button>()->Press();
    EXPECT_THAT(Shown(), HasSubstr("large"));
    EXPECT_THAT(Shown(), Not(HasSubstr("small")));
    // The match starts after the opening bracket, so it holds however the panel escapes that
    // character.
    EXPECT_THAT(Panel->TextContent->ShownText(), HasSubstr("b>large")) << "a line's own tags are text";

    PanelDB::AddLine("IAP", "later");
    EXPECT_THAT(Shown(), Not(HasSubstr("later"))) << "before the next tap on its channel";
    Panel->ClickClose();
    // Reopening must bring the text up to date and stay on IAP without another tap on the channel.
    Panel->ClickShow();
    EXPECT_THAT(Shown(), HasSubstr("later"));
}

TEST_F(DebugPanelTest, ShowsTheNewestOfManyLines) {
    for (int i = 1; i <= 2000; ++i) PanelDB::AddLine("long", fmt::format("line {}.", i));
    Panel->ClickShow();
    Panel->ClickCat("long");
    EXPECT_THAT(Shown(), HasSubstr("line 1501."));
    EXPECT_THAT(Shown(), Not(HasSubstr("line 1500.")));
    EXPECT_THAT(Shown(), HasSubstr("line 2000."));
    EXPECT_EQ(PanelDB::Lines("long").size(), 2000U);
    // The scroll position is read after a frame, when the new text has been laid out.
    Frame();
    EXPECT_NEAR(Panel->TextScroller->Position().y, 0, 0.01) << "the last line is in view";
}

TEST_F(DebugPanelTest, AsksBeforeItDeletes) {
    struct Case {
        const char* Question;
        void (*Click)(DebugPanel&);
        std::vector<std::string> Keys;
    };
    // The question about debug stands last because it deletes both switches; the checks after the
    // loop rely on that.
    const Case cases[] = {
        {"Clear login settings?",
         [](DebugPanel& panel) { panel.ClickCleLogIn(); },
         {"android_pServiceUse", "android_lServiceUse", "android_lServiceDeviceID",
          "android_lServiceDeviceSecret"}},
        {"Clear rate settings?",
         [](DebugPanel& panel) { panel.ClickRate0(); },
         {"ratedisable", "rateprompt_-1", "ratepromptlater_-1"}},
        {"Disable debug?", [](DebugPanel& panel) { panel.ClickDis(); }, {Developer, DebugLog}}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Question);
        for (const std::string& key : c.Keys) VQPlayerPrefs::SetInt(key, 1);
        // Without this the keys might exist in memory alone, and the checks on the disk would
        // prove nothing about the deletion.
        engine::DevicePreferences().Save();
        Panel->ClickShow();
        c.Click(*Panel);
        EXPECT_EQ(Panel->PanelConfirmText->Text(), c.Question);
        Panel->ClickConfCancel();
        // Cancel must drop the pending action, so an OK that follows it deletes nothing.
        Panel->ClickConfOK();
        for (const std::string& key : c.Keys) EXPECT_TRUE(IsOnDisk(key)) << key;

        c.Click(*Panel);
        Panel->ClickConfOK();
        EXPECT_FALSE(Panel->PanelConfirm->IsActive());
        // The test does not save again after the deletion, so the panel has to do it.
        for (const std::string& key : c.Keys) EXPECT_FALSE(IsOnDisk(key)) << key << " is still on the disk";
    }
    EXPECT_THAT(PanelDB::Lines("rate").back(),
                EndsWith("clearData rateDisable=False nextRatePrompt=0001-01-01 00:00:00 laterRatePrompt=0"));
    EXPECT_FALSE(Panel->Content->IsActive()) << "the log is off";
    EXPECT_FALSE(Panel->ButtonShowDB->IsActive());
}

TEST_F(DebugPanelTest, AnswersTheLastQuestionOnly) {
    std::string done;
    Panel->ShowConfirm("First?", [&] { done += "first"; });
    Panel->ShowConfirm("Second?", [&] { done += "second"; });
    Panel->ClickConfOK();
    // The first OK uses up the action; were it kept, done would read secondsecond.
    Panel->ClickConfOK();
    EXPECT_EQ(done, "second");
}

TEST_F(DebugPanelTest, RemembersItsSwitches) {
    Panel->ClickLoF();
    Panel->ClickPrS();
    // One click on the first switch leaves it at 1, and two on this one bring it back to 0, as the
    // reloaded panel must show.
    Panel->ClickPrS();
    EXPECT_TRUE(IsOnDisk("gpSfal"));
    Open();
    EXPECT_EQ(Panel->ButtonLoginFailText->Text(), "Login\nFail:\n1");
    EXPECT_EQ(Panel->ButtonProvLgText->Text(), "Prov\nLogin:\n0");
}

}  // namespace
