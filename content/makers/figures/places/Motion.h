#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <string>

// Makes a clip of a model: `rule` moves the parts for each moment, from 0 at the start to 1 at the end.
Clip Motion(const Model& model, const std::string& name, float seconds, bool loops,
            const std::function<void(float moment, Pose&)>& rule);
