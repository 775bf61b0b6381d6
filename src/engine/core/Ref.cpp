/*
 * Gives referable objects numbered slots with a generation count, against which a Ref checks
 * whether its target still exists.
 */
#include "engine/core/Ref.h"

#include "engine/core/Log.h"

#include <vector>

namespace engine {
namespace {

struct Slots {
    std::vector<uint32_t> Generations{0};  // slot 0 belongs to empty references
    std::vector<uint32_t> Free{};
};
Slots& All() {
    // Never destroyed: references in statics are read until the process ends.
    static Slots& slots = *new Slots;
    return slots;
}

}  // namespace

uint32_t Referable::Slot() const {
    if (_slot == 0) {
        Slots& slots = All();
        if (slots.Free.empty()) {
            slots.Free.push_back(static_cast<uint32_t>(slots.Generations.size()));
            slots.Generations.push_back(1);
        }
        _slot = slots.Free.back();
        slots.Free.pop_back();
    }
    return _slot;
}

void Referable::EndReferences() {
    _ended = true;
    if (_slot == 0) return;
    // Outdates the references: one made with slot 1 at generation 1 no longer matches once the
    // count is 2, even when a new object takes over slot 1.
    ++All().Generations[_slot];
    All().Free.push_back(_slot);
    // With no slot left, a second call, such as the one from the destructor, changes nothing more.
    _slot = 0;
}

uint32_t detail::GenerationOf(uint32_t slot) { return All().Generations[slot]; }

void detail::FailOnNone() { Fail("A reference was used whose target is gone"); }

}  // namespace engine
