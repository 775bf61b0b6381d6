/*
 * Builds the skeleton of a four-legged figure in a Model and turns poses of the body and paws into
 * joint turns. The constructor adds the parts and keeps their indices; Solve uses them to place
 * the body first, then bends the legs to reach the paws. Make solves one pose per frame and then
 * settles the pieces that Hang has gathered, so they must be hung before a clip is made.
 */
#include "figures/rig/Beast.h"

#include "figures/rig/Bones.h"

#include <cmath>
#include <functional>
#include <stdexcept>

using glm::vec3;

namespace {
// The order matches BeastPose::Paws: indices below 2 are front legs and odd ones are left, which
// the constructor and Solve both count on.
const char* const Legs[] = {"FrontRight", "FrontLeft", "HindRight", "HindLeft"};
}

Beast::Beast(Model& model, const Build& b) : _model(model), _build(b) {
    _hips = model.Add("Hips", -1, vec3(0, b.Height, -b.Length / 2));
    // Places are measured from the parent: with a Length of 0.62 the hips are at z -0.31, the
    // chest at 0 and the front legs at 0.31.
    _chest = model.Add("Chest", _hips, vec3(0, 0, b.Length * 0.5f));
    _neck = model.Add("Neck", _chest, b.Neck + vec3(0, 0, b.Length * 0.5f));
    _head = model.Add("Head", _neck, b.Head);
    _jaw = model.Add("Jaw", _head, vec3(0, -0.02f, 0.05f));
    model.Add("RangeTarget", _chest, vec3(0, 0, b.Length * 0.5f));
    model.Add("Speech", -1, vec3(0, b.Height + 0.9f, b.Length * 0.5f));
    for (int leg = 0; leg < 4; ++leg) {
        bool front = leg < 2;
        float x = (leg % 2 ? -1 : 1) * b.Width;
        _upper[leg] = model.Add(std::string("Upper") + Legs[leg], front ? _chest : _hips,
                                vec3(x, -0.06f, front ? b.Length * 0.5f : 0));
        _lower[leg] = model.Add(std::string("Lower") + Legs[leg], _upper[leg],
                                vec3(0, -(front ? b.FrontUpper : b.HindUpper), 0));
        _paw[leg] = model.Add(std::string("Paw") + Legs[leg], _lower[leg],
                              vec3(0, -(front ? b.FrontLower : b.HindLower), 0));
    }
}

void Beast::Dress(const std::string& part, const Shape& solid) {
    int index = _model.Find(part);
    if (index < 0) throw std::runtime_error(_model.Name + " has no part " + part);
    _model.Parts[size_t(index)].Solid.Add(solid);
}

void Beast::DressBoth(const std::string& part, const Shape& solid) {
    Dress(part + "Right", solid);
    Dress(part + "Left", solid.Mirrored());
}

int Beast::Hang(const std::string& name, const std::string& parent, vec3 at, const Shape& solid,
                Sway::Hanging how, float turn) {
    how.Part = _model.Add(name, _model.Find(parent), at, solid);
    _model.Parts[size_t(how.Part)].Rest.Turn = Turns(vec3(turn, 0, 0));
    _sway.Add(how);
    return how.Part;
}

Pose Beast::Solve(const BeastPose& p) const {
    Pose pose = _model.RestPose();
    auto turn = [&](int part) -> glm::quat& { return pose[size_t(part)].Turn; };
    vec3 rest(0, _build.Height, -_build.Length / 2);
    pose[size_t(_hips)].At = rest + p.Hips;
    turn(_hips) = Turns(p.HipsTurn);
    turn(_chest) = Turns(p.Chest);
    turn(_neck) = Turns(p.Neck);
    turn(_head) = Turns(p.Head);
    turn(_jaw) = Turns(vec3(p.Jaw, 0, 0));
    // Worked out after the body is turned, since the legs start from wherever the hips and chest
    // have carried their joints.
    std::vector<glm::mat4> places = _model.Places(pose);
    for (int leg = 0; leg < 4; ++leg) {
        bool front = leg < 2;
        float x = leg % 2 ? -1 : 1, rise = front ? _build.FrontPaw : _build.HindPaw;
        int parent = front ? _chest : _hips;
        // Must equal the offset of the upper leg in the constructor, or the leg would be solved
        // from a point where it does not start.
        vec3 joint(x * _build.Width, -0.06f, front ? _build.Length * 0.5f : 0);
        vec3 from = vec3(places[size_t(parent)] * glm::vec4(joint, 1));
        vec3 ground(x * _build.Width, 0,
                    front ? _build.Length * 0.5f + 0.02f : -_build.Length * 0.5f + 0.02f);
        const BeastPose::Paw& paw = p.Paws[leg];
        glm::quat sole = Turns(vec3(paw.Heel, 0, 0));
        // The rise turns with the sole, so a lifted heel swings the ankle about the point on the
        // ground. With Heel 0 and the default build, a hind ankle is 0.22 above that point and
        // 0.10 behind it.
        vec3 ankle = ground + paw.At * vec3(x, 1, 1) + sole * vec3(0, rise, front ? 0.0f : -0.10f);
        glm::quat parentTurn = glm::normalize(glm::quat_cast(glm::mat3(places[size_t(parent)])));
        Bones limb = Bones::Reach(from, ankle, front ? _build.FrontUpper : _build.HindUpper,
                                  front ? _build.FrontLower : _build.HindLower,
                                  parentTurn * vec3(x * 0.12f, 0, front ? -1 : 1), !front);
        // Reach gives turns in the space of the figure, so each joint has the turn of its parent
        // taken out.
        turn(_upper[leg]) = glm::inverse(parentTurn) * limb.Upper;
        turn(_lower[leg]) = glm::inverse(limb.Upper) * limb.Lower;
        turn(_paw[leg]) = glm::inverse(limb.Lower) * sole;
    }
    return pose;
}

Clip Beast::Make(const std::string& name, const Keys<BeastPose>& keys, bool loops) const {
    return Make(name, keys.Length(), loops, [&](float time) { return keys.Sample(time); });
}

Clip Beast::Make(const std::string& name, float length, bool loops,
                 const std::function<BeastPose(float)>& pose) const {
    Clip clip;
    clip.Name = name;
    clip.Loops = loops;
    int frames = int(std::round(length * Clip::Rate));
    std::vector<float> lifts;
    for (int i = 0; i <= frames; ++i) {
        BeastPose p = pose(length * i / frames);
        lifts.push_back(p.Tail);
        clip.Poses.push_back(Solve(p));
    }
    _sway.Settle(_model, clip);
    int tail = _model.Find("Tail");
    for (int i = 0; tail >= 0 && i <= frames; ++i) {
        // Solve leaves p.Tail aside, so the lift is added here, after the sway has settled.
        // Multiplying from the left tilts the tail as a whole in its parent's frame. Without a
        // part named Tail the loop does not run.
        glm::quat& turn = clip.Poses[size_t(i)][size_t(tail)].Turn;
        turn = Turns(vec3(lifts[size_t(i)], 0, 0)) * turn;
    }
    return clip;
}
