/*
 * Ties the refresh of a panel to the each-second signal of GUIRoot, from OnEnabled until
 * OnDisabled.
 */
#include "cards/hookins/HookInTimed.h"

#include "foundation/text/Util.h"
#include "foundation/time/Timer.h"
#include "gui/screens/GUIRoot.h"

void HookInTimed::OnEnabled() {
    if (!GUIRoot::Instance) return;
    // Removed before it is added, so that enabling twice does not refresh twice each second.
    GUIRoot::Instance->OnTimerEachSecond.Remove(this);
    GUIRoot::Instance->OnTimerEachSecond.Add(this, [this] { Refresh(); });
}

void HookInTimed::OnDisabled() {
    if (GUIRoot::Instance) GUIRoot::Instance->OnTimerEachSecond.Remove(this);
}

std::string HookInTimed::TimeLeft(const Timer& timer) {
    return Util::SecondsToString(timer.IsRunning() ? timer.Remaining() : timer.Duration, 10, ":",
                                 Util::TimeStringUnit::None);
}
