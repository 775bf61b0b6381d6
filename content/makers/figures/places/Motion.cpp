/*
 * Builds a clip by sampling a rule at even steps, with both ends included, each pose starting
 * afresh from the model's rest pose.
 */
#include "figures/places/Motion.h"

#include <cmath>

Clip Motion(const Model& model, const std::string& name, float seconds, bool loops,
            const std::function<void(float, Pose&)>& rule) {
    Clip clip;
    clip.Name = name;
    clip.Loops = loops;
    int frames = int(std::lround(seconds * Clip::Rate));
    for (int i = 0; i <= frames; ++i) {
        clip.Poses.push_back(model.RestPose());
        rule(float(i) / float(frames), clip.Poses.back());
    }
    return clip;
}
