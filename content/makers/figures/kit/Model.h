#pragma once

#include "figures/kit/Mesh.h"
#include "figures/kit/Shape.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <string>
#include <vector>

struct BakedLight;

struct Placement {
    glm::mat4 Matrix() const;

    glm::vec3 At{0};
    glm::quat Turn{1, 0, 0, 0};
    glm::vec3 Size{1};
};

using Pose = std::vector<Placement>;  // one for each part of a model

struct Clip {
    static constexpr int Rate = 30;  // poses a second

    std::string Name;
    bool Loops = false;
    float Strike = 0;  // seconds from the start to the moment the blow lands; 0: none
    float Stride = 0;  // world units a second that the feet cover
    std::vector<Pose> Poses;

    float Length() const { return float(Poses.size() - 1) / Rate; }
};

// Rigid parts in a tree, parents first, with the clips that move them. A part without a shape is a point.
struct Model {
    struct Part {
        std::string Name;
        int Parent = -1;
        Placement Rest;
        Shape Solid;
        Mesh Skin;
        bool Casts = true;  // darkens what is near it
    };

    int Add(std::string name, int parent, glm::vec3 at, Shape solid = {});
    int Find(const std::string& name) const;  // -1: none
    Pose RestPose() const;
    std::vector<glm::mat4> Places(const Pose& pose) const;
    size_t TriangleCount() const;
    const Clip* FindClip(const std::string& name) const;

    // Makes the meshes: removes hidden faces, bakes the light, and places each part as in the first pose of
    // the first clip.
    void Complete(const BakedLight& light);
    // The model's name, and a hash of its shapes, its clips and the light.
    std::string Digest(const BakedLight& light) const;

    std::string Name;
    bool Still = false;  // never moves, and is seen from above only
    std::vector<Part> Parts;
    std::vector<Clip> Clips;
};
