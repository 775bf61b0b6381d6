#pragma once
#include "engine/core/Component.h"

// Marks a row of cards that are rewards.
// No asset uses it yet.
class GUICardListReward : public engine::Component {};
