#include "screens/battle/panel/TapWait.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/ui/Glance.h"
#include "engine/ui/Label.h"

#include <utility>

int32_t TapWait::Begin(std::function<void()> tapped, float seconds) {
    _tapped = std::move(tapped);
    _left = seconds;
    _since = engine::Clock::UnscaledTime();
    _screen.ModalScreen->SetActive(true);
    EndReminder();
    return ++_number;
}

bool TapWait::End(int32_t number) {
    if (number != 0 && number != _number) return false;
    _tapped = nullptr;
    _left = 0;
    EndReminder();
    _screen.ModalScreen->SetActive(false);
    return true;
}

void TapWait::Tap(bool isTold) {
    if (!isTold || engine::Clock::UnscaledTime() - _since >= engine::Glance::Reaction) Finish();
}

void TapWait::Finish() {
    const auto tapped = std::exchange(_tapped, nullptr);
    EndReminder();
    if (tapped) tapped();
}

void TapWait::Count(bool isTold) {
    constexpr float Patience = 2.5F;
    if (_left > 0) {
        _left -= engine::Clock::UnscaledDelta();
        if (_left <= 0) Finish();
        return;
    }
    if (!_tapped || _reminds || !isTold) return;
    _waited += engine::Clock::UnscaledDelta();
    if (_waited < Patience || _screen.LabelClickToContinue->Host().Parent()->IsActive()) return;
    _reminds = true;
    ShowClickToContinue(true, {});
}

void TapWait::EndReminder() {
    _waited = 0;
    if (std::exchange(_reminds, false)) ShowClickToContinue(false, {});
}

void TapWait::ShowClickToContinue(bool show, const std::string& text) {
    _screen.LabelClickToContinue->Host().Parent()->SetActive(show);
    _screen.LabelClickToContinue->SetText("Click " + (text.empty() ? "to continue" : text));
}
