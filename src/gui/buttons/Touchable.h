#pragma once
#include "engine/ui/Image.h"

// An invisible area that receives touches.
class Touchable : public engine::TouchArea {};
