/*
 * Drives the feedback box from opening it to the server's answer. SetUp builds a small tree of
 * screens and opens the box with a contact and a priority chosen, so that a test can send at once.
 * Send() enters a text, clicks OK and returns how many requests have gone out so far. The tests
 * then answer, spoil or abandon a request and look at the banner, the message box and the text
 * that is left.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "gui/screens/InGameMessage.h"
#include "screens/flow/feedback/ModalFeedback.h"
#include "state/upward/RunningBattle.h"
#include "support/ScriptedServer.h"

namespace {

// The fixture is itself the running battle, but counts as one only after RunningBattle::Use(this).
// TearDown takes it out first, before the fixture is destroyed.
class ModalFeedbackTest : public ScriptedServer, protected RunningBattle {
  protected:
    void SetUp() override {
        engine::StartEngine();
        ScriptedServer::SetUp();
        engine::Prototype::Enter(
            engine::Build(engine::ParseNode(
                R"(<scene><use template="config/All"/><widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot">
                <at path="Screens"><use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="PanelInGame"/>
                    <use template="Screen" name="PanelInGame"><GUIScreen ScreenContent="Content"/></use>
                </use></at>
                <at path="Boxes"><use template="screens/flow/feedback/FeedbackButton" name="FeedbackButton"/>
                    <use template="screens/flow/feedback/ModalFeedback">
                        <ModalFeedback GlobalFeedbackButton="FeedbackButton" GlobalFeedbackButtonTooltip="FeedbackButton/Tooltip" ShowFeedbackButtonEverywhere="true"/></use></at>
            </use></widget></scene>)",
                "test.xml")),
            nullptr, true);
        Frames(3);
        Connect();
        GUIRoot::Instance->Host().Find("Screens/MainGUI")->Get<GUIScreen>()->Show();
        Open();
    }
    void TearDown() override {
        RunningBattle::Use(nullptr);
        ScriptedServer::TearDown();
        engine::ResetEngine();
    }
    int32_t CurrentBattle() override { return 41; }

    static ModalFeedback& Box() { return *ModalFeedback::Instance; }
    static bool IsOpen() { return Box().Host().IsActive(); }
    static std::string Banner() {
        const InGameMessage& banner = *GUIRoot::Instance->ErrorMessage;
        return banner.Host().IsActive() ? banner.Title->Text() : "";
    }
    static void Open() {
        Box().Show();
        Box().ClickContact();
        Box().ClickPriority(2);
        Frames(5);
    }
    size_t Send(const std::string& text) {
        Box().InputText->SetText(text);
        Box().ClickOK();
        return Connector->Sent.size();
    }
};

std::string Times(int count, const std::string& letter) {
    std::string text;
    for (int i = 0; i < count; ++i) text += letter;
    return text;
}

TEST_F(ModalFeedbackTest, TakesTextsOf10To3000CharactersInAnyScript) {
    // The second letter takes three bytes in UTF-8, so 9 of them are 27 bytes and 3000 are 9000.
    // The limits hold only if characters are counted and not bytes.
    for (const std::string letter : {"a", "\u8c93"}) {
        Connector->Sent.clear();
        EXPECT_EQ(Send(Times(9, letter)), 0u);
        EXPECT_EQ(Banner(), "Text too short.");
        EXPECT_EQ(Send(Times(3001, letter)), 0u);
        EXPECT_EQ(Banner(), "Text too long.");
        for (const int length : {10, 3000}) {
            ASSERT_EQ(Send(Times(length, letter)), 1u) << length;
            EXPECT_EQ(Connector->Sent[0]->QueryValues().Get("prio"), "2");
            AnswerWithoutNews();
            Frames(3);
            EXPECT_FALSE(IsOpen());
            EXPECT_EQ(MessageBox::Instance->Title->Text(), "Feedback submitted");
            EXPECT_EQ(Box().InputText->Text(), "");
            // A sent text closes the box, so it is opened again, and the list is emptied so that
            // the next length counts from 0.
            Connector->Sent.clear();
            Open();
        }
    }
}

TEST_F(ModalFeedbackTest, ATextThatCouldNotBeSentIsKept) {
    ASSERT_EQ(Send("The owl is gone."), 1u);
    // While the request is open, going back does not close the box and a second OK sends nothing,
    // so the count stays at 1.
    Box().OnBack();
    EXPECT_TRUE(IsOpen()) << "while it is on its way";
    EXPECT_EQ(Send("The owl is gone."), 1u);
    // After an unreadable reply the box can be closed, and the text has to be there when it opens
    // again.
    Answer("no JSON");
    Frames(3);
    EXPECT_EQ(Banner(), "No answer from the server. Your text may have arrived.");
    Box().OnBack();
    EXPECT_FALSE(IsOpen());
    Open();
    EXPECT_EQ(Box().InputText->Text(), "The owl is gone.");
    Box().ClickOK();
    ASSERT_EQ(Connector->Sent.size(), 2u);
    // Abandon() ends the request without a reply. The button has to work again and the box has to
    // close, as after a failed answer.
    VaneConnector::Abandon(*Connector->Sent.back());
    EXPECT_TRUE(Box().ButtonOK->Interactable()) << "nobody will answer";
    Box().OnBack();
    EXPECT_FALSE(IsOpen());
}

TEST_F(ModalFeedbackTest, TellsWhereThePlayerIs) {
    const auto place = [this] {
        Send("The owl is gone.");
        // The data is read before the answer. The message that follows is then closed, so that it
        // does not cover the screen in the next round.
        const std::string data = Connector->Sent.back()->QueryValues().Get("data");
        AnswerWithoutNews();
        Frames(3);
        MessageBox::Instance->ClickOK();
        return data;
    };
    EXPECT_EQ(place(), R"({"screen":"PanelInGame"})");
    // From here on a battle and a modal screen are known, and each adds its key. In the first call
    // both keys are left out, not sent empty.
    RunningBattle::Use(this);
    GUIRoot::Instance->RegisterModalScreen(*MessageBoxPay::Instance);
    Open();
    EXPECT_EQ(place(), R"({"screen":"PanelInGame","gameID":"41","modal":"MessageBoxPay"})");
}

}  // namespace
