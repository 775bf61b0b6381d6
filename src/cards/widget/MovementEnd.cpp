/*
 * Begin sets a trigger on the animator and keeps the callback in a shared Movement. Look then
 * posts two checks, one after the other, which call back early if the animator is not playing it.
 * Posted calls share the Movement, so they can outlive the MovementEnd.
 */
#include "cards/widget/MovementEnd.h"

#include "engine/animation/Animator.h"
#include "engine/core/Completions.h"

#include <string>
#include <utility>

struct MovementEnd::Movement {
    engine::Ref<engine::Animator> Mover{};
    std::string Trigger{};
    Call Done{};

    void Come() {
        // Empties `Done` before the call, so whatever the callback starts cannot run it twice.
        if (const auto done = std::exchange(Done, nullptr)) done();
    }
    // A trigger that is back at 0 has been taken by the animator.
    bool HasBegun() const { return Mover->HasParameter(Trigger) && Mover->Get(Trigger) == 0; }

    static void Look(const std::shared_ptr<Movement>& movement, bool mayBegin) {
        if (!movement || !movement->Done) return;
        engine::Completions::Post([movement, mayBegin] {
            if (!movement->Mover || !movement->Mover->IsReady())
                movement->Come();
            else if (mayBegin)
                Look(movement, false);  // a frame later, when the animator has taken the trigger
            else if (!movement->HasBegun())
                movement->Come();
        });
    }
};

void MovementEnd::Begin(engine::Animator* animator, std::string_view trigger, Call done) {
    if (_movement) {
        // Checks still waiting for the old movement now find nothing to call.
        _movement->Done = nullptr;
        if (animator) animator->ResetTrigger(_movement->Trigger);
    }
    _movement = std::make_shared<Movement>(
        Movement{.Mover = animator, .Trigger = std::string(trigger), .Done = std::move(done)});
    if (animator) animator->SetTrigger(trigger);
    Look();
}

void MovementEnd::Come() {
    // The copy keeps the movement alive if its callback begins another.
    if (const auto movement = _movement) movement->Come();
}

void MovementEnd::Look() { Movement::Look(_movement, true); }

void MovementEnd::Abort() {
    if (!_movement) return;
    if (_movement->Mover) _movement->Mover->ResetTrigger(_movement->Trigger);
    if (_movement->Done) engine::Completions::Post([movement = _movement] { movement->Come(); });
}

void MovementEnd::Release() {
    // Begin can no longer reach the old movement, so its posted callback survives.
    Abort();
    _movement = nullptr;
}
