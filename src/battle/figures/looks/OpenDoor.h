#pragma once
#include "engine/core/Component.h"

// Marks a door of a board that stands open.
class OpenDoor : public engine::Component {};
