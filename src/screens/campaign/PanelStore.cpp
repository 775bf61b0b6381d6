/*
 * Registers PanelStore with GUIScreen as its base and adds nothing.
 */
#include "screens/campaign/PanelStore.h"

#include "engine/authored/Registry.h"

AUTHORED(PanelStore, GUIScreen);
