/*
 * Runs the support dialog: a page of common questions, a choice of priority and a page for the
 * player's text, which is then sent to the server. Show resets the dialog and brings back unsent
 * drafts; the Click methods lead from page to page. While a message is being sent the dialog is
 * held and can't be cancelled or edited. Only a success closes it and forgets the drafts, so after
 * an error the text is still there to send again. It also controls a feedback button over the
 * other screens and that button's tooltip.
 */
#include "screens/flow/feedback/ModalFeedback.h"

#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "gui/screens/InGameMessage.h"
#include "gui/text/Drafts.h"
#include "net/session/VaneNetwork.h"
#include "screens/flow/menu/PanelReady.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"
#include "state/upward/RunningBattle.h"

AUTHORED(ModalFeedback, GUIElement, LabelTitle, LabelText, InputTitle, InputText, ButtonOK, PanelInitial,
         PanelSelectPriority, PanelEnterText, Questions, GlobalFeedbackButton, GlobalFeedbackButtonTooltip,
         ShowFeedbackButtonEverywhere, Show, ClickQuestion, ClickContact, ClickPriority, ClickOK,
         ClickCancel);

engine::Ref<ModalFeedback> ModalFeedback::Instance;

namespace {

constexpr size_t ShortestText = 10;  // characters
constexpr int LongestText = 3000;
constexpr auto Lock = "sendFeedback";
constexpr const char *WrittenTitle = "feedback's title", *WrittenText = "feedback";
// Twenty minutes, in the ticks of the clock that OnPaused compares.
constexpr engine::Clock::Ticks TooltipInterval = 20 * 60 * engine::Clock::TicksPerSecond;

InGameMessage& Banner() { return *GUIRoot::Instance->ErrorMessage; }

// Returns a reference, so the empty list used when there are no rules has to be static and outlive
// the call.
const std::vector<TitleTextItem>& CommonQuestions() {
    static const std::vector<TitleTextItem> none;
    const ServerRules* rules = Quillvane::GameManager::Rules();
    return rules ? rules->SupportQuestions : none;
}

// The screen, the battle and the box that are open, as JSON. Empty if only the menu is open.
std::string Whereabouts() {
    // Collected first, so that nothing is written if no place is found. ClickOK then leaves the
    // field out of its package.
    std::vector<std::pair<const char*, std::string>> places;
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    // PanelReady is the menu and is not worth a mention.
    if (screen && screen != PanelReady::Instance.Get()) places.emplace_back("screen", screen->Host().Name());
    if (const int32_t battle = RunningBattle::Instance().CurrentBattle(); battle > 0)
        places.emplace_back("gameID", std::to_string(battle));
    if (const auto* box = dynamic_cast<engine::Component*>(GUIRoot::Instance->GetActiveModalScreen(1)))
        places.emplace_back("modal", box->Host().Name());
    if (places.empty()) return "";
    engine::JsonWriter writer;
    writer.BeginObject();
    for (const auto& [key, name] : places) writer.Member(key, name);
    return writer.EndObject().Text();
}

}  // namespace

void ModalFeedback::DoAwake() {
    Wake(*this);
    // Only the copy that has become Instance is set up; another one stops here and doesn't
    // subscribe.
    if (!(Instance == this)) return;
    InputTitle->SetText("");
    InputText->SetText("");
    InputText->CharacterLimit = LongestText;
    if (GlobalFeedbackButton) GlobalFeedbackButton->SetActive(ShowFeedbackButtonEverywhere);
    if (!VaneNetwork::Instance) return;
    // The button is switched on again with its tooltip at each report of a connection, provided it
    // is wanted everywhere.
    VaneNetwork::Instance->SubscribeStatusUpdated.Subscribe(*this, [this](ServerStatus status, auto&&...) {
        if (status != ServerStatus::connected || !ShowFeedbackButtonEverywhere) return;
        GlobalFeedbackButton->SetActive(true);
        ShowTooltip();
    });
}

// ---- the button over every screen -------------------------------------------------------------------------

void ModalFeedback::ShowTooltip() {
    GlobalFeedbackButtonTooltip->Host().SetActive(true);
    _lastTooltip = engine::Clock::UtcNow();
}

// Acts on the return to the game, not on leaving it. The tooltip comes back only if the button is
// visible and more than the interval has passed since it was last shown.
void ModalFeedback::OnPaused(bool paused) {
    if (paused || !GlobalFeedbackButton || !GlobalFeedbackButton->IsActive()) return;
    if (engine::Clock::UtcNow() - _lastTooltip > TooltipInterval) ShowTooltip();
}

// ---- pages ------------------------------------------------------------------------------------------------

