/*
 * Calls EffectConfig::MoveGlows once a frame and keeps no state.
 */
#include "devtools/testers/CardGlowTest.h"

#include "engine/authored/Registry.h"
#include "foundation/look/EffectConfig.h"

AUTHORED(CardGlowTest, Component);

void CardGlowTest::OnFrame() { EffectConfig::MoveGlows(); }
