#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/quaternion.hpp>

// Two bones that reach from a joint to a point. Without a turn they hang along -y; they bend about x.
struct Bones {
    // The joint between the bones moves towards `bend`.
    static Bones Reach(glm::vec3 from, glm::vec3 to, float upper, float lower, glm::vec3 bend,
                       bool bendsForward);

    glm::quat Upper{1, 0, 0, 0};  // the turns of the bones, in the space of `from` and `to`
    glm::quat Lower{1, 0, 0, 0};
    glm::vec3 End{0};  // where the limb ends: as near to `to` as the bones reach
};

// The turn of a thing whose z looks along `forward` and whose -y looks towards `down`.
glm::quat Facing(glm::vec3 forward, glm::vec3 down);
// Makes a turn from degrees: x tilts forward, y turns right, z tilts left.
glm::quat Turns(glm::vec3 degrees);
