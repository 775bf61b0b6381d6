#pragma once
#include "engine/core/Counted.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Material;
class Mesh;

struct ModelNode {
    std::string Name{};
    int Parent = -1;  // place of the parent in the list, always before the node's own; -1: none
    glm::vec3 Position{0};
    glm::quat Rotation{1, 0, 0, 0};
    glm::vec3 Scale{1};
    std::shared_ptr<engine::Mesh> Mesh{};
    std::vector<std::shared_ptr<Material>> Materials{};  // one for each part of the mesh
    int Skin = -1;
};

enum class TrackKind { Position, Rotation, Scale };

// The movement of one node in a clip. Rotations are quaternions as x, y, z, w.
struct ModelTrack {
    int Node = 0;
    TrackKind Kind = TrackKind::Position;
    bool Steps = false;  // holds each key instead of moving to the next
    std::vector<float> Times{};
    std::vector<glm::vec4> Values{};

    glm::vec4 At(float time) const;
};

struct ModelClip {
    std::string Name{};
    float Length = 0;
    std::vector<ModelTrack> Tracks{};
    // Values that the model's maker gave the clip: "length" (seconds), "strike" (seconds until the blow
    // lands), "stride" (units a second), "loops" (1: yes).
    std::map<std::string, float, std::less<>> Notes{};

    float Note(std::string_view name, float otherwise = 0) const;
};

struct ModelSkin {
    std::vector<int> Joints{};  // indices of the model's nodes
    std::vector<glm::mat4> Inverse{};
};

// A glTF 2.0 file in our space: left-handed, y up, z forward.
class Model : public Counted<Model> {
  public:
    // The asset <name>.glb, read once and shared. A box and a line in the log if the file is missing or
    // damaged.
    static std::shared_ptr<Model> Load(std::string_view name);
    // From the bytes of a .glb; none if they are no model.
    static std::shared_ptr<Model> Decode(std::string_view bytes, std::string_view name);
    // Makes a model known under a name, so that files can use it.
    static void Name(std::string_view name, std::shared_ptr<Model> model);

    int Find(std::string_view node) const;  // -1: none
    const ModelClip* FindClip(std::string_view name) const;

    std::string Title{};
    std::vector<ModelNode> Nodes{};
    std::vector<ModelClip> Clips{};
    std::vector<ModelSkin> Skins{};
};

}  // namespace engine
