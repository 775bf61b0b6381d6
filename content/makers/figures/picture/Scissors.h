#pragma once

#include "common/Canvas.h"
#include "common/Cutout.h"

struct Model;

// A model as a painting wants it: as large as its square allows, without light or ground.
art::Canvas CutOut(const Model& model, const art::Cutout& wanted);
