/*
 * Turns directions, angles and targets into quaternions for the joints of a figure. Reach places
 * the middle joint of a two-bone limb by the law of cosines.
 */
#include "figures/rig/Bones.h"

#include <algorithm>
#include <cmath>

using glm::vec3;

glm::quat Facing(vec3 forward, vec3 down) {
    vec3 z = glm::normalize(forward);
    // `forward` is kept exactly, and `down` gives way until it is at a right angle to it.
    vec3 y = -down + z * glm::dot(down, z);
    y = glm::length(y) > 1e-4f ? glm::normalize(y) : glm::normalize(glm::cross(z, vec3(1, 0, 0)));
    return glm::quat_cast(glm::mat3(glm::cross(y, z), y, z));
}

glm::quat Turns(vec3 degrees) {
    vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.y, vec3(0, 1, 0)) * glm::angleAxis(r.x, vec3(1, 0, 0)) *
           glm::angleAxis(r.z, vec3(0, 0, 1));
}

Bones Bones::Reach(vec3 from, vec3 to, float upper, float lower, vec3 bend, bool bendsForward) {
    vec3 way = to - from;
    // Keeps the triangle solvable: bones of 0.46 and 0.42 reach from 0.06 to 0.8756, so a farther
    // target leaves the limb short and slightly bent.
    float reach = std::clamp(glm::length(way), std::abs(upper - lower) + 0.02f, (upper + lower) * 0.995f);
    vec3 along = glm::length(way) > 1e-5f ? glm::normalize(way) : vec3(0, -1, 0);
    vec3 aside = bend - along * glm::dot(bend, along);
    aside = glm::length(aside) > 1e-4f ? glm::normalize(aside) : vec3(0, 0, bendsForward ? 1 : -1);
    // The angle between `along` and the upper bone: two bones of 0.5 with a reach of 0.5 give 60
    // degrees.
    float angle = std::acos(
        std::clamp((upper * upper + reach * reach - lower * lower) / (2 * upper * reach), -1.0f, 1.0f));
    vec3 middle = from + (along * std::cos(angle) + aside * std::sin(angle)) * upper;
    Bones limb;
    limb.End = from + along * reach;
    // The hinge points to the right whichever way the limb bends.
    vec3 hinge = glm::normalize(bendsForward ? glm::cross(aside, along) : glm::cross(along, aside));
    auto bone = [&](vec3 direction) {
        vec3 y = -glm::normalize(direction);
        return glm::quat_cast(glm::mat3(hinge, y, glm::cross(hinge, y)));
    };
    limb.Upper = bone(middle - from);
    limb.Lower = bone(limb.End - middle);
    return limb;
}
