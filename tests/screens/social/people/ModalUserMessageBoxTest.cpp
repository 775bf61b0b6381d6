/*
 * Drives the box for writing a letter to a player from opening through sending and the server's
 * answer to closing. The tests share one box instance and judge it by the requests held in the
 * connector, the toast and the input field. Answers are fed in by hand, so the time between
 * sending and answering can be looked at by itself. Unsent text belongs to its addressee, which is
 * why the box is reopened for the same or another player.
 */
#include "gui/buttons/GUIButton.h"
#include "gui/screens/InGameMessage.h"
#include "screens/social/chat/ChatRoom.h"
#include "screens/social/people/ModalUserMessageBox.h"
#include "state/player/ServerUser.h"

namespace {

class ModalUserMessageBoxTest : public ChatRoom {
  protected:
    static ModalUserMessageBox& Box() { return *ModalUserMessageBox::Instance; }
    static bool IsOpen() { return Box().Host().IsActive(); }
    static std::string Toast() {
        const InGameMessage& toast = *GUIRoot::Instance->ErrorMessage;
        return toast.Host().IsActive() ? toast.Title->Text() : "";
    }
    static void WriteTo(int32_t id) {
        // A new object with the same name each time, so a kept text can only be found again by the
        // user's ID.
        const auto user = std::make_shared<ServerUser>();
        user->UserID = id;
        user->Name = "Bo";
        Box().ShowPrepareMessageToUser(user);
        Frames(5);
    }
    // Returns the count of all requests so far, so a caller compares it with a count taken before.
    size_t Send(const std::string& text) {
        Box().InputText->SetText(text);
        Box().ClickOK();
        Frames();
        return Connector->Sent.size();
    }
};

TEST_F(ModalUserMessageBoxTest, SendsALetterOf2To300CharactersOnce) {
    WriteTo(1001);
    const size_t before = Connector->Sent.size();
    EXPECT_EQ(Send("a"), before);
    EXPECT_EQ(Toast(), "Message too short.");
    EXPECT_EQ(Send(std::string(301, 'a')), before);
    EXPECT_EQ(Toast(), "Message too long.");
    ASSERT_EQ(Send(std::string(300, 'a')), before + 1);
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("ruid"), "1001");
    Box().ClickOK();
    Box().OnBack();
    EXPECT_TRUE(IsOpen()) << "it is on its way";
    EXPECT_EQ(Connector->Sent.size(), before + 1);
    AnswerWithoutNews();
    Frames();
    EXPECT_FALSE(IsOpen());
    WriteTo(1001);
    EXPECT_EQ(Box().InputText->Text(), "");
}

TEST_F(ModalUserMessageBoxTest, CanBeClosedAfterALongWaitForTheAnswer) {
    WriteTo(1001);
    // Taken before sending, the count is the index the letter will get, by which it is answered
    // later.
    const size_t letter = Connector->Sent.size();
    Send("Come to the well.");
    EXPECT_FALSE(Box().InputText->Interactable()) << "what he adds would not be sent";
    Frames(1, 31);
    Box().OnBack();
    EXPECT_FALSE(IsOpen());
    WriteTo(1002);
    // The late answer must leave the box for 1002 open, yet still drop the text kept for 1001.
    Connector->AnswerWithoutNews(letter);
    Frames();
    EXPECT_TRUE(IsOpen()) << "he writes to somebody else";
    Box().OnBack();
    WriteTo(1001);
    EXPECT_EQ(Box().InputText->Text(), "") << "it has arrived after all";
}

TEST_F(ModalUserMessageBoxTest, KeepsWhatHasNotBeenSent) {
    WriteTo(1001);
    Send("The owl is gone.");
    Answer(R"({"error":"MESSAGE","errortext":"This player cannot be written to."})");
    Frames();
    EXPECT_NE(Toast().find("This player cannot be written to."), std::string::npos);
    Box().OnBack();
    EXPECT_FALSE(IsOpen());
    WriteTo(1001);
    EXPECT_EQ(Box().InputText->Text(), "The owl is gone.");
    Box().OnBack();
    WriteTo(1002);
    EXPECT_EQ(Box().InputText->Text(), "");
}

}  // namespace
