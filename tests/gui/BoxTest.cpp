/*
 * Opens the message boxes under GUIRoot, answers them by taps, the back key or direct calls, and
 * compares the recorded answers with what the player should have caused. The boxes are reached
 * through Instance and shared, so a new question can meet a box still in use; several tests check
 * what then waits, replaces or is dropped. Opening and closing take time, which Frames lets pass
 * before a test looks at the result.
 */
#include "engine/core/Pool.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/GuiTest.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInfo.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/boxes/MessageBoxListSelect.h"
#include "gui/boxes/MessageBoxPay.h"
#include "gui/boxes/PopupAnimText.h"
#include "net/boxes/NetBoxes.h"

namespace {

class BoxTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        Load(R"(<use template="gui/screens/GUIRoot"/>)");
        Frames(2);
    }
    static bool IsOpen(const char* box) { return engine::Object::FindActive(box) != nullptr; }
    // Sends a tap to the centre of the button, so the tap has to find it by its place on the
    // screen. A failed ASSERT leaves this helper and not the test that called it.
    static void Click(const std::string& path) {
        engine::Object* button = engine::Object::FindActive(path);
        ASSERT_TRUE(button) << path;
        Tap(glm::vec2(button->Transform().ToWorld({button->Rect()->Local().Center(), 0})));
    }
    static void Back() { GUIRoot::Instance->ClickBackKey(); }
    std::vector<std::string> Answers{};
    // Makes a callback that records its text. The order and number of entries in Answers then tell
    // which callbacks ran and how often.
    std::function<void()> Answer(const std::string& text) {
        return [this, text] { Answers.push_back(text); };
    }
};

TEST_F(BoxTest, AMessageIsAnsweredOnceAndItsCallbackMayShowTheNext) {
    MessageBox& box = *MessageBox::Instance;
    // The box is shown again from within its own callback, so the closing of the first message
    // must not take the second with it.
    box.Show("One", "", false, [&] { box.Show("Two", "", true, Answer("ok"), Answer("cancel")); });
    Frames(20);
    Back();
    EXPECT_TRUE(IsOpen("MessageBox")) << "it wants a word";
    Click("MessageBox/Panel/Buttons/ButtonOK");
    Frames(20);
    EXPECT_EQ(box.Title->Text(), "Two");
    Back();
    Frames(2);
    EXPECT_FALSE(IsOpen("MessageBox"));
    EXPECT_EQ(Answers, (std::vector<std::string>{"cancel"}));
}

TEST_F(BoxTest, NewQuestionsWaitUntilTheOpenOnesAreAnswered) {
    MessageBox& box = *MessageBox::Instance;
    const auto next = [&] {
        const std::string title = box.Title->Text();
        box.ClickOK();
        Frames(2);
        return title;
    };
    // A question asked from a callback comes before those that already wait, so "Really?" follows
    // "End turn?" directly. The two equal errors become one, and TakeBack removes a waiting
    // question by its title without calling it.
    box.Show("End turn?", "", true, [&] { box.Show("Really?", "", true, Answer("really")); });
    for (int i = 0; i < 2; ++i) box.Show("Game Error", "No answer.");
    box.Show("Game Problem", "", false, Answer("to the menu"));
    box.Show("Attack?", "", false, Answer("attacked"));
    box.TakeBack("Attack?");
    EXPECT_EQ(next(), "End turn?");
    EXPECT_EQ(next(), "Really?");
    EXPECT_EQ(next(), "Game Error") << "once";
    EXPECT_EQ(next(), "Game Problem");
    EXPECT_FALSE(IsOpen("MessageBox"));
    EXPECT_EQ(Answers, (std::vector<std::string>{"really", "to the menu"}));
}

TEST_F(BoxTest, TheEndOfTheSessionComesFirstAndNothingLiesOverIt) {
    MessageBox& box = *MessageBox::Instance;
    const auto uncover = LoadingBox::Instance->Show("Processing purchase...");
    // Input is off and the loading box is up, and still the tap on OK has to arrive, because the
    // end of the session takes precedence over both.
    GUIRoot::Instance->InputEnabled(false);
    box.Show("Resign?", "", true, Answer("resigned"));
    box.Show("Purchase", "", false, Answer("read"));
    NetBoxes::Message end{.Title = "Signed Out", .Done = [&](bool) { Answers.emplace_back("begins anew"); }};
    end.EndsSession = true;
    NetBoxes::Instance().ShowMessage(end);
    box.Show("Game Error", "");
    Frames(20);
    EXPECT_EQ(box.Title->Text(), "Signed Out");
    Click("MessageBox/Panel/Buttons/ButtonOK");
    Frames(2);
    EXPECT_EQ(Answers, (std::vector<std::string>{"begins anew"}));
}

