/*
 * Shows the tips after a battle in the in-game panel.
 */
#include "screens/battle/overlays/ShownBattleBoxes.h"
#include "screens/battle/panel/GUIEndGameTips.h"
#include "screens/battle/panel/PanelInGame.h"

#include <utility>

void ShownBattleBoxes::ShowTips(const std::vector<std::string>& tips, Callback done) {
    // `GUIEndGameTips` reads the first tip unchecked, so an empty list goes to the base class.
    if (tips.empty()) return BattleBoxes::ShowTips(tips, std::move(done));
    PanelInGame::Instance->EndGameTips->Show(tips, std::move(done));
}
