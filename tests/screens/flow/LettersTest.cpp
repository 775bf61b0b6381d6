// Letters, and the list of ignored players, with requests that are refused, late or lose their reply, against
// the real server.
#include "AccountTest.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "net/chat/ChatNetwork2.h"
#include "net/messages/MessageNetwork.h"
#include "screens/flow/feedback/ModalFeedback.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "screens/social/clan/PanelClan.h"
#include "screens/social/people/ModalUserClanBox.h"
#include "screens/social/people/ModalUserMessageBox.h"
#include "state/player/ServerUser.h"

namespace {

// Both tests of requests spoil the action "messages", act through a box, and compare Known before
// and after the letters are loaded again.
class LettersTest : public AccountTest {
  protected:
    static constexpr int32_t Villager = 1000001;
    static MessageNetwork& Inbox() { return *MessageNetwork::Instance; }
    // Has to carry the same ID as Villager, because Known looks for letters to that ID.
    static std::shared_ptr<ServerUser> Somebody() {
        return std::make_shared<ServerUser>(engine::Json::Parse(R"({"uid":1000001,"un":"Tansy"})"));
    }
    void Spoil(const std::string& fault) const {
        Server.Control("fault", R"({"a":"messages",)" + fault + "}");
    }
    // The player's letters to the villager, newest first, and "ignored" if he ignores the villager.
    static std::string Known() {
        // Each letter is followed by a comma and a space, also the last one: a single letter gives
        // "Hello!, ", and "Hello!, ignored" once he ignores the villager.
        std::string known;
        for (const auto& letter : Inbox().GetMessages(0))
            if (letter->ToUserID == Villager) known += letter->Text + ", ";
        return known + (Inbox().IsIgnoring(Villager) ? "ignored" : "");
    }
    static void ExpectEverywhere(const std::string& expected) {
        EXPECT_EQ(Known(), expected);
        // The client's own letters are dropped first, so the second comparison sees only those
        // that the server sends.
        Inbox().Messages.clear();
        Inbox().LoadMessages(0);
        EXPECT_TRUE(Until([] { return !MessageNetwork::IsLoadingMessages(); }));
        EXPECT_EQ(Known(), expected);
    }
    // The tests tell these faults apart by comparing pointers, which works because their loops
    // take the values from these very constants.
    static constexpr const char *Refused = R"("do":"error","code":"MESSAGE","text":"Not now.")",
                                *Late = R"("do":"late","seconds":14)", *Lost = R"("do":"cut","carriedOut":1)";
};

TEST_F(LettersTest, ALetterIsSentOnceOrNotAtAll) {
    ModalUserMessageBox& box = *ModalUserMessageBox::Instance;
    std::string written;
    for (const char* fault : {Late, Lost}) {
        box.ShowPrepareMessageToUser(Somebody());
        Frames(30);
        box.InputText->SetText(fault == Late ? "Is this your owl?" : "It bites.");
        // The newest letter goes in front, as in Known. After the second round this is "It bites.,
        // Is this your owl?, ", and a letter sent twice would appear twice.
        written = box.InputText->Text() + ", " + written;
        Spoil(Refused);
        box.ClickOK();
        // The button can be pressed again once the refusal is in. The box must still be open then,
        // with the text in it for the second try.
        ASSERT_TRUE(Until([&] { return box.ButtonOK->Interactable(); }));
        EXPECT_TRUE(box.Host().IsActive()) << "he can try once more";
        Spoil(fault);
        box.ClickOK();
        ASSERT_TRUE(Until([&] { return !box.Host().IsActive(); }));
        ExpectEverywhere(written);
    }
}

// The letter to the villager is expected at every step, which also shows that ignoring him takes
// no letter away.
TEST_F(LettersTest, ClientAndServerAgreeOnWhomThePlayerIgnores) {
    ModalUserClanBox& box = *ModalUserClanBox::Instance;
    Inbox().SendMessage(Villager, "Hello!", {}, {});
    ASSERT_TRUE(Until([] { return Known() == "Hello!, "; }));
    box.ShowUser(Somebody());
    ASSERT_TRUE(Until([&] { return box.Host().IsActive() && !box.LoadingUser->IsActive(); }));
    const auto isTicked = [&] { return box.ImageIgnoreCheckmark->IsActive(); };
    Spoil(Refused);
    box.ClickUserIgnore();
    // The tick appears with the tap, before any answer, and the refusal has to take it back.
    EXPECT_TRUE(isTicked());
    EXPECT_TRUE(Until([&] { return !isTicked(); }));
    ExpectEverywhere("Hello!, ");
    MessageBox::Instance->ClickOK();
    // Each tap turns the setting round: the late request ignores the villager, and the one with
    // the lost reply ends that. Carried out twice, the second would leave him ignored.
    for (const char* fault : {Late, Lost}) {
        Spoil(fault);
        box.ClickUserIgnore();
        // The tick already changes with the tap and so gives no sign of an answer; a fixed number
        // of frames passes instead.
        Frames(300);
        EXPECT_EQ(isTicked(), fault == Late);
        ExpectEverywhere(fault == Late ? "Hello!, ignored" : "Hello!, ");
    }
}

// The game loads again after a maintenance, for example.
TEST_F(LettersTest, UnsentWordsAreKeptWhenTheGameLoadsAgain) {
    // Open shows the box and returns its input. It is called again after the load, so that no
    // pointer to an input is kept across it.
    struct Box {
        const char* Words = "";
        std::function<engine::TextInput*()> Open{};
    };
    // The order matters. The clan's description is read without opening anything, so it relies on
    // the entry before it, and the checks at the end use the entries 0 and 5.
    const Box boxes[] = {{"Is this your owl?",
                          [] {
                              ModalUserMessageBox::Instance->ShowPrepareMessageToUser(Somebody());
                              return ModalUserMessageBox::Instance->InputText.Get();
                          }},
                         {"Owl Tower",
                          [] {
                              PanelClan::Instance->ShowCreateClan();
                              return PanelClan::Instance->NewClanNameInput.Get();
                          }},
                         {"We hoot.", [] { return PanelClan::Instance->NewClanDescriptionInput.Get(); }},
                         {"Hello!",
                          [] {
                              ModalChatPanel::Instance->Show();
                              return ModalChatPanel::Instance->MessageInput.Get();
                          }},
                         {"The owl flies backwards.",
                          [] {
                              ModalFeedback::Instance->Show();
                              return ModalFeedback::Instance->InputText.Get();
                          }},
                         {"Be brave, all of you!", [] {
                              // "Be brave!" is the text offered at first. The unsent words have to
                              // win over it when the box opens again.
                              MessageBoxInput::Instance->ShowMultiLine("Clan Message", "", "Be brave!", 200,
                                                                       {});
                              return MessageBoxInput::Instance->InputText.Get();
                          }}};
    // The instances are tested first because this is also asked while the game is loading.
    const auto isReady = [] {
        return Quillvane::GameManager::Instance && Quillvane::GameManager::Instance->ReadyToPlay() &&
               ChatNetwork2::Instance && ChatNetwork2::Instance->IsConnected();
    };
    ASSERT_TRUE(Until(isReady));
    for (const Box& box : boxes) box.Open()->SetText(box.Words);
    engine::Scenes::Load("maingame");
    // Without these frames, the state from before the load could still count as ready.
    Frames(2);
    ASSERT_TRUE(Until(isReady));
    for (const Box& box : boxes) EXPECT_EQ(box.Open()->Text(), box.Words);

    // Giving up or sending ends the keeping of words: the message box offers its first text again,
    // and the letter's input is empty.
    MessageBoxInput::Instance->ClickCancel();
    EXPECT_EQ(boxes[5].Open()->Text(), "Be brave!") << "given up";
    ModalUserMessageBox::Instance->ClickOK();
    ASSERT_TRUE(Until([] { return !ModalUserMessageBox::Instance->Host().IsActive(); }));
    EXPECT_EQ(boxes[0].Open()->Text(), "") << "sent";
}

}  // namespace
