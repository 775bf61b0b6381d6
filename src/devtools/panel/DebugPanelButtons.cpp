// The developer's buttons: they change settings and clear stored data on the device.
#include "content/AssetBundleManager.h"
#include "devtools/panel/DebugPanel.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Preferences.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/scene/GizmoUtil.h"
#include "net/session/VaneNetwork.h"

#include <fmt/chrono.h>

#include <initializer_list>

namespace {

// Saves at once: the secret of a deleted login must not stay on the disk.
void Delete(std::initializer_list<std::string> keys) {
    for (const std::string& key : keys) VQPlayerPrefs::Delete(key);
    engine::DevicePreferences().Save();
}

// "Off" is stored as a missing key, not as 0: a 1 is deleted, and any other value becomes 1.
void Toggle(const char* key) {
    if (VQPlayerPrefs::GetInt(key) == 1)
        VQPlayerPrefs::Delete(key);
    else
        VQPlayerPrefs::SetInt(key, 1);
    engine::DevicePreferences().Save();
}

std::string DateAndTime(const DateTime& date) {
    // Ticks are counted from another start than Unix time, so the epoch is subtracted before the
    // division, which drops parts of a second. A date 90 seconds after the epoch gives "1970-01-01
    // 00:01:30", in UTC.
    const std::time_t seconds = (date.Ticks - engine::Clock::UnixEpoch) / engine::Clock::TicksPerSecond;
    return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(seconds));
}

}  // namespace

void DebugPanel::ClickAsClear() {
    ShowConfirm("Clear Asset Bundle cache?", [] {
        // Runs only after OK. A failure shows nowhere but in the line for the channel "asset".
        const bool cleared = AssetBundleManager::ClearCache();
        PanelDB::AddLine("asset", std::string("Clear cache: ") + (cleared ? "OK" : "FAIL"));
    });
}

void DebugPanel::ClickReSy() {
    // Loading the scene is all that this does; no stored setting is changed here.
    ShowConfirm("ReSync Game?", [] { engine::Scenes::Load("maingame"); });
}

void DebugPanel::ClickLoF() {
    // Needs no question, since a second click takes it back. Refresh then puts the new state on
    // the button.
    Toggle("gpSfal");
    Refresh();
}

void DebugPanel::ClickPrS() {
    Toggle("android_pServiceUse");
    Refresh();
}

void DebugPanel::ClickCleLogIn() {
    // The action may capture `this`, because the panel itself stores it.
    ShowConfirm("Clear login settings?", [this] {
        Delete({"android_pServiceUse", "android_lServiceUse", "android_lServiceDeviceID",
                "android_lServiceDeviceSecret"});
        // One of the deleted keys is the one that ClickPrS toggles, so its button must now show 0.
        Refresh();
    });
}

// Shows or hides the outlines of the board, its obstacles and the view.
void DebugPanel::ClickExtents() { GizmoUtil::IsShown = !GizmoUtil::IsShown; }

void DebugPanel::ClickDis() {
    ShowConfirm("Disable debug?", [this] {
        // RefreshState shows the developer's buttons by the first of these keys. Both must be gone
        // before RefreshLogging, so that what follows from it sees the new state.
        Delete({"y86_IRTo", "optDebugLog"});
        ClickClose();
        PanelDB::RefreshLogging();
    });
}

void DebugPanel::ClickRate0() {
    ShowConfirm("Clear rate settings?", [] {
        // The user is looked up when OK is clicked. For user 42 the keys are "rateprompt_42" and
        // "ratepromptlater_42"; "ratedisable" carries no user and is therefore cleared for all
        // users of the device.
        const std::string user = std::to_string(VaneNetwork::GetUserID());
        const std::string next = "rateprompt_" + user, later = "ratepromptlater_" + user;
        Delete({"ratedisable", later, next});
        // Reads the values again after the deletion, so the line shows what the settings now
        // return rather than what was asked for.
        PanelDB::AddLine(
            "rate", fmt::format("clearData rateDisable={} nextRatePrompt={} laterRatePrompt={}",
                                VQPlayerPrefs::GetBool("ratedisable") ? "True" : "False",
                                DateAndTime(VQPlayerPrefs::GetDate(next)), VQPlayerPrefs::GetInt(later)));
    });
}
