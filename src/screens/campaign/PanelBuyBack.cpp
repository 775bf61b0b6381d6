/*
 * Registers PanelBuyBack with Component as its base and adds nothing.
 */
#include "screens/campaign/PanelBuyBack.h"

#include "engine/authored/Registry.h"

AUTHORED(PanelBuyBack, Component);
