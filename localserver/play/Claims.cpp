#include "play/Claims.h"

#include "play/Request.h"

namespace Claims {

Json Settle(Request&, const Occasion&, Outcome, const Json&) { return Json::Object(); }

Json Claim(Request&) { throw Refusal("CLAIM", "There is nothing to claim."); }

}  // namespace Claims
