// What members may change about their clan, and how they leave it.
#include "engine/core/Untold.h"
#include "engine/data/JsonWriter.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/OwnClan.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

constexpr int LongestText = 256;
constexpr const char* WrittenOver = "CLANMSG";  // the refusal's text is what stands there now

std::string ScoreName(ServerClan::ReqWarScoreType score) { return engine::EnumName(score).substr(1); }

// As the server writes them.
template <class Settings>
std::string Written(const Settings& settings, int32_t hero) {
    return engine::JsonWriter()
        .BeginObject()
        .Member("ID", settings.ClanID)
        .Member("msg", settings.Message)
        .Member("desc", settings.Description)
        .Member("invite", engine::EnumName(settings.Invite))
        .Member("rws", ScoreName(settings.ReqWarScore))
        .Member("hero", hero)
        .EndObject()
        .Text();
}

void EnableButtonAround(const engine::Label& label, bool enabled) {
    if (auto* button = label.Host().GetAbove<engine::Button>()) button->SetInteractable(enabled);
}

}  // namespace

void PanelClan::TakeSettings(const ServerClan& clan) {
    const ClanSettings news = ClanSettings::Of(clan);
    const bool isSameClan = _knownClanSettings.ClanID == news.ClanID;
    _clanSettingsChanged = false;
    ClanSettings::ForEach([&](auto setting, const char* permission) {
        // Since he has sent what comes back here, he may have changed his mind.
        const bool isOwn = _clanSettingsUnderWay && (*_clanSettingsUnderWay).*setting == news.*setting;
        const bool isEdited = isOwn || _tmpClanSettings.*setting != _knownClanSettings.*setting;
        if (isSameClan && isEdited && clan.HasPermission(permission))
            _clanSettingsChanged = true;
        else
            _tmpClanSettings.*setting = news.*setting;
    });
    _knownClanSettings = news;
}

