/*
 * Queues the menu's messages and keeps them on the device for each user. Load restores the number
 * of the last message and then the stored list, which goes through Read just like a section from
 * the server. Read and Tell both add through Queue, which drops duplicates. GetMessage leaves a
 * message in the queue until MessageShownCorrectly or PacksSeen removes it. Every change ends in
 * Keep, which writes the list anew.
 */
#include "state/player/MenuMessages.h"

#include "engine/core/Log.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/session/VaneNetwork.h"

#include <algorithm>

namespace {

constexpr const char* DailyGems = "gemsTime";

// The server repeats messages about gifts until the player has taken them: these are not kept here.
bool IsOffer(const MenuMessages::Message& message) {
    // Looks for the quoted key "0" in the raw text: a text with "0":5 matches, one with "10":5
    // doesn't. Other dailyLogin messages are no offers and are kept on the device.
    const bool isFifthDay = message.Text.find(R"("0":)") != std::string::npos;
    return message.Type == DailyGems || (message.Type == "dailyLogin" && isFifthDay);
}

bool IsSame(const MenuMessages::Message& a, const MenuMessages::Message& b) {
    // The type is not compared: two messages with the same title and text count as one even if
    // their types differ.
    return a.Title == b.Title && a.Text == b.Text;
}

std::string MessagesKey() { return "msgs" + std::to_string(VaneNetwork::GetUserID()); }
std::string ArrivedKey() { return "msid" + std::to_string(VaneNetwork::GetUserID()); }

}  // namespace

void MenuMessages::Load() {
    // Read before the messages, because Read ends in Keep, which would otherwise store an outdated
    // number.
    _lastArrived = VQPlayerPrefs::GetInt(ArrivedKey());
    const std::string kept = VQPlayerPrefs::GetString(MessagesKey());
    if (kept.empty()) return;
    try {
        // Keep writes no "id", so stored messages skip the test of numbers in Read and aren't
        // taken for ones that have arrived before.
        Read(engine::Json::Parse(kept));
    } catch (const std::exception& fault) {
        // The number read above stays valid, and the damaged text remains stored until the next
        // Keep replaces it.
        engine::LogWarning("The kept messages are damaged: " + std::string(fault.what()));
    }
}

void MenuMessages::Read(const engine::Json& section) {
    for (const engine::Json& node : section.Elements()) {
        if (const int32_t number = node["id"].Int(); number > 0) {
            // Relies on rising numbers. With 5 as the last one, 5, 6 and 7 bring in 6 and 7; if 7
            // came before 6, 6 would be dropped.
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
    Keep();
}

void MenuMessages::Tell(Message message) {
    Queue(std::move(message));
    Keep();
}

void MenuMessages::Queue(Message message) {
    const bool isQueued =
        std::ranges::any_of(_messages, [&](const Message& other) { return IsSame(other, message); });
    // A repeated message is dropped, and the one in the queue keeps its place.
    if (!isQueued) _messages.push_back(std::move(message));
}

std::optional<MenuMessages::Message> MenuMessages::GetMessage(std::string_view type) const {
    const auto found = std::ranges::find_if(
        _messages, [&](const Message& message) { return type.empty() || message.Type == type; });
    // Gives a copy of the oldest match, so the caller may hold it while the queue changes.
    return found == _messages.end() ? std::nullopt : std::optional(*found);
}

void MenuMessages::MessageShownCorrectly(const Message& message) {
    // Finds the message by its content, since the caller has a copy and no position in the queue.
    std::erase_if(_messages, [&](const Message& queued) { return IsSame(queued, message); });
    Keep();
}

void MenuMessages::PacksSeen() {
    std::erase_if(_messages, [](const Message& message) { return message.Type == "pack"; });
    Keep();
}

void MenuMessages::Keep() const {
    engine::JsonWriter kept;
    kept.BeginArray();
    for (const Message& message : _messages)
        if (!IsOffer(message))
            kept.BeginObject()
                .Member("t", message.Type)
                .Member("tl", message.Title)
                .Member("txt", message.Text)
                .EndObject();
    // List and number are stored together. With the new number alone, a restart would lose the
    // messages, as Read would skip the server's repeats.
    VQPlayerPrefs::SetString(MessagesKey(), kept.EndArray().Text());
    VQPlayerPrefs::SetInt(ArrivedKey(), _lastArrived);
    engine::DevicePreferences().Save();
}
