/*
 * Bends a mesh to follow its joints. Shown calls Pose, which blends each vertex from the matrices
 * of up to four joints and writes the result, in world space, to a mesh of its own; the shared
 * Mesh is only read. Drawing and ray casts in MeshRenderer then use the posed mesh like any other.
 */
#include "engine/scene/SkinnedMeshRenderer.h"

#include "engine/authored/Registry.h"
#include "engine/render/Model.h"

#include <glm/geometric.hpp>

namespace engine {

// Vertices are moved here and not by the graphics card: figures have few, and every device does it alike.
void SkinnedMeshRenderer::Pose() {
    const ModelSkin* skin = nullptr;
    if (Model && Skin >= 0 && static_cast<size_t>(Skin) < Model->Skins.size())
        skin = &Model->Skins[static_cast<size_t>(Skin)];
    std::vector<glm::mat4> pose;
    for (size_t i = 0; i < Joints.size(); ++i) {
        // A joint whose object is gone follows the renderer's own object instead, so the numbering
        // of the others holds.
        const glm::mat4 joint = Joints[i] ? Joints[i]->Transform().Matrix() : Host().Transform().Matrix();
        // Read from right to left: the inverse takes a vertex from the mesh into the joint's
        // space, and the joint takes it into the world.
        pose.push_back(skin && i < skin->Inverse.size() ? joint * skin->Inverse[i] : joint);
    }
    // If no joint has moved since the last call, the posed vertices still hold.
    if (_posed && _posedFrom == Mesh.get() && pose == _pose) return;
    // Corners and parts do not change with the pose, so they are copied only for a new source
    // mesh.
    if (!_posed || _posedFrom != Mesh.get()) {
        _posed = std::make_shared<engine::Mesh>();
        _posed->Vertices = Mesh->Vertices;
        _posed->Corners = Mesh->Corners;
        _posed->Parts = Mesh->Parts;
        _posedFrom = Mesh.get();
    }
    _pose = std::move(pose);
    for (size_t i = 0; i < Mesh->Vertices.size(); ++i) {
        const MeshVertex& from = Mesh->Vertices[i];
        const MeshWeights& weights = Mesh->Weights[i];
        glm::vec3 position(0), normal(0);
        for (size_t j = 0; j < 4; ++j) {
            const float weight = weights.Weights[static_cast<int>(j)];
            if (weight <= 0 || weights.Joints[j] >= _pose.size()) continue;
            const glm::mat4& joint = _pose[weights.Joints[j]];
            // Weights of 0.75 and 0.25 on joints that put the vertex at x = 2 and x = 6 give 1.5 +
            // 1.5 = 3.
            position += weight * glm::vec3(joint * glm::vec4(from.Position, 1));
            normal += weight * (glm::mat3(joint) * from.Normal);
        }
        _posed->Vertices[i].Position = position;
        // Opposed joints can cancel a normal out, and a zero vector cannot be normalized; the
        // source normal is used then.
        _posed->Vertices[i].Normal = glm::dot(normal, normal) > 0 ? glm::normalize(normal) : from.Normal;
    }
    _posed->Changed();
}

MeshRenderer::Placed SkinnedMeshRenderer::Shown() {
    // Pose reads one set of weights for each vertex, so the counts must match. Otherwise the mesh
    // is shown stiff, at its object.
    if (!Mesh || Mesh->Weights.size() != Mesh->Vertices.size() || Joints.empty())
        return MeshRenderer::Shown();
    Pose();
    // Place stays the identity; the object's matrix would move the vertices twice.
    return {.Mesh = _posed.get()};  // the vertices are in world space
}

// Gives the box of the last pose without making a new one; before the first pose, that of the
// stiff mesh.
Bounds SkinnedMeshRenderer::Bounds() const { return _posed ? _posed->Bounds() : MeshRenderer::Bounds(); }

AUTHORED(SkinnedMeshRenderer, MeshRenderer, Model, Skin, Joints);

}  // namespace engine
