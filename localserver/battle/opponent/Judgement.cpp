#include "battle/opponent/Judgement.h"

#include "battle/rules/Battle.h"

namespace Judgement {

Order Next(const Battle&) { return {}; }

}  // namespace Judgement
