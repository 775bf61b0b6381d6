// What members may change about their clan, and how they leave it.
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/clan/PanelClan.h"
#include "state/clan/OwnClan.h"
#include "state/player/ServerUser.h"

namespace {

constexpr int LongestText = 256;

std::string ScoreName(ServerClan::ReqWarScoreType score) { return engine::EnumName(score).substr(1); }

void EnableButtonAround(const engine::Label& label, bool enabled) {
    if (auto* button = label.Host().GetAbove<engine::Button>()) button->SetInteractable(enabled);
}

}  // namespace

void PanelClan::TakeSettings(const ServerClan& clan) {
    _clanSettingsChanged = false;
    _tmpClanSettingMessage = clan.Message;
    _tmpClanSettingDescription = clan.Description;
    _tmpClanSettingInvite = clan.Invite;
    _tmpClanSettingReqWarScore = clan.ReqWarScore;
}

void PanelClan::RefreshClanMainSettings() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    for (const LabelPart& label : {ClanSettingsDescValue, ClanSettingsInviteValue, ClanSettingsReqScoreValue})
        EnableButtonAround(*label, clan->HasPermission("settings"));
    ClanSettingsDescValue->SetText(_tmpClanSettingDescription);
    ClanSettingsInviteValue->SetText(engine::EnumName(_tmpClanSettingInvite));
    ClanSettingsReqScoreValue->SetText(Util::ToGUI(Util::ToInt(ScoreName(_tmpClanSettingReqWarScore))));

    const bool approves = clan->HasPermission("approve"), isAsked = !clan->Applicants.empty();
    ClanSettingsApplicants->Host().Parent()->SetActive(approves);
    if (!approves) return;
    const int32_t count = static_cast<int32_t>(clan->Applicants.size());
    ClanSettingsApplicants->SetText(isAsked ? Util::ToGUI(count) : "None");
    EnableButtonAround(*ClanSettingsApplicants, isAsked);
    StarButtonApplicants->SetActive(isAsked);
}

// ---- edits ------------------------------------------------------------------------------------------------

bool PanelClan::May(const char* permission) {
    const ServerClan* clan = OwnClan();
    return clan && clan->HasPermission(permission);
}

void PanelClan::ClickMessageEdit() {
    if (!May("message")) return;
    MessageBoxInput::Instance->ShowMultiLine("Clan Message", "Message, visible to all clan members.",
                                             _tmpClanSettingMessage, LongestText,
                                             [self = engine::Ref(*this)](const std::string& text) {
                                                 if (!self || !May("message")) return;
                                                 self->_tmpClanSettingMessage = text;
                                                 self->_clanSettingsChanged = true;
                                                 self->LabelClanDescription->SetText(text);
                                             });
}

void PanelClan::ClickSettingsDescription() {
    engine::LogInfo("CLICK EDIT DESCRIPTION");
    if (!May("settings")) return;
    MessageBoxInput::Instance->ShowMultiLine(
        "Clan Description", "Description of your clan, visible to the public.", _tmpClanSettingDescription,
        LongestText, [self = engine::Ref(*this)](const std::string& text) {
            if (!self || !May("settings")) return;
            self->_tmpClanSettingDescription = text;
            self->SettingsEdited();
        });
}

void PanelClan::ClickSettingsInvite() {
    if (!May("settings")) return;
    _tmpClanSettingInvite = OwnClan()->OptionsReqInvite.Get(_tmpClanSettingInvite)->Next->Value;
    SettingsEdited();
}

void PanelClan::ClickSettingsReqWarScore() {
    if (!May("settings")) return;
    _tmpClanSettingReqWarScore = OwnClan()->OptionsReqWarScore.Get(_tmpClanSettingReqWarScore)->Next->Value;
    SettingsEdited();
}

void PanelClan::SettingsEdited() {
    _clanSettingsChanged = true;
    RefreshClanMainSettings();
}

void PanelClan::ClickSettingsApplicants() {
    if (May("approve") && !OwnClan()->Applicants.empty()) ShowMainApplicants(false);
}

// ---- saving -----------------------------------------------------------------------------------------------

// Edits count as unsaved until the clan's next news, so that what a request has lost goes out again.
void PanelClan::SaveClanChanges() {
    const ServerClan* clan = OwnClan();
    const int32_t hero = std::exchange(_clanHeroChanged, -1);
    if (!clan) return;
    const PackagePointer package = ClanCommon::Change("save");
    const size_t empty = package->QueryValues().size();
    if (hero >= 1) package->AddValue("heroid", hero);
    if (_clanSettingsChanged) AddSettings(*package, *clan);
    if (package->QueryValues().size() == empty) return;
    package->CallbackError = ClanCommon::Banner("Clan Changes Failed");
    VaneNetwork::Instance->SessionSend(package);
}

void PanelClan::AddSettings(VanePackage& package, const ServerClan& clan) const {
    const bool message = _tmpClanSettingMessage != clan.Message;
    const bool description = _tmpClanSettingDescription != clan.Description;
    const bool invite = _tmpClanSettingInvite != clan.Invite;
    const bool score = _tmpClanSettingReqWarScore != clan.ReqWarScore;
    if (!message && !description && !invite && !score) return;
    package.AddValue("settings", 1);
    if (message) package.AddValue("msg", _tmpClanSettingMessage);
    if (description) package.AddValue("desc", _tmpClanSettingDescription);
    if (invite) package.AddValue("invite", engine::ToLower(engine::EnumName(_tmpClanSettingInvite)));
    if (score) package.AddValue("reqWarScore", ScoreName(_tmpClanSettingReqWarScore));
}

// ---- leaving ----------------------------------------------------------------------------------------------

void PanelClan::ClickSettingsLeaveClan() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    if (clan->GetRank() == "leader" && clan->MemberCount > 1)
        return MessageBox::Instance->Show("Leave Clan",
                                          "You are the current leader of " + Util::Foreign(clan->Name) +
                                              ".\n<#A31919FF>You must promote someone else to Leader before "
                                              "you can leave the clan.</color>",
                                          true);
    MessageBox::Instance->Show("Leave Clan", "Are you sure you want to leave the clan?", true,
                               [self = engine::Ref(*this)] {
                                   if (self) self->LeaveClan();
                               });
}

void PanelClan::LeaveClan() {
    if (_leavingClan || !OwnClan()) return;
    _leavingClan = true;
    const PackagePointer package = ClanCommon::Change("leave");
    package->AddValue("luid", "self");
    package->ProcessingMessage = "Leaving clan...";
    package->CallbackError = [](VanePackage& refused) {
        MessageBox::Instance->Show("Game Error", "<#A31919FF>" + refused.ErrorText + "</color>");
    };
    package->Over = [self = engine::Ref(*this)] {
        if (self) self->_leavingClan = false;
    };
    VaneNetwork::Instance->SessionSend(package);
}
