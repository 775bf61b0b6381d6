#pragma once
#include "engine/authored/BringsParts.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Model;

// Makes an object for each node of a model, below the component's own object: with the node's name and place,
// and with a renderer if the node has a mesh. These objects exist as soon as the file that names the model is
// read, and a copy of the component's object has copies of them.
class ModelInstance : public Component, public BringsParts {
  public:
    // The object made for a node of the model. Null if there is no such node, or if the object was destroyed.
    Object* Part(int node) const;
    Object* Part(std::string_view name) const;

    void MakeParts() override;

    std::shared_ptr<engine::Model> Model{};
    bool Shadow = true;
    std::vector<Ref<Object>> Parts{};  // by node; made from the model unless the file gives them
};

// Adds an object to the scene, below `parent` if one is given. The object shows the model.
Object& AddModel(std::shared_ptr<Model> model, Object* parent = nullptr);

}  // namespace engine
