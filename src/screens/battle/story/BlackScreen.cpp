#include "screens/battle/story/BlackScreen.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "gui/elements/UIFader.h"

#include <fmt/format.h>

#include <utility>

AUTHORED(BlackScreen, GUIElement, FaderMain, Text, Click);

engine::Ref<BlackScreen> BlackScreen::Instance;

namespace {

constexpr float FadeSeconds = 0.5F;

}  // namespace

void BlackScreen::DoAwake() {
    if (!engine::BecomeInstance(*this)) return;
    Text->Host().SetActive(false);
    Host().SetActive(false);
}

// Stops the timer of an earlier call, which would end the new black screen too soon.
void BlackScreen::Show(float seconds, const std::string& text, Callback callback) {
    engine::LogInfo(fmt::format("BLACK SCREEN time: {} text: {}", seconds, text));
    _hold.Stop();
    _callback = std::move(callback);
    AllowSkip(seconds > 0);
    const bool wasVisible = FaderMain->IsVisible();
    if (!text.empty()) Text->SetText(text);
    if (!text.empty() || !wasVisible) Text->Host().SetActive(!text.empty());

    const bool staysUntilHidden = seconds < 0;
    const UIFader::Callback black = staysUntilHidden ? [this] { CallBack(); } : UIFader::Callback();
    const bool comes = std::exchange(_leaves, false) || !wasVisible;
    if (!staysUntilHidden) _hold = engine::StartRoutineFor(*this, Hold(seconds));
    if (comes)
        FaderMain->Fade(0, FadeSeconds, 1, true, black);
    else if (black)
        black();
}

engine::Routine BlackScreen::Hold(float seconds) {
    co_await engine::Seconds(seconds);
    NextUpdate();
}

void BlackScreen::NextUpdate() {
    AllowSkip(false);
    _leaves = true;
    FaderMain->Fade(0, FadeSeconds, 0, true, [this] { CallBack(); });
}

// While taps can't skip the black screen, they go to the screen below, which may wait for a tap.
void BlackScreen::AllowSkip(bool allowed) {
    _canSkip = allowed;
    Host().Get<engine::CanvasGroup>()->SetTakesTouches(allowed);
}

void BlackScreen::CallBack() {
    if (const Callback callback = std::exchange(_callback, nullptr)) callback();
}

void BlackScreen::Click() {
    if (!_canSkip) return;
    _hold.Stop();
    NextUpdate();
}

void BlackScreen::ShowInstant() {
    _leaves = false;
    AllowSkip(false);
    Text->Host().SetActive(false);
    FaderMain->SetOpacity(1);
}

void BlackScreen::Hide() {
    if (!Host().IsActive()) return;
    _leaves = true;
    FaderMain->Fade(0, FadeSeconds, 0, true);
}

// If this object itself is still active, the battle's screen was hidden: the next battle must not begin in
// the dark.
void BlackScreen::OnDisabled() {
    if (!IsAlive() || !Host().IsActive()) return;
    _hold.Stop();
    _callback = nullptr;
    FaderMain->SetOpacity(0);
}
