#include "figures/rig/Sway.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {
vec3 Position(const glm::mat4& place) { return vec3(place[3]); }

glm::quat Swing(vec2 angles) {
    return glm::angleAxis(angles.x, vec3(1, 0, 0)) * glm::angleAxis(angles.y, vec3(0, 0, 1));
}

// How far a panel must lean out so that a joint of a leg stays behind it.
float Push(const glm::mat4& hinge, vec3 joint, float margin) {
    vec3 at = vec3(glm::inverse(hinge) * glm::vec4(joint, 1));
    if (at.y > -0.05f) return at.z > 0 ? -1.5f : 0;
    // The cloth is round: to the sides of its middle it lies further back.
    float out = at.z + margin + std::min(at.x * at.x * 2, 0.09f);
    return std::atan2(-out, -at.y);
}
}  // namespace

void Sway::Settle(const Model& model, Clip& clip) const {
    int frames = int(clip.Poses.size());
    for (const Panel& panel : _panels) {
        std::vector<float> angles;
        for (Pose& pose : clip.Poses) {
            std::vector<glm::mat4> places = model.Places(pose);
            size_t part = size_t(panel.Part);
            glm::quat facing = glm::angleAxis(glm::radians(panel.Facing), vec3(0, 1, 0));
            Placement rest = model.Parts[part].Rest;
            rest.Turn = facing;
            glm::mat4 hinge = places[size_t(model.Parts[part].Parent)] * rest.Matrix();
            float lean = glm::radians(-panel.Slope);
            for (int side : {0, 1}) {
                // A negative pitch swings the hem outwards.
                for (int joint : {panel.Knees[side], panel.Ankles[side]})
                    if (joint >= 0)
                        lean = std::min(lean, Push(hinge, Position(places[size_t(joint)]), panel.Margin));
            }
            angles.push_back(std::max(lean, glm::radians(-100.0f)));
        }
        for (int i = 0; i < frames; ++i) {
            // Cloth moves out of a leg's way immediately, and falls back a few frames later.
            float lean = angles[size_t(i)];
            for (int k = 1; k <= 4; ++k) {
                int before = clip.Loops ? (i - k + frames - 1) % (frames - 1) : std::max(i - k, 0);
                lean = std::min(lean, glm::mix(angles[size_t(before)], angles[size_t(i)], k / 5.0f));
            }
            clip.Poses[size_t(i)][size_t(panel.Part)].Turn =
                glm::angleAxis(glm::radians(panel.Facing), vec3(0, 1, 0)) *
                glm::angleAxis(lean, vec3(1, 0, 0));
        }
    }

    constexpr int steps = 4;
    float step = 1.0f / Clip::Rate / steps;
    for (const Hanging& h : _hanging) {
        size_t part = size_t(h.Part), parent = size_t(model.Parts[part].Parent);
        std::vector<glm::mat4> parents;
        parents.reserve(clip.Poses.size());
        for (const Pose& pose : clip.Poses) parents.push_back(model.Places(pose)[parent]);
        vec3 joint = model.Parts[part].Rest.At;
        auto at = [&](int i) {
            if (clip.Loops) i = (i % (frames - 1) + frames - 1) % (frames - 1);
            return vec3(parents[size_t(std::clamp(i, 0, frames - 1))] * glm::vec4(joint, 1));
        };
        vec2 angle(0), speed(0);
        glm::quat rest = model.Parts[part].Rest.Turn;
        // Begins before the first frame: three rounds earlier for a loop, so that its end meets its start;
        // else 20 frames, until the part hangs at rest.
        int start = clip.Loops ? -3 * (frames - 1) : -20;
        for (int i = start; i < frames; ++i) {
            int frame = clip.Loops ? (i % (frames - 1) + frames - 1) % (frames - 1) : std::max(i, 0);
            float rate = float(Clip::Rate);
            vec3 push = i < 0 && !clip.Loops ? vec3(0) : (at(i + 1) - 2.0f * at(i) + at(i - 1)) * rate * rate;
            push = glm::length(push) > 40 ? push * (40 / glm::length(push)) : push;
            vec3 pull = glm::transpose(glm::mat3(parents[size_t(frame)])) * (vec3(0, -9.8f, 0) - push * 0.6f);
            pull = glm::inverse(rest) * pull;
            vec2 hang(std::atan2(-pull.z, std::max(-pull.y, 2.0f)),
                      std::atan2(pull.x, std::max(-pull.y, 2.0f)));
            vec2 low = glm::radians(vec2(h.Pitch.x, h.Roll.x)),
                 high = glm::radians(vec2(h.Pitch.y, h.Roll.y));
            for (int s = 0; s < steps; ++s) {
                vec2 target = glm::clamp(hang * h.Weight + vec2(glm::radians(h.Lean), 0), low, high);
                speed += ((target - angle) * h.Stiffness - speed * h.Damping) * step;
                angle += speed * step;
                vec2 kept = glm::clamp(angle, low, high);
                if (kept.x != angle.x) speed.x = 0;
                if (kept.y != angle.y) speed.y = 0;
                angle = kept;
            }
            // A clip has a whole number of waves, so that the end of a loop meets its start.
            float waves = std::max(std::round(clip.Length() / 1.6f), 1.0f);
            float wave = 6.2831853f * (waves * i / (frames - 1) + h.Phase);
            vec2 flutter = glm::radians(h.Flutter) * vec2(std::sin(wave), 0.5f * std::cos(wave));
            if (i >= 0) clip.Poses[size_t(i)][part].Turn = rest * Swing(angle + flutter);
        }
        if (clip.Loops) clip.Poses.back()[part] = clip.Poses.front()[part];
    }
}