TEST_F(BoxTest, AQuestionWaitsWhileThePlayerWritesAnotherAnswer) {
    MessageBoxInput& box = *MessageBoxInput::Instance;
    const auto answered = [&](const std::string& text) { Answers.push_back(text); };
    box.ShowMultiLine("Description", "", "", 99, answered);
    box.InputText->SetText("We are");
    NetBoxes::Question name{.Title = "Username", .Prefilled = "Ann", .CharacterLimit = 14};
    name.Done = [&](bool, const std::string& text) { Answers.push_back(text); };
    NetBoxes::Instance().Ask(name);
    // The name question waits and changes nothing in the open box, not even the limit of 99; its
    // own limit of 14 applies once the description is answered.
    EXPECT_EQ(box.Title->Text(), "Description");
    EXPECT_EQ(box.InputText->CharacterLimit, 99);
    box.ClickOK();
    Frames(2);
    EXPECT_EQ(box.InputText->CharacterLimit, 14);
    box.ClickOK();
    Frames(20);
    EXPECT_FALSE(IsOpen("MessageBoxInput"));
    EXPECT_EQ(Answers, (std::vector<std::string>{"We are", "Ann"}));
}

TEST_F(BoxTest, SeveralErrorBannersAreShownOneAfterTheOther) {
    const std::string& shown = GUIRoot::Instance->ConnectionErrorLabel->Text();
    for (const char* text : {"Purchase Failed", "Purchase Failed", "Claim Failed"})
        GUIRoot::Instance->ShowConnectionError(text);
    Frames(20);
    EXPECT_EQ(shown, "Purchase Failed");
    Frames(120);
    EXPECT_EQ(shown, "Claim Failed");
}

TEST_F(BoxTest, AnErrorIsLegibleOnTheDarkBackToo) {
    const std::string error = "<i><#A31919FF>Too late.</color></i>";
    MessageBox::Instance->Show("Game Error", error);
    // The dark red is replaced by a lighter one for the default back; on parchment the markup
    // stays as given.
    EXPECT_EQ(MessageBox::Instance->Text->Text(), "<i><#FF9A7A>Too late.</color></i>");
    MessageBox::Instance->Hide();
    MessageBox::Instance->Show("Game Error", error, false, {}, {}, {.Back = MessageBox::BackType::Parchment});
    EXPECT_EQ(MessageBox::Instance->Text->Text(), error);
}

TEST_F(BoxTest, ADangerousAnswerHasToBeHeld) {
    MessageBox& box = *MessageBox::Instance;
    const auto leave = [&] {
        Answers.emplace_back("left");
        box.Show("That failed", "", false, Answer("read"));
    };
    box.Show("Leave", "", false, leave, {}, {.RequireOKLongPress = true});
    Frames(20);
    Click("MessageBox/Panel/Buttons/ButtonOK");
    EXPECT_TRUE(Answers.empty());
    const engine::Object& button = *engine::Object::FindActive("MessageBox/Panel/Buttons/ButtonOK");
    const auto at = glm::vec2(button.Transform().ToWorld({button.Rect()->Local().Center(), 0}));
    // The hold of 60 frames gives the answer while the finger is still down, and its callback
    // opens a new box under the finger. Letting go must not press that box's OK, or "read" would
    // follow "left".
    Press(at);
    Frames(60);
    Release(at);
    EXPECT_EQ(Answers, (std::vector<std::string>{"left"}));
    EXPECT_TRUE(IsOpen("MessageBox")) << "letting go answers nothing else";
}

