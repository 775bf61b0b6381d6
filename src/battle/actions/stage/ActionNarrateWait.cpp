#include "battle/actions/stage/ActionNarrateWait.h"

#include "battle/actions/reading/ActionTable.h"

BATTLE_ACTION("nw", ActionNarrateWait);

void ActionNarrateWait::DoReadJSON(const engine::Json&) {
    ForcedCompletion = std::max(ForcedCompletion, 0.0F);
}
