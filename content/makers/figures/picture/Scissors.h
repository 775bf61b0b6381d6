#pragma once

#include "common/Canvas.h"
#include "common/Cutout.h"

struct Model;

// Draws a model for a painting, without light or ground: its colours, as large as their square allows, and
// beside them the directions in which its surface faces.
art::Canvas CutOut(const Model& model, const art::Cutout& wanted);