TEST_F(BoxTest, AnInputIsTakenAfterItsCheckAndTheConsentToTheTerms) {
    MessageBoxInput& box = *MessageBoxInput::Instance;
    const auto show = [&] {
        box.Show(
            "Name", "", "  Ann ", [&](const std::string& name) { Answers.push_back(name); }, false,
            [](std::string& text, std::string& error) {
                // The check may rewrite both arguments: it sets the reason in advance, cuts the
                // text down to its first word and accepts more than two letters. "  Ann " becomes
                // "Ann", and "x" is refused.
                error = "Too short";
                text = text.substr(text.find_first_not_of(' '));
                text = text.substr(0, text.find(' '));
                return text.size() > 2;
            });
    };
    show();
    box.EnableCheckBoxTOSandPrivacy();
    Frames(20);
    box.InputText->SetText("x");
    box.ClickOK();
    EXPECT_TRUE(engine::Object::FindActive("ErrorMessage"));
    // Passes the check as "Mira", but the terms are not yet accepted, so nothing is answered until
    // ClickCheckmark.
    box.InputText->SetText(" Mira ");
    box.ClickOK();
    EXPECT_TRUE(Answers.empty()) << "the terms";
    EXPECT_TRUE(engine::Object::FindActive("ErrorLine"));
    box.ClickCheckmark();
    box.ClickOK();
    box.ClickOK();  // a double tap
    EXPECT_EQ(Answers, (std::vector<std::string>{"Mira"}));
    show();  // asks again, as after a refusal by the server
    // With true the consent counts as given, so OK works without the checkmark.
    box.EnableCheckBoxTOSandPrivacy(true);
    box.ShowReason("Taken.");
    Frames(20);
    EXPECT_TRUE(engine::Object::FindActive("ErrorLine"));
    box.InputText->SetText("Mirela");
    EXPECT_FALSE(engine::Object::FindActive("ErrorLine"));
    box.ClickOK();
    EXPECT_EQ(Answers.back(), "Mirela") << "he has agreed already";
    show();  // without terms this time, and while the box still fades out
    // Long enough for the old fade-out to end, which must not close the box that has been shown
    // anew.
    Frames(40);
    EXPECT_TRUE(IsOpen("MessageBoxInput"));
    box.ClickOK();
    EXPECT_EQ(Answers.back(), "Ann");
}

TEST_F(BoxTest, AListThatIsShownTwiceIsFilledOnce) {
    MessageBoxListSelect& box = *MessageBoxListSelect::Instance;
    const auto choose = [&](int index, const std::string& item) {
        Answers.push_back(std::to_string(index) + item);
    };
    box.Show("A", {"x", "y"}, choose);
    Frames(3);
    box.Show("B", {"a", "b", "c"}, choose, "a");
    Frames(30);
    ASSERT_EQ(box.ListContent->ChildCount(), 3);
    box.ListContent->Child(0)->Get<engine::Button>()->Press();
    EXPECT_TRUE(Answers.empty()) << "it is the one that he has";
    box.ListContent->Child(2)->Get<engine::Button>()->Press();
    EXPECT_EQ(Answers, (std::vector<std::string>{"2c"}));

    box.Show("C", {"a"}, choose);
    Frames(20);
    Tap({5, 5});
    EXPECT_FALSE(IsOpen("MessageBoxListSelect"));
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens()) << "back belongs to the screen again";
}

TEST_F(BoxTest, ThePriceBoxAnswersOnceUnlessItStaysOpen) {
    MessageBoxPay& box = *MessageBoxPay::Instance;
    const auto pay = [&](const std::string& kind, int) { Answers.push_back(kind); };
    box.Show("Heal", "", nullptr, 0, 25, false, pay, {}, {});
    Frames(20);
    box.ClickOK();
    box.ClickOK();
    EXPECT_EQ(Answers.size(), 1u);
    Frames(20);
    box.Show("Heal", "", nullptr, 0, 25, false, pay, {}, {});
    // With HideOnOK off each OK is answered, so two more make three.
    box.HideOnOK = false;
    box.ClickOK();
    box.ClickOK();
    EXPECT_EQ(Answers.size(), 3u);
}

