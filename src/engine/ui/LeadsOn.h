#pragma once
#include "engine/ui/PointerEvents.h"

namespace engine {

// A tap on this object only leads on to what comes next, such as the next line of a talk: it takes taps
// sooner than a button with a price.
class LeadsOn : public ClickEvents {};

}  // namespace engine
