#pragma once
#include "engine/core/Component.h"

// Marks a door of a board that stands open.
// No asset uses it yet.
class OpenDoor : public engine::Component {};
