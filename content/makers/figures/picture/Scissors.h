#pragma once

#include "common/Canvas.h"
#include "common/Cutout.h"

struct Model;

// Draws a model for a painting: as large as its square allows, without light or ground.
art::Canvas CutOut(const Model& model, const art::Cutout& wanted);
