#include "play/Raids.h"

#include "play/Request.h"

namespace Raids {

Json Start(Request&) { throw Refusal("WAR", "There is no opponent for you now."); }

}  // namespace Raids
