#include "screens/battle/story/BlockTimer.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/screens/GUIRoot.h"

AUTHORED(BlockTimer, GUIElement, LabelTitle, LabelText, LabelTimer);

engine::Ref<BlockTimer> BlockTimer::Instance;

void BlockTimer::DoAwake() {
    if (!engine::BecomeInstance(*this)) return;
    _initialized = true;
    Host().SetActive(false);
}

void BlockTimer::Show(const std::string& title, const std::string& text, float secondsRemaining) {
    Host().SetActive(true);
    LabelTitle->SetText(title);
    LabelText->SetText(text);
    _timer = Timer(secondsRemaining);
    RefreshTimer();
}

void BlockTimer::RefreshTimer() {
    const float left = _timer.Remaining();
    LabelTimer->SetText(left > 0 ? Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None)
                                 : "Available on next replay.");
}

void BlockTimer::OnEnabled() {
    if (_initialized) ::GUIRoot::Instance->OnTimerEachSecond.Add(this, [this] { RefreshTimer(); });
}

// Switches the timer off when its screen is hidden: otherwise it would show again in the next battle.
void BlockTimer::OnDisabled() {
    if (::GUIRoot::Instance) ::GUIRoot::Instance->OnTimerEachSecond.Remove(this);
    Host().SetActive(false);
}
