#pragma once

#include "figures/rig/Body.h"

// The motions that all figures on two legs share, each derived from the figure's own stance.
struct Moves {
    BodyPose Ready;      // the stance for battle
    BodyPose Casual;     // the stance at ease
    BodyPose Carry;      // the pose while running, except for the feet
    float Breath = 1;    // scales the small motions of a figure that idles
    float Pace = 0.56f;  // seconds that two steps take
    float Step = 0.86f;  // length of one step on the ground
    float Bounce = 1;
    float Swing = 1;  // how much the arms take part in a run

    // Adds all clips but the attack. `peak` is the pose of triumph, `low` that of grief.
    void Teach(Model& model, const Body& body, const BodyPose& peak, const BodyPose& low,
               bool fallsBack) const;

    Clip Idle(const Body& body) const;
    Clip Stroll(const Body& body) const;  // stands about, shifts its weight, looks round
    Clip Run(const Body& body) const;
    Clip Hit(const Body& body) const;
    Keys<BodyPose> FallBack(const Body& body) const;     // ends on the back
    Keys<BodyPose> FallForward(const Body& body) const;  // to the knees, then on the face
    Clip StandUp(const Body& body, const Keys<BodyPose>& fall) const;
    Clip Cheer(const Body& body, const BodyPose& peak) const;
    Clip Grieve(const Body& body, const BodyPose& low) const;
};

// The place and tilt of a running figure's foot at one moment of its stride.
struct Footfall {
    float Forward = 0, Up = 0, Heel = 0;

    static Footfall At(float share, float step);
};
