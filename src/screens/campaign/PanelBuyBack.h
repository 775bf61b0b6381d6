#pragma once
#include "engine/core/Component.h"

// Marks the place in a layout where sold cards could be bought back.
class PanelBuyBack : public engine::Component {};
