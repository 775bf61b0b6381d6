#pragma once

#include "figures/kit/Model.h"
#include "figures/rig/BodyPose.h"
#include "figures/rig/Keys.h"
#include "figures/rig/Sway.h"

#include <functional>
#include <string>

// The measures of a figure on two legs, in world units.
struct Build {
    float Thigh = 0.46f, Shin = 0.42f, Ankle = 0.10f;
    float HipWidth = 0.125f;     // from the middle to a leg
    float Waist = 0.17f;         // from the joint of the waist to that of the chest
    float Shoulders = 0.27f;     // from the middle to an arm
    float ShoulderRise = 0.24f;  // above the joint of the chest
    float Neck = 0.32f;          // above the joint of the chest
    float UpperArm = 0.30f, ForeArm = 0.28f;
    float Stand = 0.985f;  // height of the hips above the ankles, as a share of the stretched leg
    float Hunch = 0;       // how far the neck is ahead of the chest
    float Head = 1.1f;     // size of the head and of all that it wears
};

// The parts and points that every figure on two legs has, and the clips made from poses.
class Body {
  public:
    enum Side { Right, Left };

    Body(Model& model, const Build& build);

    void Dress(const std::string& part, const Shape& solid);
    // Adds the solid to the part of the right side, and its reflection to that of the left side.
    void DressBoth(const std::string& part, const Shape& solid);
    int Hang(const std::string& name, const std::string& parent, glm::vec3 at, const Shape& solid,
             Sway::Hanging how, float turn = 0);
    // A piece of a skirt that hangs from the hips at `at` and gives way to the legs.
    int Skirt(const std::string& name, float facing, glm::vec3 at, const Shape& solid, float slope,
              float margin = 0.1f, bool toKnee = false);
    int Part(const std::string& name) const;

    Clip Make(const std::string& name, const Keys<BodyPose>& keys, bool loops = false) const;
    Clip Make(const std::string& name, float length, bool loops,
              const std::function<BodyPose(float)>& pose) const;
    Pose Solve(const BodyPose& pose) const;

    float HipHeight() const { return (_build.Thigh + _build.Shin) * _build.Stand + _build.Ankle; }
    const Build& Measures() const { return _build; }

    // Called at the end of Solve, to place parts that a BodyPose does not describe, such as a bow's string.
    std::function<void(Pose& pose, const BodyPose& from)> Finish;

  private:
    // Lifts a fallen figure so that its body lies on the ground, and not in it.
    void KeepAboveGround(Pose& pose) const;

    Model& _model;
    Build _build;
    Sway _sway;
    int _hips = 0, _waist = 0, _chest = 0, _head = 0;
    int _upperArm[2] = {}, _foreArm[2] = {}, _hand[2] = {};
    int _thigh[2] = {}, _shin[2] = {}, _foot[2] = {};
};
