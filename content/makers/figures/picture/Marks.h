#pragma once

#include "common/Canvas.h"

// What lies flat on the ground, white with cover: a round shadow and the frame of a zone. The client gives
// them their colours.
art::Canvas Shadow();
art::Canvas Zone();
