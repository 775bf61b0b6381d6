/*
 * Shows one message at a time in a single box that is set up anew for each. Show either fills the
 * box at once, puts the message in the queue of FadingBox, or drops it as a repeat. A click leads
 * to Close, which hides the box and then calls the matching callback. Hiding clears both
 * callbacks, so an answer is given once at most.
 */
#include "gui/boxes/MessageBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButtonHold.h"
#include "gui/screens/GUIRoot.h"
#include "net/boxes/NetBoxes.h"

AUTHORED(MessageBox, GUIElement, Content, Body, Title, Text, ButtonOK, ButtonCancel, ButtonOKHold, BackDark,
         BackParch, TypeContainer, WayOut, ClickOK, ClickCancel, ClickScreen);

namespace {

constexpr float Height = 576, TallHeight = 1020, ButtonRow = 106;
constexpr std::string_view ErrorOnDark = "<#FF9A7A>";

// Lightens the red of errors, which can't be read on the dark background.
std::string ForDarkBack(std::string text) {
    // The search goes on from the start of the replacement, so ErrorOnDark must not contain
    // ErrorRed, or the loop would not end.
    for (size_t at = 0; (at = text.find(NetBoxes::ErrorRed, at)) != std::string::npos;)
        text.replace(at, NetBoxes::ErrorRed.size(), ErrorOnDark);
    return text;
}

// Identifies a message. The title comes first and ends with a line break, which TakeBack relies
// on.
std::string Words(const std::string& title, const std::string& text) { return title + "\n" + text; }

void SetLabels(engine::Object& button, const std::string& text) {
    for (engine::Label* label : button.GetAllBelow<engine::Label>(engine::Parts::All)) label->SetText(text);
}

}  // namespace

engine::Ref<MessageBox> MessageBox::Instance;

void MessageBox::Show(const std::string& title, const std::string& text, bool allowScreenClickCancel,
                      Callback clickOK, Callback clickCancel) {
    Show(title, text, allowScreenClickCancel, std::move(clickOK), std::move(clickCancel), Look());
}

void MessageBox::Show(const std::string& title, const std::string& text, bool allowScreenClickCancel,
                      Callback clickOK, Callback clickCancel, const Look& look) {
    const std::string question = Words(title, text);
    // A last message doesn't wait: it takes over the box even if it is open, and the callbacks of
    // the message shown until then are replaced without being called.
    if (look.IsLast) {
        ComeBeforeAll();
    } else if (IsOpen()) {
        // Several requests may fail for the same reason: the player reads it once.
        const bool isAnswered = clickOK || clickCancel;
        // A message with a callback is queued even if its words are a repeat, as its caller needs
        // the answer. One without is dropped if the same words are on show or waiting.
        if (isAnswered || (question != _question && !IsWaiting(question)))
            WhenFree(question,
                     [=, this] { Show(title, text, allowScreenClickCancel, clickOK, clickCancel, look); });
        return;
    }
    engine::LogInfo("SHOW MESSAGE: " + title + " : " + text);
    _question = question;
    // The box is reused, so the hold set up for an earlier message has to go; Init below runs only
    // for messages that ask for a long press.
    ButtonOKHold->Clear();
    _allowScreenClickCancel = allowScreenClickCancel;
    if (look.RequireOKLongPress) ButtonOKHold->Init([this] { ClickOKHold(); });
    _clickOKCallback = std::move(clickOK);
    _clickCancelCallback = std::move(clickCancel);
    Title->SetText(title);
    Text->SetText(look.Back == BackType::Dark ? ForDarkBack(text) : text);
    ButtonOK->SetActive(look.ShowOKButton);
    ButtonCancel->SetActive(look.ShowCancelButton);
    // Tests the member, as `clickOK` has been moved from by now. The hint appears where a tap on
    // the screen cancels a real choice and no cancel button shows that.
    WayOut->SetActive(_clickOKCallback && allowScreenClickCancel && !look.ShowCancelButton &&
                      !look.SizeTall && !look.IsNotice);
    const bool hasButtons = look.ShowOKButton || look.ShowCancelButton;
    Body->Rect()->SetOffsets({0, hasButtons ? ButtonRow : 0}, {0, 0});
    BackDark->SetActive(look.Back == BackType::Dark);
    BackParch->SetActive(look.Back == BackType::Parchment);
    Text->SetStyle(look.Back == BackType::Parchment ? "ink" : "text");
    // Shows the icon whose name equals the type; an empty or unknown type hides them all.
    for (engine::Object* icon : TypeContainer->Children())
        icon->SetActive(!look.Type.empty() && icon->Name() == look.Type);
    SetLabels(*ButtonOK, look.OKButtonLabel + (look.RequireOKLongPress ? " (hold)" : ""));
    SetLabels(*ButtonCancel, look.CancelButtonLabel);
    Content->Rect()->SetHeight(look.SizeTall ? TallHeight : Height);
    FadeIn();
}

void MessageBox::ComeBeforeAll() {
    // The waiting messages are dropped for good, and their callbacks are not called.
    ForgetWaiting([](const std::string&) { return true; });
    if (GUIRoot::Instance) Host().SetParent(&GUIRoot::Instance->Host(), engine::Keep::Local);
}

void MessageBox::TakeBack(const std::string& title) {
    // The line break in `start` makes the whole title count: "Error" doesn't match a message
    // titled "Error 2".
    const auto isMeant = [start = Words(title, "")](const std::string& question) {
        return question.starts_with(start);
    };
    ForgetWaiting(isMeant);
    // Hides without going through Close, so neither callback runs.
    if (IsOpen() && isMeant(_question)) Hide();
}

bool MessageBox::NeedsHold() const { return ButtonOKHold && ButtonOKHold->IsWorking(); }

void MessageBox::ClickOK() {
    // While a long press is required, a plain click does nothing, and only ClickOKHold can
    // confirm.
    if (!NeedsHold()) Close(_clickOKCallback);
}
void MessageBox::ClickOKHold() {
    if (NeedsHold()) Close(_clickOKCallback);
}
void MessageBox::ClickCancel() { Close(_clickCancelCallback); }
void MessageBox::ClickScreen() {
    if (_allowScreenClickCancel) Close(_clickCancelCallback);
}

void MessageBox::Close(Callback& answer) {
    // `answer` refers to a member that OnHide clears, so the callback must be moved out before
    // Hide. It is called last, so that a message it shows finds the box closed and comes before
    // the waiting ones.
    const Callback callback = std::move(answer);
    Hide();
    if (callback) callback();
}

void MessageBox::OnHide() {
    // Also releases whatever the callbacks have captured.
    _clickOKCallback = _clickCancelCallback = {};
    HideAtOnce();
}
