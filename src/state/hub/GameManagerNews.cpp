#include "engine/data/Preferences.h"
#include "foundation/device/SaveObject.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/upward/RunningBattle.h"
#include "state/war/ServerWar.h"

#include <fmt/format.h>

#include <algorithm>

// Asks the server for news, and notes which have arrived and which the player has seen.

namespace Quillvane {

namespace {

std::string RecordKey() { return "gm" + std::to_string(VaneNetwork::GetUserID()); }
std::string SeenKey() { return "seen" + std::to_string(VaneNetwork::GetUserID()); }

}  // namespace

void GameManager::AskForNews() {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    package->AddValue("a", "infoRefresh");
    const auto add = [&](const char* key, const auto& ids) {
        if (!ids.empty()) package->AddValue(key, fmt::format("{}", fmt::join(ids, ",")));
    };
    if (ServerQuests) {
        std::vector<std::string> events;
        for (const auto& [id, event] : ServerQuests->Events) events.push_back(id);
        add("evs", events);
    }
    if (ServerCampaign) {
        std::vector<int32_t> areas;
        for (const auto& [id, area] : ServerCampaign->Areas)
            if (area->IsTimedSingleArea()) areas.push_back(id);
        add("aes", areas);
        int32_t newest = 0;
        for (const auto& [id, reward] : ServerCampaign->Rewards) newest = std::max(newest, id);
        if (!ServerCampaign->Rewards.empty()) package->AddValue("rwid", newest);
    }
    if (Messages.LastArrived() > 0) package->AddValue("msid", Messages.LastArrived());
    if (_heard > 0) package->AddValue("heard", _heard);
    AddSeen(*package);
    // Some servers don't tell that they have forgotten the session: they only refuse its requests.
    package->CallbackError = [self = engine::Ref(*this)](const VanePackage& refused) {
        if (!self) return;
        if (refused.IsOutcomeUnknown())
            self->_missesNews = true;
        else
            self->Payments.ProveSession();
    };
    VaneNetwork::Instance->SessionSend(package);
    if (ServerQuests) ServerQuests->RefreshFutureEvents();
}

// The server numbers its changes, and a refresh asks for those after `_heard`. A reply that leaves a gap does
// not count; a late one sets the number back, since it has brought older values. If the server sends no
// numbers, everything is loaded anew after a lost answer.
void GameManager::NoteHeard(const VanePackage& reply) {
    const engine::Json news = reply.ResponseJSON["news"];
    if (news.IsPresent() && news[0].Long() <= _heard) _heard = news[1].Long();
    if (reply.IsDataPackage) return;
    _missesNews |= reply.Retries > 0 && !reply.HasNumber();
    if (_heard > 0 || reply.QueryValues().Get("a") == "fullinfo") _missesNews = false;
    if (!_missesNews || RunningBattle::Instance().CurrentBattle() != 0) return;  // not during a battle
    _missesNews = false;
    Payments.ReloadInfo();
}

void GameManager::NoteSeen() {
    _seenUntil = _campaignOrder.LastWritten();
    VQPlayerPrefs::SetInt(SeenKey(), static_cast<int32_t>(_seenUntil));
    Messages.PacksSeen();
}

void GameManager::AddSeen(VanePackage& package) const {
    if (_seenUntil > 0) package.AddValue("seen", _seenUntil);
}

void GameManager::LoadRecord() {
    if (const std::optional<SaveObject> record = SaveObject::Load(RecordKey()))
        LastRefresh = record->GetInt("lr");
    _loaded = true;
    _seenUntil = VQPlayerPrefs::GetInt(SeenKey());
    Messages.Load();
}

void GameManager::SaveRecord() const {
    if (!_loaded) return;
    SaveObject record(RecordKey());
    record.SetInt("lr", ServerWar && ServerWar->NewDefenses ? ServerWar->NewSince : LastRefresh);
    record.Save();
    engine::DevicePreferences().Save();
}

}  // namespace Quillvane
