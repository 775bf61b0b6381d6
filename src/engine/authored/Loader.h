#pragma once
#include "engine/authored/Node.h"
#include "engine/core/Object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The template assets/templates/<name>.xml: an object that is in no scene. Copy it. Read once, then kept.
// One of a content bundle goes with ForgetUnusedAssets once no authored field refers to it, and is read anew
// when it is named again.
// `namedBy` is an element that names it: the place of the mistake if there is no such file.
Object& Template(std::string_view name, const Node* namedBy = nullptr);
// The same from text that did not come from assets/, such as a content bundle.
std::unique_ptr<Object> MakeTemplate(const Node& file);
void DropTemplates();

// Puts templates into the places that use them: what is left are objects, widgets and components.
Node Expand(const Node& element);

// Builds the objects of a scene or template, outside of any scene and told nothing.
std::vector<std::unique_ptr<Object>> Build(const Node& file);
// The same bit by bit.
class Building {
  public:
    explicit Building(const Node& file);
    ~Building();
    // The fields of one more component, with their pictures and sounds. False when all are there.
    bool Step();
    std::vector<std::unique_ptr<Object>> Finish();

  private:
    struct Work;
    std::unique_ptr<Work> _work;
};

}  // namespace engine