void ModalFeedback::ShowPage(const Part& page, const std::string& title, const std::string& text) {
    // Exactly the given page is active afterwards; the three share one title and one text.
    for (const Part& each : {PanelInitial, PanelSelectPriority, PanelEnterText})
        each->SetActive(each == page);
    LabelTitle->SetText(title);
    LabelText->SetText(text);
}

void ModalFeedback::Show() {
    // A dialog already open keeps its page and the priority chosen.
    if (Host().IsActive()) return;
    _priority = 0;
    Banner().Hide();
    // Undoes a hold that may remain, so that the inputs and the button can be used.
    SetSending(false);
    Drafts::Show(*InputTitle, WrittenTitle);
    Drafts::Show(*InputText, WrittenText);
    FadeIn();
    ShowPage(PanelInitial, "Support / Feedback",
             "Please check if your problem is one of these common issues, or contact us if needed:");
    const auto& known = CommonQuestions();
    // Six labels and four questions hide the last two, together with their parents. Questions
    // beyond the number of labels are not offered.
    for (size_t i = 0; i < Questions.size(); ++i) {
        Questions[i]->Host().Parent()->SetActive(i < known.size());
        if (i < known.size()) Questions[i]->SetText(known[i].Title);
    }
}

// The id is the question's index from 0, in the order in which Show fills the labels. An index
// outside the list throws.
void ModalFeedback::ClickQuestion(int id) {
    const TitleTextItem& question = CommonQuestions().at(static_cast<size_t>(id));
    MessageBox::Instance->Show("Support", "<#8A4B1C>" + question.Title + "</color>\n" + question.Text, true,
                               {}, {}, {.Back = MessageBox::BackType::Parchment, .SizeTall = true});
}

void ModalFeedback::ClickContact() {
    ShowPage(
        PanelSelectPriority, "Submit Feedback",
        "We welcome all feedback, positive or negative, but will not be able to provide responses to "
        "everything submitted.\nIf you are submitting a bug/ error that have occured for you, please be as "
        "precise as possible and describe what action you were attempting when the error occured.");
}

void ModalFeedback::ClickPriority(int priority) {
    _priority = priority;
    // The labels are passed back to themselves, so the heading and advice set by ClickContact stay
    // while the page changes.
    ShowPage(PanelEnterText, LabelTitle->Text(), LabelText->Text());
}

void ModalFeedback::ClickCancel() {
    // A message on its way keeps the dialog open until its Over callback releases the hold.
    if (IsHeld()) return;
    Banner().Hide();
    Hide();
}

// ---- sending ----------------------------------------------------------------------------------------------

void ModalFeedback::SetSending(bool sending) {
    Hold(sending);
    ButtonOK->SetInteractable(!sending);
    for (engine::TextInput* input : {InputTitle.Get(), InputText.Get()}) input->SetInteractable(!sending);
}

// Checks the text, locks the dialog and sends. A text of the wrong length only brings a banner,
// and nothing is held or sent.
void ModalFeedback::ClickOK() {
    const std::string text = InputText->Text();
    if (engine::TextLength(text) < ShortestText) return Banner().Show("Text too short.", 1);
    if (InputText->Length() > LongestText) return Banner().Show("Text too long.", 1);
    // The package below carries the same key, so a second click does nothing while the first
    // message is under way.
    if (VanePackage::IsSyncLocked(Lock)) return;
    SetSending(true);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Step);
    package->AddValue("a", "feedback");
    package->AddValue("title", InputTitle->Text());
    package->AddValue("text", text);
    package->AddValue("prio", _priority);
    if (const std::string place = Whereabouts(); !place.empty()) package->AddValue("data", place);
    package->SyncLockKey = Lock;
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage&) {
        // The drafts are forgotten even if the dialog has gone by now, since the text has arrived.
        for (const char* words : {WrittenTitle, WrittenText}) Drafts::Forget(words);
        if (self) self->Sent();
    };
    package->CallbackError = [](VanePackage& refused) {
        // An unknown outcome gets its own words: the player should know that sending again may
        // deliver the text twice.
        Banner().Show(refused.IsOutcomeUnknown() ? "No answer from the server. Your text may have arrived."
                                                 : "Error sending feedback.",
                      1);
    };
    package->Over = [self = engine::Ref(*this)] {
        // Lets the player edit, send or cancel again.
        if (self) self->SetSending(false);
    };
    VaneNetwork::Instance->SessionSend(package);
}

// Reached only after a success. The inputs are emptied here because Forget deals with the stored
// drafts and not with the text in the fields.
void ModalFeedback::Sent() {
    Banner().Hide();
    Hide();
    InputTitle->SetText("");
    InputText->SetText("");
    MessageBox::Instance->Show(
        "Feedback submitted",
        "Your feedback was submitted succesfully.\nThank you, we hope you enjoy the game.");
}
