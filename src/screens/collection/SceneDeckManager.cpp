/*
 * Registers the parts of the deck scene that the layout fills.
 */
#include "screens/collection/SceneDeckManager.h"

#include "engine/authored/Registry.h"

using Vane::SceneDeckManager;
using Vane::SceneManager;

AUTHORED(SceneDeckManager, SceneManager, HeroFigures, Coins0, Coins1, Coins2, Coins3, Gold1, Gold2, Gold3);
