#pragma once

#include <glm/glm.hpp>

// A pose of a figure on two legs, given by the places of its hips, hands and feet. Lengths are for a body 2
// units tall, and are scaled for others. Turns are in degrees: x tilts forward, y turns right, z tilts left.
// The pose holds only floats, since Keys blends them.
struct BodyPose {
    // Measured from the shoulder, in the frame of the chest; x points away from the body on either side.
    struct Hand {
        glm::vec3 Reach{0.16f, -0.52f, 0.08f};
        glm::vec3 Aim{0, 0, 1};        // where a held shaft points
        glm::vec3 Knuckles{0, -1, 0};  // where the fist, or the edge of a blade, points
        float Elbow = 25;              // turns the elbow outwards
        float Slack = 0;               // 1: the hand follows the forearm
    };
    // Measured from the foot's place at rest; x points away from the body.
    struct Foot {
        glm::vec3 At{0};
        float Out = 8;   // toes outwards
        float Heel = 0;  // heel lifted; below 0 the toes
        float Knee = 6;  // knee outwards
    };

    glm::vec3 Hips{0};
    glm::vec3 HipsTurn{0};
    glm::vec3 Waist{0};
    glm::vec3 Chest{0};
    glm::vec3 Head{0};
    Hand Right, Left;
    Foot RightFoot, LeftFoot;
    float Prop = 0;  // a value with a meaning of its own for each figure: a drawn bow, an open jaw
};
