#include "screens/flow/view/ShownBattleExits.h"

#include "engine/authored/Registry.h"
#include "screens/flow/menu/PanelReady.h"

AUTHORED(ShownBattleExits, Component);

void ShownBattleExits::ShowHub() {
    if (PanelReady::Instance) PanelReady::Instance->ShowWhenFree();
}
