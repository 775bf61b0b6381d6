// Messages that the player is shown in the menu. This device keeps them, also over a restart, until he has
// seen them. After a restart the server sends those about gifts again.
#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "foundation/device/SaveObject.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/session/VaneNetwork.h"
#include "state/hub/GameManager.h"
#include "state/war/ServerWar.h"

#include <algorithm>

namespace Quillvane {

namespace {

constexpr const char* DailyGems = "gemsTime";

// The server repeats messages about gifts until the player has taken them: these are not kept here.
bool IsOffer(const GameManager::Message& message) {
    const bool isFifthDay = message.Text.find(R"("0":)") != std::string::npos;
    return message.Type == DailyGems || (message.Type == "dailyLogin" && isFifthDay);
}

std::string RecordKey() { return "gm" + std::to_string(VaneNetwork::GetUserID()); }
std::string MessagesKey() { return "msgs" + std::to_string(VaneNetwork::GetUserID()); }
std::string ArrivedKey() { return "msid" + std::to_string(VaneNetwork::GetUserID()); }
std::string SeenKey() { return "seen" + std::to_string(VaneNetwork::GetUserID()); }

}  // namespace

void GameManager::LoadRecord() {
    if (const std::optional<SaveObject> record = SaveObject::Load(RecordKey()))
        LastRefresh = record->GetInt("lr");
    _loaded = true;
    _lastArrived = VQPlayerPrefs::GetInt(ArrivedKey());
    _seenUntil = VQPlayerPrefs::GetInt(SeenKey());
    const std::string kept = VQPlayerPrefs::GetString(MessagesKey());
    if (kept.empty()) return;
    try {
        QueueMessages(engine::Json::Parse(kept));
    } catch (const std::exception& fault) {
        engine::LogWarning("The kept messages are damaged: " + std::string(fault.what()));
    }
}

void GameManager::SaveRecord() const {
    if (!_loaded) return;
    SaveObject record(RecordKey());
    record.SetInt("lr", ServerWar && ServerWar->NewDefenses ? ServerWar->NewSince : LastRefresh);
    record.Save();
    engine::DevicePreferences().Save();
}

void GameManager::NoteSeen() {
    _seenUntil = _lastCampaign.Written;
    VQPlayerPrefs::SetInt(SeenKey(), static_cast<int32_t>(_seenUntil));
    // Drops messages about packs: the player has just seen the pack.
    std::erase_if(_messages, [](const Message& message) { return message.Type == "pack"; });
    KeepMessages();
}

void GameManager::AddSeen(VanePackage& package) const {
    if (_seenUntil > 0) package.AddValue("seen", _seenUntil);
}

void GameManager::QueueMessages(const engine::Json& messages) {
    for (const engine::Json& node : messages.Elements()) {
        // The server repeats its messages until a refresh tells it that the last one is here.
        if (const int32_t number = node["id"].Int(); number > 0) {
            if (number <= _lastArrived) continue;
            _lastArrived = number;
        }
        Message message{node["t"].TextOr(""), node["tl"].TextOr(""), node["txt"].TextOr("")};
        // The player is claiming this gift: the request holds a lock named after the message's type. After a
        // refusal the server sends the message again.
        if (IsOffer(message) && VanePackage::IsSyncLocked(message.Type)) continue;
        // These messages count days: a new one replaces those that the player has not seen.
        if (message.Type == "dailyLogin" || message.Type == DailyGems)
            std::erase_if(_messages, [&](const Message& other) { return other.Type == message.Type; });
        Queue(std::move(message));
    }
    KeepMessages();
}

void GameManager::Queue(Message message) {
    const bool queued = std::ranges::any_of(_messages, [&](const Message& other) {
        return other.Title == message.Title && other.Text == message.Text;
    });
    if (!queued) _messages.push_back(std::move(message));
}

void GameManager::Tell(Message message) {
    Queue(std::move(message));
    KeepMessages();
}

void GameManager::KeepMessages() const {
    engine::JsonWriter kept;
    kept.BeginArray();
    for (const Message& message : _messages)
        if (!IsOffer(message))
            kept.BeginObject()
                .Member("t", message.Type)
                .Member("tl", message.Title)
                .Member("txt", message.Text)
                .EndObject();
    VQPlayerPrefs::SetString(MessagesKey(), kept.EndArray().Text());
    VQPlayerPrefs::SetInt(ArrivedKey(), _lastArrived);
    engine::DevicePreferences().Save();
}

std::optional<GameManager::Message> GameManager::GetMessage(std::string_view type) const {
    const auto found = std::ranges::find_if(
        _messages, [&](const Message& message) { return type.empty() || message.Type == type; });
    return found == _messages.end() ? std::nullopt : std::optional(*found);
}

void GameManager::MessageShownCorrectly(const Message& message) {
    std::erase_if(_messages, [&](const Message& queued) {
        return queued.Title == message.Title && queued.Text == message.Text;
    });
    KeepMessages();
}

}  // namespace Quillvane
