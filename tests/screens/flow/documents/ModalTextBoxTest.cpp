/*
 * Runs the modal text box in a loaded scene against a scripted server, whose replies the tests
 * hand over with Answer(). SetUp starts the engine, connects and builds the scene; a test then
 * drives the box through its singleton and reads its text and the two news marks. What was read
 * before has to outlast the box, so the scene can be torn down and built again within a test.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/data/Json.h"
#include "engine/ui/Label.h"
#include "gui/screens/GUIRoot.h"
#include "screens/flow/documents/ModalTextBox.h"
#include "support/ScriptedServer.h"

#include <fmt/format.h>

namespace {

class ModalTextBoxTest : public ScriptedServer {
  protected:
    void SetUp() override {
        engine::StartEngine();
        ScriptedServer::SetUp();
        Connect();
        LoadScene();
    }
    void TearDown() override {
        ScriptedServer::TearDown();
        engine::ResetEngine();
    }
    // Can be called again once the old Canvas is destroyed, which is how a test imitates a new
    // start. Mark and OtherMark are bare widgets whose active state is the news mark.
    static void LoadScene() {
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene><use template="config/All"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Boxes">
                <widget name="Mark"/><widget name="OtherMark"/>
                <use template="screens/flow/documents/ModalTextBox"><ModalTextBox ChangeLogNotifyMainMenu="Mark" ChangeLogNotifyOptions="OtherMark"/></use>
            </at></use></widget></scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        Frames(3);
    }
    static ModalTextBox& Box() { return *ModalTextBox::Instance; }
    static bool HasNews() {
        EXPECT_EQ(Box().ChangeLogNotifyMainMenu->IsActive(), Box().ChangeLogNotifyOptions->IsActive());
        return Box().ChangeLogNotifyMainMenu->IsActive();
    }
    // A change log, the newest entry first, one for each day.
    static std::string Log(int entries) {
        std::string log;
        // The dates step back by 86400 s from 1767312000, which is 2026-01-02 00:00 UTC, so entry
        // 1 falls on 2026-01-01. Entry 0 alone carries the ignore flag.
        for (int i = 0; i < entries; ++i)
            log += fmt::format(R"({}{{"date":{},"items":["No. {}"]{}}})", i == 0 ? "" : ",",
                               1767312000 - i * 86400, i, i == 0 ? R"(,"ignore":1)" : "");
        return "[" + log + "]";
    }
};

TEST_F(ModalTextBoxTest, NewsAreMarkedUntilThePlayerHasReadThem) {
    engine::Clock::Reset(engine::Clock::UnixEpoch + 1767330000 * engine::Clock::TicksPerSecond);
    EXPECT_FALSE(HasNews());
    Answer(Log(25));
    EXPECT_TRUE(HasNews());
    Box().Show_ChangeLog();
    Answer(Log(25));
    EXPECT_FALSE(HasNews());
    const std::string& shown = Box().Text->Text();
    EXPECT_NE(shown.find("<b>2026-01-01</b>\n<size=-8><indent=1%>-<indent=4%>No. 1\n"), std::string::npos)
        << shown;
    EXPECT_NE(shown.find("No. 19"), std::string::npos);
    EXPECT_EQ(shown.find("No. 20"), std::string::npos) << "the older ones are left out";

    // Only the scene is rebuilt, the engine runs on. The same log must not count as news a second
    // time.
    engine::Destroy(*engine::Object::FindActive("Canvas"));
    Frames(2);
    LoadScene();
    Answer(Log(25));
    EXPECT_FALSE(HasNews()) << "after a new start, too";
}

TEST_F(ModalTextBoxTest, ALateOrMissingChangeLogBlocksNothing) {
    // The terms replace the change log while its reply is still open. The eight unusable replies
    // must neither overwrite them nor hold up the order sent afterwards.
    Box().Show_ChangeLog();
    Box().Show("The terms");
    for (int i = 0; i < 8; ++i) {
        Answer("no JSON");
        Frames(30);
    }
    EXPECT_EQ(Box().Text->Text(), "The terms");
    Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
    Frames(2);
    EXPECT_EQ(Connector->Sent.back()->Page, "play");
}

TEST_F(ModalTextBoxTest, ADocumentHasChaptersSectionsAndLinks) {
    // An empty id gives a heading without a number, 2 gives "2. Then", and * becomes a dash. A
    // section within a section moves in one step: its id stands at 8% and its text at 15%.
    const std::string text = Box().FormatJSON(engine::Json::Parse(R"({"title":"Terms","sections":[
        {"id":"","title":"Before","sections":[{"id":"*","text":"See <link=\"a\">our page</link>."}]},
        {"id":"2","title":"Then","sections":[{"id":"2.1","text":"One.","sections":[{"id":"a","text":"Two."}]}]}]})"));
    EXPECT_EQ(text,
              "<b><size=+30>Terms</size></b>"
              "\n\n<b><size=+10>Before</size></b>"
              "\n    -<indent=8%>See <link=\"a\"><#DDC369>our page</color></link>.</indent>"
              "\n\n<b><size=+10>2. Then</size></b>"
              "\n2.1<indent=8%>One.</indent>"
              "\n<indent=8%>a<indent=15%>Two.</indent></indent>");
}

}  // namespace
