#pragma once
#include "engine/ui/PointerEvents.h"

namespace engine {

// A tap on this object only leads on to what comes next: a player who taps his way through a talk need not
// look at each line for as long as at a price.
class LeadsOn : public ClickEvents {};

}  // namespace engine
