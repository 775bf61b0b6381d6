/*
 * Asks for a text and hands it to a callback once it passes the caller's check and, where consent
 * is required, the checkmark is set. Show and ShowMultiLine set up the field differently and share
 * Open, which resets what the last question left behind. A call that comes while the box is open
 * waits through WhenFree. Consent, cancel label and cancel callback belong to one question and
 * have to be set after Open. A refused answer leaves the box open, while OK and cancel leave
 * through Hide, which drops the draft before the callback runs.
 */
#include "gui/boxes/MessageBoxInput.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/Documents.h"
#include "gui/elements/ColorGroup.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "gui/text/Drafts.h"
#include "gui/text/RichTextLinkHandler.h"

AUTHORED(MessageBoxInput, GUIElement, Title, Text, InputText, InputTextLayout, CheckboxContainer,
         CheckmarkImage, CheckboxText, CheckboxTextLinkHandler, ColorCheckmarkInactive, ColorCheckmarkActive,
         ColorCheckmarkGlow, LabelError, ExtraButtonsContainer, ButtonCancel, ClickOK, ClickCancel,
         ClickCheckmark, Show_TermsOfService, Show_Privacy);

namespace {

constexpr int LineLength = 24;
constexpr float LineHeight = 130, TextHeight = 430;

// Makes the key for a draft: "Name" with the prefilled text "Bob" gives "Name", a line break and
// "Bob". The same title with another prefilled text therefore has its own draft.
std::string Question(const std::string& title, const std::string& inputText) {
    return title + "\n" + inputText;
}

// Hides the error message, if there is a root: the gallery shows the box without one.
void HideError() {
    if (GUIRoot::Instance) GUIRoot::Instance->ErrorMessage->Hide();
}

}  // namespace

engine::Ref<MessageBoxInput> MessageBoxInput::Instance;

void MessageBoxInput::DoAwake() {
    Wake(*this);
    InputText->Changed.Add(this, [this](const std::string&) { ShowErrorLine(false); });
}

// ---- showing ----------------------------------------------------------------------------------------------

void MessageBoxInput::Show(const std::string& title, const std::string& text, const std::string& inputText,
                           DoneCallback done, bool allowCancel, ValidateTextHandler validate) {
    // The lambda copies all arguments, since the caller's strings may be gone by the time the box
    // is free. It then starts again from the top, so the field is not touched while another
    // question uses it.
    if (IsOpen())
        return WhenFree(title, [=, this] { Show(title, text, inputText, done, allowCancel, validate); });
    // Sets the limit anew each time, so one that a caller puts on the field after showing, as
    // RequestBoxes::Ask does, lasts for a single question.
    SetField(LineLength, false, LineHeight);
    Open(title, text, inputText, std::move(done), allowCancel, std::move(validate));
}

void MessageBoxInput::ShowMultiLine(const std::string& title, const std::string& text,
                                    const std::string& inputText, int maxLength, DoneCallback done,
                                    bool allowCancel, ValidateTextHandler validate) {
    if (IsOpen())
        return WhenFree(title, [=, this] {
            ShowMultiLine(title, text, inputText, maxLength, done, allowCancel, validate);
        });
    SetField(maxLength, true, TextHeight);
    Open(title, text, inputText, std::move(done), allowCancel, std::move(validate));
}

void MessageBoxInput::SetField(int maxLength, bool multiLine, float height) {
    InputText->CharacterLimit = maxLength;
    InputText->MultiLine = multiLine;
    // A short answer is selected as a whole, so typing replaces it; a long text is not, so that
    // one key can't wipe it.
    InputText->SelectsAll = !multiLine;
    if (InputText->Shown)
        InputText->Shown->SetDown(multiLine ? engine::TextDown::Top : engine::TextDown::Midline);
    if (InputTextLayout) InputTextLayout->SetMinHeight(height);
}

void MessageBoxInput::Open(const std::string& title, const std::string& text, const std::string& inputText,
                           DoneCallback done, bool allowCancel, ValidateTextHandler validate) {
    HideError();
    _allowCancel = allowCancel;
    if (ButtonCancel) ButtonCancel->SetActive(allowCancel);
    _validateFunction = std::move(validate);
    CheckboxContainer->SetActive(false);
    ExtraButtonsContainer->SetActive(false);
    CheckboxTextLinkHandler->Clear();
    ColorCheckmarkGlow->SetColor(0);
    _requireCheckmark = _checkmarkChecked = false;
    // With the checkmark off this only sets the inactive colour and returns, which is why the glow
    // and the error line are reset separately here.
    RefreshCheckmark();
    ShowErrorLine(false);
    Title->SetText(title);
    Text->SetText(text);
    _question = Question(title, inputText);
    Drafts::Show(*InputText, _question, inputText);
    _doneCallback = std::move(done);
    // Without this, cancelling could call the function of an earlier question. TellCancelled must
    // therefore come after the box is shown.
    _cancelled = {};
    SetCancelLabel("cancel");
    FadeIn();
}

