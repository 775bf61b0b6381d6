#pragma once

#include "figures/kit/Model.h"
#include "figures/rig/Keys.h"

#include <cmath>
#include <functional>
#include <string>
#include <utility>

// Makes the clips of a figure with neither two legs nor four. `Told`, a struct of floats, describes a pose;
// `apply` moves the parts to match it.
template <class Told>
class Puppet {
  public:
    Puppet(Model& model, std::function<void(const Told&, Pose&)> apply)
        : _model(model), _apply(std::move(apply)) {}

    Clip Make(const std::string& name, const Keys<Told>& keys, bool loops = false) const {
        return Make(name, keys.Length(), loops, [&](float time) { return keys.Sample(time); });
    }

    Clip Make(const std::string& name, float length, bool loops,
              const std::function<Told(float)>& told) const {
        Clip clip;
        clip.Name = name;
        clip.Loops = loops;
        const int frames = int(std::lround(length * Clip::Rate));
        for (int i = 0; i <= frames; ++i) {
            clip.Poses.push_back(_model.RestPose());
            _apply(told(length * float(i) / float(frames)), clip.Poses.back());
        }
        return clip;
    }

  private:
    Model& _model;
    std::function<void(const Told&, Pose&)> _apply;
};
