/*
 * Turns the nodes of a model into objects with renderers. MakeParts first makes all objects and
 * then the renderers, and keeps the objects in Parts at the index of their node, which is how
 * Part() and the joints of skins find them. AddModel builds such an instance outside the scene and
 * enters it when it is complete.
 */
#include "engine/scene/ModelInstance.h"

#include "engine/authored/Registry.h"
#include "engine/core/Prototype.h"
#include "engine/render/Mesh.h"
#include "engine/render/Model.h"
#include "engine/scene/SkinnedMeshRenderer.h"

namespace engine {

Object* ModelInstance::Part(int node) const {
    return node >= 0 && static_cast<size_t>(node) < Parts.size() ? Parts[static_cast<size_t>(node)].Get()
                                                                 : nullptr;
}

// Both overloads share the range check, so a negative number from Find ends as null.
Object* ModelInstance::Part(std::string_view name) const { return Model ? Part(Model->Find(name)) : nullptr; }

void ModelInstance::MakeParts() {
    // Parts that came from a file, a copy or an earlier call are kept, so nothing is made twice.
    if (!Model || !Parts.empty()) return;
    for (const ModelNode& node : Model->Nodes) {
        // The parent is looked up among the parts made so far, so a model must list each parent
        // before its children. Nodes with a negative parent hang below the component's own object.
        Object& parent = node.Parent < 0 ? Host() : *Parts[static_cast<size_t>(node.Parent)];
        Object& part = Prototype::New(node.Name, &parent, false);
        part.SetLayer(Host().Layer());
        part.Transform().SetLocalPosition(node.Position);
        part.Transform().SetLocalRotation(node.Rotation);
        part.Transform().SetLocalScale(node.Scale);
        Parts.emplace_back(part);
    }
    // A second pass, because a skin may name joints that come later in the list than the node that
    // wears it.
    for (size_t i = 0; i < Model->Nodes.size(); ++i) {
        const ModelNode& node = Model->Nodes[i];
        if (!node.Mesh) continue;
        MeshRenderer* renderer = nullptr;
        if (node.Skin >= 0) {
            auto& skinned = Parts[i]->Add<SkinnedMeshRenderer>();
            skinned.Model = Model;
            skinned.Skin = node.Skin;
            for (const int joint : Model->Skins[static_cast<size_t>(node.Skin)].Joints)
                skinned.Joints.push_back(Parts[static_cast<size_t>(joint)]);
            renderer = &skinned;
        } else {
            renderer = &Parts[i]->Add<MeshRenderer>();
        }
        renderer->Mesh = node.Mesh;
        renderer->Materials = node.Materials;
        renderer->Shadow = Shadow;
    }
}

Object& AddModel(std::shared_ptr<Model> model, Object* parent) {
    // Owns the new object until Enter takes it over, so it is freed if a step in between throws.
    std::unique_ptr<Object> made(&Prototype::New(model->Title, nullptr, false));
    Object& object = *made;
    // Must come before MakeParts, which gives the parts the layer of this object.
    if (parent) object.SetLayer(parent->Layer());
    auto& instance = object.Add<ModelInstance>();
    instance.Model = std::move(model);
    instance.MakeParts();
    std::vector<std::unique_ptr<Object>> objects;
    objects.push_back(std::move(made));
    Prototype::Enter(std::move(objects), parent, false);
    return object;
}

AUTHORED(ModelInstance, Component, Model, Shadow, Parts);

}  // namespace engine
