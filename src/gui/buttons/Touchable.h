#pragma once
#include "engine/ui/Image.h"

// A place to touch, without a look.
class Touchable : public engine::TouchArea {};
