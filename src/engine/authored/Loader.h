#pragma once
#include "engine/authored/Node.h"
#include "engine/core/Object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The template assets/templates/<name>.xml: an object that is in no scene. Copy it. It is read once;
// ForgetUnusedAssets drops a template of a content bundle that no authored field refers to.
// `namedBy`: the element that names the template, where a missing file is reported.
Object& Template(std::string_view name, const Node* namedBy = nullptr);
// Makes a template that belongs to the caller, from a file that was read from assets/ or a content bundle.
std::unique_ptr<Object> MakeTemplate(const Node& file);
void DropTemplates();

// Replaces each <use> by its template, with the changes that the <use> makes to it.
Node Expand(const Node& element);

// Builds the objects of a scene or template outside of any scene: their components still wait for OnCreated.
std::vector<std::unique_ptr<Object>> Build(const Node& file);
// Builds the objects of a file in small steps, for loading in the background.
class Building {
  public:
    explicit Building(const Node& file);
    ~Building();
    // Reads one more field, with its picture or sound. False when all are read.
    bool Step();
    std::vector<std::unique_ptr<Object>> Finish();

  private:
    struct Work;
    std::unique_ptr<Work> _work;
};

}  // namespace engine
