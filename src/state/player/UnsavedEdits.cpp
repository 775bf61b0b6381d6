/*
 * Keeps one JSON text for each player in the device's preferences, under a key made of the name
 * and the user ID, with the time of its last change beside it. TakeLeft has to come first: it sets
 * the key that Keep writes to.
 */
#include "state/player/UnsavedEdits.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/session/VaneNetwork.h"
#include "state/hub/GameManager.h"

namespace {

constexpr engine::Clock::Ticks Recent = 600 * engine::Clock::TicksPerSecond;
constexpr const char* Since = "Since";  // the value that tells when he has last changed it

}  // namespace

engine::Json UnsavedEdits::TakeLeft() {
    const std::string key = _name + std::to_string(VaneNetwork::GetUserID());
    engine::Json left;
    // The same key means that this player's edits were handed out already; another user ID gives a
    // new key and a new reading.
    if (key == _key) return left;
    _key = key;
    _kept = VQPlayerPrefs::GetString(key);
    _areRecent = DateTime::UtcNow().Ticks - VQPlayerPrefs::GetDate(key + Since).Ticks < Recent;
    if (!_kept.empty()) engine::Guard("edits of the last start", [&] { left = engine::Json::Parse(_kept); });
    return left;
}

void UnsavedEdits::Keep(const std::string& json) {
    // An unchanged text is not written again, so its time stays that of the last real change.
    if (_key.empty() || json == _kept) return;
    _kept = json;
    VQPlayerPrefs::SetString(_key, json);
    VQPlayerPrefs::SetDate(_key + Since, DateTime::UtcNow());
    engine::DevicePreferences().Save();
}

namespace {

// In the menu: a line on top of the screen would come and go behind the loading screen.
void Tell(const std::string& title, const std::string& text) {
    // Without a GameManager the player is told nothing.
    if (Quillvane::GameManager::Instance)
        Quillvane::GameManager::Instance->Tell({.Title = title, .Text = text});
}

}  // namespace

void UnsavedEdits::TellLost(const std::string& title, const std::string& changed) {
    Tell(title, "What you changed in " + changed + " could not be saved.");
}

void UnsavedEdits::TellPartlyLost(const std::string& title, const std::string& changed) {
    Tell(title, "You have changed " + changed +
                    " on another device too. Not everything that you changed here is in it.");
}
