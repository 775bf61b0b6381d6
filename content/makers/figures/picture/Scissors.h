#pragma once

#include "common/Canvas.h"
#include "common/Cutout.h"

struct Model;

// Draws a model for a painting, without light or ground, as large as fits into a square: on the left the
// model's colours, on the right the directions in which its surface faces.
art::Canvas CutOut(const Model& model, const art::Cutout& wanted);
