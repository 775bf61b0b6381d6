#pragma once

#include "figures/kit/Model.h"

#include <functional>
#include <string>

// A clip of a model from a rule that moves its parts at a moment between 0 and 1.
Clip Motion(const Model& model, const std::string& name, float seconds, bool loops,
            const std::function<void(float moment, Pose&)>& rule);
