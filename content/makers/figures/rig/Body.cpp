/*
 * Builds the skeleton of a two-legged figure in a Model and turns a BodyPose, which says where
 * hips, hands and feet are, into a turn for each joint. Solve sets the trunk, then finds the bend
 * of each arm and leg with Bones::Reach, and hands the pose to Finish if one is set. Make solves
 * every frame, lifts the trunk out of the ground and settles the sway over the whole clip. Hang
 * and Skirt register pieces with that sway, so they belong before Make.
 */
#include "figures/rig/Body.h"

#include "figures/rig/Bones.h"

#include <cmath>
#include <stdexcept>

using glm::vec3;

Body::Body(Model& model, const Build& b) : _model(model), _build(b) {
    _hips = model.Add("Hips", -1, vec3(0, HipHeight(), 0));
    _waist = model.Add("Waist", _hips, vec3(0, 0.04f, 0));
    _chest = model.Add("Chest", _waist, vec3(0, b.Waist, 0));
    _head = model.Add("Head", _chest, vec3(0, b.Neck, b.Hunch));
    model.Parts[size_t(_head)].Rest.Size = vec3(b.Head);
    model.Add("RangeTarget", _chest, vec3(0, b.ShoulderRise * 0.5f, 0));
    // The point for speech bubbles does not move with the figure.
    model.Add("Speech", -1, vec3(0, HipHeight() + b.Waist + b.Neck + 0.66f * b.Head, 0));
    for (int side : {Right, Left}) {
        float x = side == Right ? 1 : -1;
        std::string end = side == Right ? "Right" : "Left";
        _upperArm[side] = model.Add("UpperArm" + end, _chest, vec3(x * b.Shoulders, b.ShoulderRise, 0));
        _foreArm[side] = model.Add("ForeArm" + end, _upperArm[side], vec3(0, -b.UpperArm, 0));
        _hand[side] = model.Add("Hand" + end, _foreArm[side], vec3(0, -b.ForeArm, 0));
        _thigh[side] = model.Add("Thigh" + end, _hips, vec3(x * b.HipWidth, 0, 0));
        _shin[side] = model.Add("Shin" + end, _thigh[side], vec3(0, -b.Thigh, 0));
        _foot[side] = model.Add("Foot" + end, _shin[side], vec3(0, -b.Shin, 0));
        // The arms are held off the body while light is painted: otherwise the body would be dark where they
        // hang.
        model.Parts[size_t(_upperArm[side])].Rest.Turn = Turns(vec3(0, 0, x * 42));
        // Solve replaces the turns of upper arms and thighs, so these rest turns do not tilt the
        // limbs of a solved pose.
        model.Parts[size_t(_thigh[side])].Rest.Turn = Turns(vec3(0, 0, x * 9));
    }
}

// Throws on an unknown name, so callers can use the result as an index without a test of their
// own.
int Body::Part(const std::string& name) const {
    int part = _model.Find(name);
    if (part < 0) throw std::runtime_error(_model.Name + " has no part " + name);
    return part;
}

void Body::Dress(const std::string& part, const Shape& solid) {
    _model.Parts[size_t(Part(part))].Solid.Add(solid);
}

void Body::DressBoth(const std::string& part, const Shape& solid) {
    Dress(part + "Right", solid);
    Dress(part + "Left", solid.Mirrored());
}

int Body::Hang(const std::string& name, const std::string& parent, vec3 at, const Shape& solid,
               Sway::Hanging how, float turn) {
    // Any Part that the caller put in `how` is overwritten, and it has to be set before the sway
    // is given `how`.
    how.Part = _model.Add(name, Part(parent), at, solid);
    _model.Parts[size_t(how.Part)].Rest.Turn = Turns(vec3(turn, 0, 0));
    _sway.Add(how);
    return how.Part;
}

int Body::Skirt(const std::string& name, float facing, vec3 at, const Shape& solid, float slope, float margin,
                bool toKnee) {
    Sway::Panel panel;
    panel.Part = _model.Add(name, _hips, at, solid);
    panel.Facing = facing;
    panel.Slope = slope;
    panel.Margin = margin;
    for (int side : {Right, Left}) {
        panel.Knees[side] = _shin[side];
        panel.Ankles[side] = toKnee ? -1 : _foot[side];
    }
    // The tilt comes first and the facing second. With a slope of 20 the lower edge swings out
    // towards +z at facing 0, and towards +x at facing 90.
    _model.Parts[size_t(panel.Part)].Rest.Turn = Turns(vec3(-slope, facing, 0));
    _sway.Add(panel);
    return panel.Part;
}