// Title and prefilled text must be the same as in the later call that shows the box, or the kept
// answer is not found.
void MessageBoxInput::KeepAnswer(const std::string& title, const std::string& inputText,
                                 const std::string& answer) {
    Drafts::Keep(Question(title, inputText), answer);
}

void MessageBoxInput::SetCancelLabel(const std::string& label) {
    if (auto* text = ButtonCancel ? ButtonCancel->GetBelow<engine::Label>(engine::Parts::All) : nullptr)
        text->SetText(label);
}

void MessageBoxInput::EnableCheckBoxTOSandPrivacy(bool hasAgreed) {
    CheckboxContainer->SetActive(true);
    ExtraButtonsContainer->SetActive(true);
    CheckboxText->SetText(
        "I agree to the Quillvane <link=\"tos\"><#DDC369>Terms of Service</color></link> and "
        "<link=\"privacy\"><#DDC369>Privacy Policy</color></link>.");
    CheckboxTextLinkHandler->SetLinkCallback("", [this] { ClickCheckmark(); });
    CheckboxTextLinkHandler->SetLinkCallback("tos", [this] { Show_TermsOfService(); });
    CheckboxTextLinkHandler->SetLinkCallback("privacy", [this] { Show_Privacy(); });
    _requireCheckmark = true;
    // Set before the refresh, which reads it. A player who has agreed before starts with the
    // checkmark on and can answer at once.
    _checkmarkChecked = hasAgreed;
    RefreshCheckmark();
    _requireCheckmarkErrorText = "Please agree to our Terms of Service and Privacy Policy before continuing.";
}

void MessageBoxInput::ShowReason(const std::string& text) {
    LabelError->SetText(text);
    ShowErrorLine(true);
}

void MessageBoxInput::Show_TermsOfService() {
    HideError();
    Documents::Instance().Show_TermsOfService();
}
void MessageBoxInput::Show_Privacy() {
    HideError();
    Documents::Instance().Show_PrivacyPolicy();
}

void MessageBoxInput::ClickCheckmark() {
    _checkmarkChecked = !_checkmarkChecked;
    RefreshCheckmark();
}

// Turning the checkmark on also clears the warning from a refused OK. Turning it off gives no
// warning until the next OK.
void MessageBoxInput::RefreshCheckmark() {
    CheckmarkImage->SetColor(_checkmarkChecked ? ColorCheckmarkActive : ColorCheckmarkInactive);
    if (!_checkmarkChecked) return;
    ColorCheckmarkGlow->SetColor(0);
    ShowErrorLine(false);  // the error line may say that the checkmark is missing
}

void MessageBoxInput::ShowErrorLine(bool show) { LabelError->Host().Parent()->SetActive(show); }

// ---- answers ----------------------------------------------------------------------------------------------

void MessageBoxInput::ClickOK() {
    // A second tap while the box fades out must not answer again.
    if (IsLeaving()) return;
    HideError();  // the message belongs to the last attempt
    std::string text = InputText->Text();
    std::string error;
    // Works on a copy of the field's text. Changes made by the check reach the callback but are
    // not written back to the field. After a refusal the callbacks stay in place for the next
    // attempt.
    if (_validateFunction && !_validateFunction(text, error)) {
        GUIRoot::Instance->ErrorMessage->Show(error, 1);
        return;
    }
    // Comes after the text check, so if both fail the player first sees what is wrong with the
    // text.
    if (_requireCheckmark && !_checkmarkChecked) {
        LabelError->SetText(_requireCheckmarkErrorText);
        ShowErrorLine(true);
        ColorCheckmarkGlow->SetColor(1);
        return;
    }
    engine::LogInfo("INPUT BOX CLICK OK");
    Hide();
    // The draft is already forgotten here, so a callback that calls KeepAnswer does not lose what
    // it keeps. The member is emptied first, so a question opened by the callback keeps its own
    // function.
    if (const DoneCallback done = std::exchange(_doneCallback, {})) done(text);
}

void MessageBoxInput::OnSubmit() {
    // In a field of several lines, submitting does not answer; that takes the OK button.
    if (!InputText->MultiLine) ClickOK();
}

void MessageBoxInput::ClickCancel() {
    if (IsLeaving()) return;
    HideError();
    // Without permission to cancel, the call has only hidden the error message, and the question
    // stays open.
    if (!_allowCancel) return;
    Hide();
    if (const auto cancelled = std::exchange(_cancelled, {})) cancelled();
}

// Calls neither callback. Code that closes the box directly gets no answer, and the draft is lost.
void MessageBoxInput::Hide() {
    HideError();
    Drafts::Forget(_question);  // the question has been answered or given up
    FadeOut();
}
