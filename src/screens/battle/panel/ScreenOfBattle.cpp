#include "screens/battle/panel/ScreenOfBattle.h"

#include "screens/battle/panel/PanelInGame.h"
#include "screens/battle/rewards/PanelGameSummary.h"

GUIScreen* ScreenOfBattle() {
    PanelGameSummary* summary = PanelGameSummary::Instance.Get();
    PanelInGame* panel = PanelInGame::Instance.Get();
    if (summary && summary->HasBattle()) return summary;
    return panel && panel->HasBattle() ? panel : nullptr;
}
