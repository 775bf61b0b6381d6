/*
 * Decides whether the player may be asked for a rating now, and saves his answer. Show checks in
 * turn the store page, the campaign's NeedRate, the disabling flag, the date of the next prompt
 * and the occasions still to skip; only then does it register the box and fade it in. ClickRate
 * and ClickNo settle the matter through Decide, while ClickLater saves a new date and count. A tap
 * on the screen or back merely hides the box and saves nothing.
 */
#include "screens/flow/boxes/ModalRatePromptBox.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Preferences.h"
#include "engine/device/Device.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

#include <fmt/format.h>

AUTHORED(ModalRatePromptBox, GUIElement, StorePage, ClickRate, ClickNo, ClickLater, ClickScreen);

engine::Ref<ModalRatePromptBox> ModalRatePromptBox::Instance;
using Quillvane::GameManager;

namespace {

constexpr const char* Disabled = "ratedisable";  // saved on the device, for all its players
constexpr engine::Clock::Ticks LaterPause = 22 * 3600 * engine::Clock::TicksPerSecond;
constexpr int LaterOccasions = 2;  // occasions that are skipped after the pause

// For user 42 the date is kept under "rateprompt_42", so players who share a device have separate
// pauses.
std::string OfPlayer(const char* key) { return key + std::to_string(VaneNetwork::GetUserID()); }
std::string NextPrompt() { return OfPlayer("rateprompt_"); }
std::string LaterPrompt() { return OfPlayer("ratepromptlater_"); }
void Log(const std::string& line) { PanelDB::AddLine("rate", "show: " + line); }

}  // namespace

void ModalRatePromptBox::DoAwake() {
    if (!engine::BecomeInstance(*this)) return;
    _fader = Host().Get<UIFader>();
    _rateDisabled = VQPlayerPrefs::GetBool(Disabled);
    Host().SetActive(false);
}

bool ModalRatePromptBox::Show() {
    if (StorePage.empty()) return false;
    const bool needRate = GameManager::Campaign()->NeedRate;
    if (!needRate || _rateDisabled) {
        Log(fmt::format("needRate={} rateDisabled={}", int(needRate), int(_rateDisabled)));
        return false;
    }
    const DateTime next = VQPlayerPrefs::GetDate(NextPrompt());
    Log(fmt::format("nextRatePrompt={}", next.Ticks));
    // Returns before the count is touched, so occasions during the pause do not use it up.
    if (next.Ticks > engine::Clock::UtcNow()) return false;
    const int32_t later = VQPlayerPrefs::GetInt(LaterPrompt());
    Log(fmt::format("laterRatePrompt={}", later));
    // ClickLater sets the count to 2. After the pause, the first Show lowers it to 1 and the
    // second to 0, and the third can open the box.
    if (later > 0) {
        VQPlayerPrefs::SetInt(LaterPrompt(), later - 1);
        engine::DevicePreferences().Save();
        return false;
    }
    GUIRoot::Instance->RegisterModalScreen(*this);
    _fader->Fade(0, 0.3F, 0, 1, false);
    return true;
}

void ModalRatePromptBox::ClickRate() {
    Decide(Choice::Rate);
    engine::Device::OpenLink(StorePage);
}

void ModalRatePromptBox::ClickNo() { Decide(Choice::No); }

void ModalRatePromptBox::Decide(Choice choice) {
    // Cleared here at once, so Show stops at its first check while this campaign object is in use.
    GameManager::Campaign()->NeedRate = false;
    SendRateChoice(choice);
    _rateDisabled = true;
    VQPlayerPrefs::SetBool(Disabled, true);
    engine::DevicePreferences().Save();
    Hide();
}

void ModalRatePromptBox::SendRateChoice(Choice choice) {
    // The choice travels as the number of its enum value, 1 for rating and 2 for refusing, so
    // renumbering Choice changes what is sent.
    const PackagePointer package = VanePackage::Make("play", OrderKind::Setting);
    package->AddValue("a", "ratePrompt");
    package->AddValue("choice", static_cast<int32_t>(choice));
    package->SyncLockKey = "sendRateChoice";
    VaneNetwork::Instance->SessionSend(package);
}

void ModalRatePromptBox::ClickLater() {
    VQPlayerPrefs::SetDate(NextPrompt(), {engine::Clock::UtcNow() + LaterPause, DateTime::Kind::Utc});
    VQPlayerPrefs::SetInt(LaterPrompt(), LaterOccasions);
    engine::DevicePreferences().Save();
    Hide();
}

// Leaves the box transparent, ready for the next fade.
void ModalRatePromptBox::OnHide() { _fader->SetOpacity(0); }
