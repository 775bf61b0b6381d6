#pragma once
#include "engine/core/Completions.h"

#include <functional>
#include <utility>

// How the battle answers itself where no screen asks the player: once, in the next frame.
template <class... Args>
void AnswerInNextFrame(std::function<void(Args...)> answer, std::type_identity_t<Args>... args) {
    if (answer)
        engine::Completions::Post(
            [answer = std::move(answer), ... args = std::move(args)] { answer(args...); });
}
