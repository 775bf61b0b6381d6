#pragma once
#include "engine/core/Component.h"

// Marks the place in a layout where the player can buy back sold cards. No layout has such a place.
class PanelBuyBack : public engine::Component {};
