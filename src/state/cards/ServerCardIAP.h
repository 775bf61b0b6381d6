#pragma once
#include "engine/core/Component.h"

// Marks an object that stands for a product of the platform's store.
// No asset uses it yet.
class ServerCardIAP : public engine::Component {};