void PanelClan::RefreshClanMainSettings() {
    const ServerClan* clan = OwnClan();
    if (!clan) return;
    for (const LabelPart& label : {ClanSettingsDescValue, ClanSettingsInviteValue, ClanSettingsReqScoreValue})
        EnableButtonAround(*label, clan->HasPermission("settings"));
    ClanSettingsDescValue->SetText(_tmpClanSettings.Description);
    ClanSettingsInviteValue->SetText(engine::EnumName(_tmpClanSettings.Invite));
    ClanSettingsReqScoreValue->SetText(Util::ToGUI(Util::ToInt(ScoreName(_tmpClanSettings.ReqWarScore))));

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

// While he was writing, somebody may have given him another rank.
bool PanelClan::MayStill(const char* permission) {
    const bool may = May(permission);
    if (!may) MessageBox::Instance->Show("Clan", "This was not saved: you may not change it any more.", true);
    return may;
}

void PanelClan::ClickMessageEdit() {
    if (!May("message"))  // he reads it whole
        return MessageBox::Instance->Show("Clan Message", Util::Foreign(_tmpClanSettings.Message), true, {},
                                          {}, {.SizeTall = true});
    EditMessage(_tmpClanSettings.Message, "Message, visible to all clan members.");
}

void PanelClan::EditMessage(const std::string& words, const std::string& question) {
    const auto done = [self = engine::Ref(*this), before = LastMessage()](const std::string& text) {
        if (!self || !MayStill("message")) return;
        // Whoever leaves it as it was leaves it as it is.
        self->_tmpClanSettings.Message = text == before ? self->LastMessage() : text;
        self->_messageBefore = before;
        self->_clanSettingsChanged = true;
        self->LabelClanDescription->SetText(self->_tmpClanSettings.Message);
        self->SaveClanChanges();
    };
    MessageBoxInput::Instance->ShowMultiLine("Clan Message", question, words, LongestText, done);
}

const std::string& PanelClan::LastMessage() const {
    return (_clanSettingsUnderWay ? *_clanSettingsUnderWay : _knownClanSettings).Message;
}

// Somebody else has written while he did. He reads that before his own words replace it.
void PanelClan::AskAgain(const std::string& words, const std::string& theirs) {
    _clanSettingsUnderWay.reset();
    _tmpClanSettings.Message = _knownClanSettings.Message = theirs;
    LabelClanDescription->SetText(theirs);
    std::string read = theirs;
    std::ranges::replace(read, '\n', ' ');  // the box has room for its letters, not for as many lines
    EditMessage(words,
                "Somebody else has written meanwhile:\n<#CAB18DFF>" + Util::Foreign(read) + "</color>");
}

void PanelClan::ClickSettingsDescription() {
    engine::LogInfo("CLICK EDIT DESCRIPTION");
    if (!May("settings")) return;
    MessageBoxInput::Instance->ShowMultiLine(
        "Clan Description", "Description of your clan, visible to the public.", _tmpClanSettings.Description,
        LongestText, [self = engine::Ref(*this)](const std::string& text) {
            if (!self || !MayStill("settings")) return;
            self->_tmpClanSettings.Description = text;
            self->SettingsEdited();
            self->SaveClanChanges();
        });
}

void PanelClan::ClickSettingsInvite() {
    if (!May("settings")) return;
    _tmpClanSettings.Invite = OwnClan()->OptionsReqInvite.Get(_tmpClanSettings.Invite)->Next->Value;
    SettingsEdited();
}

void PanelClan::ClickSettingsReqWarScore() {
    if (!May("settings")) return;
    _tmpClanSettings.ReqWarScore =
        OwnClan()->OptionsReqWarScore.Get(_tmpClanSettings.ReqWarScore)->Next->Value;
    SettingsEdited();
}

void PanelClan::SettingsEdited() {
    _clanSettingsChanged = _clanEdited = true;
    KeepEdits();
    RefreshClanMainSettings();
    engine::Untold::TellSoon(*this);  // he may tap on to the next value
}

void PanelClan::ClickSettingsApplicants() {
    if (May("approve") && !OwnClan()->Applicants.empty()) ShowMainApplicants(false);
}

// ---- saving -----------------------------------------------------------------------------------------------

// What a request has lost goes out again with the next one.
void PanelClan::SaveClanChanges(bool isResumed) {
    const ServerClan* clan = OwnClan();
    _clanEdited = false;
    if (!clan) _clanHeroChanged = -1;
    KeepEdits();
    if (!clan) return;
    const int32_t hero = _clanHeroChanged;
    const PackagePointer package = ClanCommon::Request("save", OrderKind::Setting);
    const size_t empty = package->QueryValues().size();
    if (hero >= 1 && hero != _clanHeroUnderWay) package->AddValue("heroid", hero);
    if (_clanSettingsChanged && !(_clanSettingsUnderWay == _tmpClanSettings)) AddSettings(*package, *clan);
    if (package->QueryValues().size() == empty) return;
    _clanSettingsUnderWay = _tmpClanSettings;
    _clanHeroUnderWay = hero;
    package->Over = [self = engine::Ref(*this), hero, settings = _tmpClanSettings] {
        if (!self) return;
        if (self->_clanSettingsUnderWay == settings) self->_clanSettingsUnderWay.reset();
        if (self->_clanHeroUnderWay == hero) self->_clanHeroUnderWay = -1;
        if (self->_clanHeroChanged == hero) self->_clanHeroChanged = -1;
        self->KeepEdits();
        if (self->IsVisible()) self->RefreshSupportCard();  // a refused one is not lent
    };
    package->CallbackSuccess = [self = engine::Ref(*this), saved = _tmpClanSettings,
                                before = _knownClanSettings](VanePackage&) {
        if (!self) return;
        ClanSettings::ForEach([&](auto setting, const char*) {
            if (saved.*setting != before.*setting) self->_knownClanSettings.*setting = saved.*setting;
        });
        self->SaveClanChanges();  // he may have gone on editing
    };
    package->CallbackError = [self = engine::Ref(*this), isResumed,
                              saved = _tmpClanSettings](const VanePackage& refused) {
        const bool isWrittenOver = refused.ErrorCode == WrittenOver;
        if (isWrittenOver && self && self->IsVisible())
            return self->AskAgain(saved.Message, refused.ErrorText);
        if (!isWrittenOver) VaneConnector::ShowRefusal(refused, "Clan Changes Failed");
        if (!isResumed && !isWrittenOver) return;
        UnsavedEdits::TellLost("Clan", "your clan");
        if (!self || !(self->_tmpClanSettings == saved)) return;
        self->_tmpClanSettings = self->_knownClanSettings;
        if (self->IsVisible()) self->RefreshClanMain();
    };
    GameManager::Instance->Payments.Send(package);
}

void PanelClan::AddSettings(VanePackage& package, const ServerClan& clan) const {
    const bool message = _tmpClanSettings.Message != clan.Message;
    const bool description = _tmpClanSettings.Description != clan.Description;
    const bool invite = _tmpClanSettings.Invite != clan.Invite;
    const bool score = _tmpClanSettings.ReqWarScore != clan.ReqWarScore;
    if (!message && !description && !invite && !score) return;
    package.AddValue("settings", 1);
    if (message) package.AddValue("msg", _tmpClanSettings.Message);
    if (description) package.AddValue("desc", _tmpClanSettings.Description);
    if (invite) package.AddValue("invite", engine::ToLower(engine::EnumName(_tmpClanSettings.Invite)));
    if (score) package.AddValue("reqWarScore", ScoreName(_tmpClanSettings.ReqWarScore));
    if (message) package.AddValue("msgBefore", _messageBefore);
}

// ---- closing the game -------------------------------------------------------------------------------------

void PanelClan::KeepEdits() {
    if (_clanHeroChanged < 1 && _tmpClanSettings == _knownClanSettings) return _edits.Keep("");
    const int32_t lent = GameManager::Campaign()->ClanHeroID;
    _edits.Keep(fmt::format(R"({{"from":{},"to":{}}})", Written(_knownClanSettings, lent),
                            Written(_tmpClanSettings, _clanHeroChanged < 1 ? lent : _clanHeroChanged)));
}

// What the last start has left behind goes out, unless another device has changed the same since.
void PanelClan::ResumeEdits() {
    const engine::Json left = _edits.TakeLeft();
    if (!left) return;
    const auto read = [&](const char* key) {
        ServerClan clan;
        clan.UpdateFromJSON(left[key]);
        return ClanSettings::Of(clan);
    };
    const ClanSettings before = read("from"), edited = read("to");
    bool isLost = false;
    const auto resume = [&](const auto& from, const auto& to, const auto& now, auto& next) {
        if (to == from || to == now) return;  // he has not touched it, or it has arrived
        const bool isLast = _edits.AreRecent() || now == from;
        if (isLast && _knownClanSettings.ClanID == before.ClanID)
            next = to;
        else
            isLost = true;
    };
    ClanSettings::ForEach([&](auto setting, const char*) {
        resume(before.*setting, edited.*setting, _knownClanSettings.*setting, _tmpClanSettings.*setting);
    });
    resume(left["from"]["hero"].Int(), left["to"]["hero"].Int(), GameManager::Campaign()->ClanHeroID,
           _clanHeroChanged);
    if (isLost) UnsavedEdits::TellLost("Clan", "your clan");
    _messageBefore = _knownClanSettings.Message;
    _clanSettingsChanged = !(_tmpClanSettings == _knownClanSettings);
    SaveClanChanges(true);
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
    const PackagePointer package = ClanCommon::Request("leave", OrderKind::Payment);
    package->AddValue("luid", "self");
    package->ProcessingMessage = "Leaving clan...";
    package->CallbackError = [](VanePackage& refused) {
        if (refused.IsLostOrder()) return;
        MessageBox::Instance->Show("Game Error", "<#A31919FF>" + refused.ErrorText + "</color>");
    };
    package->Over = [self = engine::Ref(*this)] {
        if (self) self->_leavingClan = false;
    };
    VaneNetwork::Instance->SessionSend(package);
}
