#pragma once
#include "engine/authored/BringsParts.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Model;

// Makes a model's parts as objects below its own: each with its name and place, and a renderer where it has a
// mesh. They are there as soon as the file that names the model is read, and are copied like any other part.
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

// Adds an object that shows the model to the scene.
Object& AddModel(std::shared_ptr<Model> model, Object* parent = nullptr);

}  // namespace engine
