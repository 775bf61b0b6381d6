/*
 * Posts the callback behind a weak pointer, so that a newer Begin or a matching End cancels it.
 */
#include "cards/AnsweredTap.h"

#include "engine/core/Completions.h"

#include <utility>

int32_t AnsweredTap::Begin(std::function<void()> tapped) {
    _tapped = std::make_shared<std::function<void()>>(std::move(tapped));
    engine::Completions::Post([wait = std::weak_ptr(_tapped)] {
        const auto tapped = wait.lock();
        // The function is taken out before it runs, so it may itself begin a new wait.
        if (tapped && *tapped) std::exchange(*tapped, nullptr)();
    });
    return ++_number;
}

void AnsweredTap::End(int32_t wait) {
    if (wait == 0 || wait == _number) _tapped = nullptr;
}
