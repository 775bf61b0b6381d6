#pragma once
#include "engine/core/Component.h"

// Marks a row of cards that are rewards.
class GUICardListReward : public engine::Component {};
