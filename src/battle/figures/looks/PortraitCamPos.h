#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"

enum class PortraitTypes { All, Full, Corner, Card };
ENUM_NAMES(PortraitTypes, All, Full, Corner, Card)

// On a unit's model: the place and direction of the camera for its portrait. Without one the camera goes to
// the unit's SpeechPosition, and keeps its own direction.
// No asset uses it yet.
class PortraitCamPos : public engine::Component {
  public:
    PortraitTypes Tag = PortraitTypes::All;
    float GrayscaleRamp = 0;  // moves the greys of a colourless portrait towards white; 0: by the usual 0.1
    float AnimationPosition = 0;  // of the figure's idle animation, 0 to 1: the moment of the portrait
};
