#pragma once
#include "engine/core/Component.h"

// Marks the place in a layout where the player can buy back sold cards.
// No asset uses it yet.
class PanelBuyBack : public engine::Component {};
