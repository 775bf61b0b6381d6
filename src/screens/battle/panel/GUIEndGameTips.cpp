/*
 * Pages through the tips after a battle and runs the callback when the player continues.
 */
#include "screens/battle/panel/GUIEndGameTips.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

#include <utility>

AUTHORED(GUIEndGameTips, Component, Text, ButtonNext, ButtonContinue, ClickNextTip, ClickContinue);

void GUIEndGameTips::Show(std::vector<std::string> tips, std::function<void()> callback) {
    _tips = std::move(tips);
    _tipIndex = 0;
    _callback = std::move(callback);
    Text->SetText(_tips.front());
    ButtonNext->Host().SetActive(_tips.size() > 1);
    Host().SetActive(true);
}

void GUIEndGameTips::ClickNextTip() {
    // With 3 tips the index goes 0, 1, 2, 0. `Show` must have run first, as an empty list would
    // mean a division by zero.
    _tipIndex = (_tipIndex + 1) % _tips.size();
    Text->SetText(_tips[_tipIndex]);
}

void GUIEndGameTips::ClickContinue() {
    Host().SetActive(false);
    // Emptied before the call, so the callback may call `Show` again and its new callback is kept.
    const auto callback = std::exchange(_callback, nullptr);
    if (callback) callback();
}
