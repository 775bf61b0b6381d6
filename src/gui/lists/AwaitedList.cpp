/*
 * Repeats a page's request with growing pauses until Came drops the function and stops the
 * routine. Await starts no second routine while one runs, so calling it from within askAnew
 * replaces the function but doesn't reset the pause. If the list was hidden at the time, OnEnabled
 * starts the routine later.
 */
#include "gui/lists/AwaitedList.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"

AUTHORED(AwaitedList, Component, Words);

void AwaitedList::Await(std::function<void()> askAnew, bool hasOlder) {
    _askAnew = std::move(askAnew);
    _hasOlder = hasOlder;
    if (IsWorking() && !_asking.IsRunning()) _asking = StartRoutine(AskAnew());
}

void AwaitedList::Came() {
    _askAnew = nullptr;
    _asking.Stop();
    Words->SetActive(false);
}

void AwaitedList::OnEnabled() {
    if (_askAnew) _asking = StartRoutine(AskAnew());
}

engine::Routine AwaitedList::AskAnew() {
    _pause.Reset();
    while (true) {
        co_await engine::RealSeconds(_pause.Next());
        Words->SetActive(!_hasOlder);
        const auto askAnew = _askAnew;  // a copy, since the call may replace the function
        askAnew();
    }
}
