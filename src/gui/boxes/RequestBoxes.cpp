/*
 * Translates the messages and questions of requests into calls on the boxes and turns the buttons
 * back into the request's callback. A question waits until the input box is free, then is shown
 * and given its extra settings in one go.
 */
#include "gui/boxes/RequestBoxes.h"

#include "engine/authored/Registry.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(RequestBoxes, Component);

std::function<void()> RequestBoxes::ShowLoading(const std::string& text) {
    return LoadingBox::Instance ? LoadingBox::Instance->Show(text) : NetBoxes::ShowLoading(text);
}

// Calls Hide even if the box is not shown, since this tells the screens that no box is open.
void RequestBoxes::RequestEnded() {
    if (LoadingBox::Instance && !LoadingBox::Instance->IsNeeded()) LoadingBox::Instance->Hide();
}

void RequestBoxes::ShowMessage(const Message& message) {
    if (!MessageBox::Instance) return;
    MessageBox::Look look;
    if (message.OnParchment) look.Back = MessageBox::BackType::Parchment;
    look.ShowOKButton = message.HasOK;
    look.ShowCancelButton = message.HasCancel;
    look.OKButtonLabel = message.OKLabel;
    look.CancelButtonLabel = message.CancelLabel;
    look.IsLast = message.EndsSession;
    // Splits one callback in two: OK calls it with true, cancel with false. Without a callback
    // both are empty.
    const auto answer = [done = message.Done](bool accepted) {
        return done ? MessageBox::Callback([done, accepted] { done(accepted); }) : nullptr;
    };
    MessageBox::Instance->Show(message.Title, message.Text, message.ClosesByTapBeside, answer(true),
                               answer(false), look);
}

void RequestBoxes::Ask(const Question& question) {
    // Waits here and not in Show: if Show put the question off, the settings that follow it would
    // change the question still on screen.
    if (MessageBoxInput* box = MessageBoxInput::Instance.Get())
        box->WhenFree(question.Title, [box, question] { Ask(*box, question); });
}

void RequestBoxes::Ask(MessageBoxInput& box, const Question& question) {
    box.Show(
        question.Title, question.Text, question.Prefilled,
        [done = question.Done](const std::string& answer) {
            if (done) done(true, answer);
        },
        question.HasCancel, question.Validate);
    box.SetCancelLabel(question.CancelLabel);
    box.TellCancelled([done = question.Done] {
        if (done) done(false, "");
    });
    // Must follow Show, which sets the box's own limit. A value of 0 or less keeps that limit.
    if (question.CharacterLimit > 0) box.InputText->CharacterLimit = question.CharacterLimit;
    if (question.NeedsTerms) box.EnableCheckBoxTOSandPrivacy(question.HasAgreed);
    // Must come last: with HasAgreed set, enabling the checkbox hides the error line and the
    // reason would vanish.
    if (!question.Reason.empty()) box.ShowReason(question.Reason);
}

void RequestBoxes::ShowConnectionError(const std::string& text) {
    if (GUIRoot::Instance) GUIRoot::Instance->ShowConnectionError(text);
}
