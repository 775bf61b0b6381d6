#pragma once
#include "engine/ui/PointerEvents.h"

namespace engine {

// For an object on which a tap only leads on to what comes next, such as the next line of a talk. A second
// tap at the same place counts sooner than on other widgets (see Glance.h).
class LeadsOn : public ClickEvents {};

}  // namespace engine
