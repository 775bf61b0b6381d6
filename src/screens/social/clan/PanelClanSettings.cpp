// What members may change about their clan, and how they leave it.
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/chat/ShownMessage.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/OwnClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

using Quillvane::GameManager;

namespace {

// The titles also tie kept words to their box: KeepWords hands KeepAnswer the same title as the
// box is opened with, so both places must use these constants.
constexpr const char *MessageTitle = "Clan Message", *DescriptionTitle = "Clan Description";
constexpr int LongestText = 256;
constexpr int LinesOfBox = 24, LinesOfQuestion = 6;  // lines of text that fit into the box

// Gives the campaign's edits by reference, so that Set, SetMessage and Save work on the one shared
// record and the panel holds no copy that could grow stale.
ClanEdits& Edits() { return GameManager::Campaign()->ClanEdits; }

// A label without a button above it is left alone.
void EnableButtonAround(const engine::Label& label, bool enabled) {
    if (auto* button = label.Host().GetAbove<engine::Button>()) button->SetInteractable(enabled);
}

}  // namespace

void PanelClan::RefreshClanMainSettings() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    for (const LabelPart& label : {ClanSettingsDescValue, ClanSettingsInviteValue, ClanSettingsReqScoreValue})
        EnableButtonAround(*label, clan->HasPermission("settings"));
    const ClanEdits::Rules rules = Edits().Shown();
    ClanSettingsDescValue->SetText(rules.Description);
    ClanSettingsInviteValue->SetText(engine::EnumName(rules.Invite));
    // An enumerator can't begin with a digit, so its name carries one character before the number:
    // a name like "X200" would become 200. The name must not be empty, since substr(1) throws on
    // an empty string.
    ClanSettingsReqScoreValue->SetText(
        Util::ToGUI(Util::ToInt(engine::EnumName(rules.ReqWarScore).substr(1))));

    const bool approves = clan->HasPermission("approve"), isAsked = !clan->Applicants.empty();
    // Hides the whole row from members who can't approve, which is why the rest of the method can
    // be skipped for them.
    ClanSettingsApplicants->Host().Parent()->SetActive(approves);
    if (!approves) return;
    const int32_t count = static_cast<int32_t>(clan->Applicants.size());
    ClanSettingsApplicants->SetText(isAsked ? Util::ToGUI(count) : "None");
    // With nobody waiting the row shows "None" and can't be tapped.
    EnableButtonAround(*ClanSettingsApplicants, isAsked);
    StarButtonApplicants->SetActive(isAsked);
}

// ---- edits ------------------------------------------------------------------------------------------------

bool PanelClan::May(const char* permission) {
    // False without a clan too, so after a true answer the callers can use OwnClan() without
    // another check.
    const ServerClan* clan = OwnClan();
    return clan && clan->HasPermission(permission);
}

// The player's rank may have changed while he was writing.
bool PanelClan::MayStill(const char* permission) {
    // For the callbacks of input boxes, which run long after the first check: unlike May, it tells
    // the player why his text was dropped.
    const bool may = May(permission);
    if (!may)
        MessageBox::Instance->Show("Clan", "Not saved: your rank in the clan no longer allows this.", true);
    return may;
}

void PanelClan::ClickMessageEdit() {
    const std::string message = Edits().Shown().Message;
    if (!May("message"))  // a member who can't edit the message reads it in a box
        return MessageBox::Instance->Show(MessageTitle, ShownText(message, LinesOfBox), true, {}, {},
                                          {.SizeTall = true});
    // Passed twice: once as the text to start from, once as the text that the answer is compared
    // with. AskAgain passes two different ones.
    EditMessage(message, message, "Message, visible to all clan members.");
}

void PanelClan::EditMessage(const std::string& words, const std::string& before,
                            const std::string& question) {
    // Holds a Ref instead of a bare pointer because the panel may be gone when the box is
    // answered. The text in "before" is copied, as the caller's string won't live that long.
    const auto done = [self = engine::Ref(*this), before](const std::string& text) {
        if (!self || !MayStill("message")) return;
        // An answer equal to "before" sets no edit. After AskAgain this means that a player who
        // enters the other member's text leaves that message as it is.
        if (text != before) Edits().SetMessage(text, before);
        self->LabelClanDescription->SetText(Edits().Shown().Message);
        // Saved at once, unlike a tapped value: closing the box already ends the edit.
        self->SaveClanChanges();
    };
    MessageBoxInput::Instance->ShowMultiLine(MessageTitle, question, words, LongestText, done);
}

// If another member has changed the message while the player was writing, shows that text before the player
// replaces it.
bool PanelClan::AskAgain(const std::string& words, const std::string& theirs) {
    // On false no box was opened and the player's words are still in the caller's hands.
    if (!IsVisible()) return false;
    // The player's own words stay in the box, while the other member's text becomes the new
    // "before", so his next answer is measured against the message that now stands.
    EditMessage(words, theirs,
                "Another member has just written this:\n<#CAB18DFF>" + ShownText(theirs, LinesOfQuestion) +
                    "</color>");
    return true;
}

