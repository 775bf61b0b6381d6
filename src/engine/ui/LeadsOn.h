#pragma once
#include "engine/core/Component.h"

namespace engine {

// A tap on this object only leads on to what comes next: it may come from a finger that has not rested.
// Whoever taps his way through a talk would else stand still for as long as he taps.
class LeadsOn : public Component {};

}  // namespace engine