Pose Body::Solve(const BodyPose& p) const {
    Pose pose = _model.RestPose();
    auto turn = [&](int part) -> glm::quat& { return pose[size_t(part)].Turn; };
    // Pose lengths suit the default build, whose leg is 0.46 + 0.42 = 0.88 and whose arm is 0.30 +
    // 0.28 = 0.58, so both factors are 1 there. A leg of 0.44 halves the offsets of hips and feet.
    float leg = (_build.Thigh + _build.Shin) / 0.88f, arm = (_build.UpperArm + _build.ForeArm) / 0.58f;

    vec3 hips = vec3(0, HipHeight(), 0) + p.Hips * leg;
    glm::quat hipsTurn = Turns(p.HipsTurn);
    pose[size_t(_hips)].At = hips;
    turn(_hips) = hipsTurn;
    turn(_waist) = Turns(p.Waist);
    turn(_chest) = Turns(p.Chest);
    turn(_head) = Turns(p.Head);

    for (int side : {Right, Left}) {
        float x = side == Right ? 1 : -1;
        vec3 mirror(x, 1, 1);
        // The arm is solved in the frame of the chest.
        const BodyPose::Hand& hand = side == Right ? p.Right : p.Left;
        float out = glm::radians(hand.Elbow);
        // At Elbow 0 the elbow points back and down; at 90 it points out to the side and down.
        vec3 elbow(x * std::sin(out), -0.45f, -std::cos(out));
        Bones armLimb =
            Bones::Reach(vec3(0), hand.Reach * mirror * arm, _build.UpperArm, _build.ForeArm, elbow, false);
        turn(_upperArm[side]) = armLimb.Upper;
        turn(_foreArm[side]) = glm::inverse(armLimb.Upper) * armLimb.Lower;
        glm::quat grip = Facing(hand.Aim * mirror, hand.Knuckles * mirror);
        // The grip is given in the frame of the chest, so the turn of the forearm is taken out.
        // Slack then blends towards no turn at all, and the clamp keeps blended keys from going
        // past either end.
        turn(_hand[side]) = glm::slerp(glm::inverse(armLimb.Lower) * grip, glm::quat(1, 0, 0, 0),
                                       glm::clamp(hand.Slack, 0.0f, 1.0f));

        // The leg is solved in the frame of the figure; the foot rolls over its ball or its heel.
        const BodyPose::Foot& foot = side == Right ? p.RightFoot : p.LeftFoot;
        glm::quat sole = Turns(vec3(foot.Heel, x * foot.Out, 0));
        glm::quat flat = Turns(vec3(0, x * foot.Out, 0));
        vec3 pivot(0, -_build.Ankle, foot.Heel > 0 ? 0.15f * leg : -0.05f * leg);
        // Adding flat * pivot and taking away sole * pivot keeps the pivot still while the foot
        // rolls. With Heel 30, Out 0, leg 1 and Ankle 0.10, the ankle rises by about 0.062 and
        // moves 0.070 forward; with Heel 0 the two cancel out.
        vec3 ankle =
            vec3(x * _build.HipWidth, _build.Ankle, 0) + foot.At * mirror * leg + flat * pivot - sole * pivot;
        vec3 from = hips + hipsTurn * vec3(x * _build.HipWidth, 0, 0);
        // The knee follows half of the turn of the hips, so it lies between where the hips face
        // and where the figure faces.
        vec3 knee = Turns(vec3(0, p.HipsTurn.y * 0.5f + x * (foot.Knee + foot.Out), 0)) * vec3(0, 0, 1);
        // The further the hips tilt forward or back, the more the knees bend towards where the hips face.
        knee = glm::normalize(
            glm::mix(knee, hipsTurn * vec3(x * 0.1f, 0, 1), std::min(std::abs(p.HipsTurn.x) / 60, 1.0f)));
        Bones legLimb = Bones::Reach(from, ankle, _build.Thigh, _build.Shin, knee, true);
        turn(_thigh[side]) = glm::inverse(hipsTurn) * legLimb.Upper;
        turn(_shin[side]) = glm::inverse(legLimb.Upper) * legLimb.Lower;
        turn(_foot[side]) = glm::inverse(legLimb.Lower) * sole;
    }
    // Runs last, so it may change any joint set above. Calling an empty std::function would throw,
    // hence the test.
    if (Finish) Finish(pose, p);
    return pose;
}

void Body::KeepAboveGround(Pose& pose) const {
    std::vector<glm::mat4> places = _model.Places(pose);
    float lowest = 0;
    for (int part : {_hips, _waist, _chest})
        for (const vec3& p : _model.Parts[size_t(part)].Solid.Points)
            lowest = std::min(lowest, (places[size_t(part)] * glm::vec4(p, 1)).y);
    pose[size_t(_hips)].At.y -= lowest;
}

Clip Body::Make(const std::string& name, const Keys<BodyPose>& keys, bool loops) const {
    return Make(name, keys.Length(), loops, [&](float time) { return keys.Sample(time); });
}

Clip Body::Make(const std::string& name, float length, bool loops,
                const std::function<BodyPose(float)>& pose) const {
    Clip clip;
    clip.Name = name;
    clip.Loops = loops;
    int frames = int(std::round(length * Clip::Rate));
    // Both ends are included, so 10 frames give 11 poses, the last one at `length` itself.
    for (int i = 0; i <= frames; ++i) {
        clip.Poses.push_back(Solve(pose(length * i / frames)));
        KeepAboveGround(clip.Poses.back());
    }
    _sway.Settle(_model, clip);
    return clip;
}