TEST_F(BoxTest, BackClosesOnlyTheTopmostBoxAndOnlyIfItMayBeClosed) {
    MessageBoxPay& price = *MessageBoxPay::Instance;
    const auto ask = [&](bool mayLeave) {
        price.Show("Refill?", "", nullptr, 0, 25, mayLeave, {}, Answer("kept the gems"), {});
    };
    ask(true);
    // The info box lies over the price box, so the first back belongs to it and the second to the
    // price box, which is why "kept the gems" is recorded later.
    MessageBoxInfo::Instance->Show("Renown", "", Answer("read"));
    Frames(20);
    Back();
    EXPECT_EQ(Answers, (std::vector<std::string>{"read"}));
    Frames(20);
    EXPECT_FALSE(IsOpen("MessageBoxInfo"));
    EXPECT_TRUE(IsOpen("MessageBoxPay"));
    Back();
    Frames(20);
    EXPECT_FALSE(IsOpen("MessageBoxPay"));
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());

    // With mayLeave false back does nothing: its button is not shown, the box stays and no answer
    // is added, and the key press does not pass to the screen below.
    ask(false);
    Frames(20);
    EXPECT_FALSE(IsOpen("ButtonBack")) << "nothing is lit that does nothing";
    Back();
    Frames(20);
    EXPECT_TRUE(IsOpen("MessageBoxPay"));
    EXPECT_TRUE(GUIRoot::Instance->HasActiveModalScreens()) << "what lies below is not reached";
    EXPECT_EQ(Answers, (std::vector<std::string>{"read", "kept the gems"}));
    price.Hide();
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
}

TEST_F(BoxTest, TheBoxOpenedLastComesInFrontOfAllOthers) {
    GUIRoot& root = *GUIRoot::Instance;
    const auto boxes = root.Host().Find("Boxes")->GetAllBelow<IGUIModalScreen>(engine::Parts::All);
    EXPECT_GT(boxes.size(), 4U);
    // Takes all ordered pairs, so the order in the scene cannot decide: of boxes A and B, both A
    // over B and B over A have to hold.
    for (IGUIModalScreen* below : boxes)
        for (IGUIModalScreen* above : boxes) {
            root.RegisterModalScreen(*below);
            root.RegisterModalScreen(*above);
            EXPECT_EQ(root.ModalScreen(), above) << "drawn below the other box";
        }
}

TEST_F(BoxTest, TheLoadingBoxIgnoresBackAndPopUpsCallBackAtTheirEnd) {
    // Each Show gives back a function that ends its own entry. Dropping that function ends the
    // entry as well, so after saved is cleared the text goes back to "Purchasing..." and bought()
    // closes the box.
    const auto bought = LoadingBox::Instance->Show("Purchasing...");
    auto saved = LoadingBox::Instance->Show("Saving...");
    Back();
    saved = nullptr;  // the code that should have ended this box is gone
    Frames(2);
    NetBoxes::Instance().RequestEnded();
    EXPECT_TRUE(IsOpen("LoadingBox"));
    EXPECT_EQ(LoadingBox::Instance->TextLabel->Text(), "Purchasing...");
    bought();
    EXPECT_FALSE(IsOpen("LoadingBox"));

    const auto popup = [&](const char* name) -> PopupAnimText& {
        engine::Object& copy = engine::Copy(engine::Template("gui/boxes/PopupAnimText"),
                                            GUIRoot::Instance->Host().Find("OverBoxes"));
        auto& text = *copy.Get<PopupAnimText>();
        text.DoneCallback = Answer(name);
        text.Init(name, "");
        return text;
    };
    // The references become empty once the pop-ups are destroyed. One runs to its end and calls
    // back; the other is switched off in between and goes without a call.
    engine::Ref<PopupAnimText> played = popup("played"), cut = popup("cut off");
    Frames(10);
    cut->Host().SetActive(false);
    Frames(120);
    EXPECT_FALSE(played || cut);
    EXPECT_EQ(Answers, (std::vector<std::string>{"played"}));
}

TEST_F(BoxTest, APooledPopUpDoesNotCallBackItsLastUser) {
    auto& pool = engine::Object::Create("Pool").Add<engine::Pool>();
    pool.Lists = {{.Name = "Damage", .Template = engine::Template("gui/boxes/PopupAnimText")}};
    const auto play = [&](std::function<void()> done) {
        auto* text = pool.Spawn("Damage")->Get<PopupAnimText>();
        // A run without a callback leaves DoneCallback as it was found, so a callback left over
        // from the last user would be called again.
        if (done) text->DoneCallback = std::move(done);
        text->Init("-3", "");
        Frames(120);
        return text;
    };
    const PopupAnimText* first = play(Answer("first"));
    // The same address shows that the pool gave out the used object and not a new copy.
    EXPECT_EQ(play({}), first);
    EXPECT_EQ(Answers, (std::vector<std::string>{"first"}));
}

}  // namespace