// Hands the refused texts to the input box, each with the text that stands in its place. Equal
// texts have lost nothing and are skipped; the invite and score rules are only tapped through, so
// they aren't kept.
void PanelClan::KeepWords(const ClanEdits::Rules& refused, const ClanEdits::Rules& standing) {
    if (refused.Message != standing.Message)
        MessageBoxInput::KeepAnswer(MessageTitle, standing.Message, refused.Message);
    if (refused.Description != standing.Description)
        MessageBoxInput::KeepAnswer(DescriptionTitle, standing.Description, refused.Description);
}

void PanelClan::ClickSettingsDescription() {
    engine::LogInfo("CLICK EDIT DESCRIPTION");
    if (!May("settings")) return;
    MessageBoxInput::Instance->ShowMultiLine(
        DescriptionTitle, "Description of your clan, visible to the public.", Edits().Shown().Description,
        LongestText, [self = engine::Ref(*this)](const std::string& text) {
            if (!self || !MayStill("settings")) return;
            // Capturing by reference works here because EditRules calls the edit before it
            // returns.
            self->EditRules([&](ClanEdits::Rules& rules) { rules.Description = text; });
            // The text is finished, so it doesn't wait for the player to leave the row.
            self->SaveClanChanges();
        });
}

void PanelClan::ClickSettingsInvite() {
    if (!May("settings")) return;
    EditRules([](ClanEdits::Rules& rules) {
        // Steps on from the value shown, not from the one last saved: two quick taps move two
        // options on, though nothing has been saved between them.
        rules.Invite = OwnClan()->OptionsReqInvite.Get(rules.Invite)->Next->Value;
    });
}

void PanelClan::ClickSettingsReqWarScore() {
    if (!May("settings")) return;
    EditRules([](ClanEdits::Rules& rules) {
        rules.ReqWarScore = OwnClan()->OptionsReqWarScore.Get(rules.ReqWarScore)->Next->Value;
    });
}

void PanelClan::EditRules(const std::function<void(ClanEdits::Rules&)>& edit) {
    // Starts from the rules as shown, with earlier edits in them, so that changing the score rule
    // doesn't undo a new invite rule that is still waiting to be saved.
    ClanEdits::Rules rules = Edits().Shown();
    edit(rules);
    Edits().Set(rules);
    RefreshClanMainSettings();
    // Ends the wait begun by the previous tap, so that a single routine is left to save however
    // often the player taps.
    _editsRow.Stop();
    // The row is whatever is selected at this moment, normally the button just tapped; it must be
    // noted now, because the routine waits for the selection to differ from it.
    _editsRow = StartRoutine(SaveOnceLeft(engine::Ref<engine::Object>(engine::Selection::Current())));
}

// Saves once the player has left the row: he may tap through several values, and only the last one counts.
engine::Routine PanelClan::SaveOnceLeft(engine::Ref<engine::Object> row) {
    co_await engine::Until([row] { return !(row == engine::Selection::Current()); });
    SaveClanChanges();
}

void PanelClan::ClickSettingsApplicants() {
    // Checked again although the button may be disabled: the rank or the applicants can have
    // changed since the last refresh.
    if (May("approve") && !OwnClan()->Applicants.empty()) ShowMainApplicants(false);
}

void PanelClan::SaveClanChanges() {
    if (OwnClan()) Edits().Save();
}

// ---- leaving ----------------------------------------------------------------------------------------------

void PanelClan::ClickSettingsLeaveClan() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    // A leader of three members is turned away here; a leader who is alone goes on to the
    // question, with the warning that the clan will be deleted.
    if (clan->GetRank() == "leader" && clan->MemberCount > 1)
        return MessageBox::Instance->Show("Leave Clan",
                                          "You are the current leader of " + Util::Foreign(clan->Name) +
                                              ".\n<#A31919FF>You must promote someone else to Leader before "
                                              "you can leave the clan.</color>",
                                          true);
    std::string question = "Are you sure you want to leave the clan?";
    if (clan->MemberCount == 1)
        question +=
            "\n<#A31919FF>You are the last member: the clan, its name and its quest will be deleted.</color>";
    // The id is taken when the question is asked, so that LeaveClan can compare it with the clan
    // the player is in when he answers.
    MessageBox::Instance->Show("Leave Clan", std::move(question), true,
                               [self = engine::Ref(*this), id = clan->ClanID] {
                                   if (self) self->LeaveClan(id);
                               });
}

// Leaves only the clan that the player was asked about: he may have changed clans while the box was open.
void PanelClan::LeaveClan(int32_t clan) {
    // While a request is unanswered, a second confirmation does nothing.
    if (_leavingClan || !OwnClan()) return;
    if (OwnClan()->ClanID != clan)
        return MessageBox::Instance->Show("Leave Clan", "You have since joined another clan.", true);
    // Set before sending and cleared in Over, not in CallbackError, so that it doesn't depend on a
    // refusal to be lifted.
    _leavingClan = true;
    const PackagePointer package = ClanCommon::Request("leave", OrderKind::Payment);
    package->AddValue("luid", "self");
    package->AddValue("ofClan", clan);  // the player may have joined another clan on another device
    package->ProcessingMessage = "Leaving clan...";
    package->CallbackError = [self = engine::Ref(*this)](const VanePackage& refused) {
        if (!self || refused.IsLostOrder()) return;
        MessageBox::Instance->Show("Game Error", "<#A31919FF>" + refused.ErrorText + "</color>");
    };
    package->Over = [self = engine::Ref(*this)] {
        if (self) self->_leavingClan = false;
    };
    VaneNetwork::Instance->SessionSend(package);
}
