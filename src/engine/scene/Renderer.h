#pragma once
#include "engine/core/Component.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Stage.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// What an object shows in the world. Materials are shared with other renderers until this one writes to a
// material: from then on it has its own copy.
class Renderer : public Component, public Drawable {
  public:
    // The material of a part, perhaps shared with other renderers; null if the part has none.
    const Material* SharedMaterial(int part = 0) const;
    void SetMaterial(std::shared_ptr<Material> material, int part = 0);
    // A material to write to: copies a shared one first.
    Material& OwnMaterial(int part = 0);
    // Sets a value such as "_Brightness" on all materials whose shaders know it, in copies of shared ones.
    void SetValue(std::string_view name, glm::vec4 value);
    void SetValue(std::string_view name, float value) { SetValue(name, glm::vec4(value)); }

    virtual engine::Bounds Bounds() const = 0;  // in the world

    void OnEnabled() override { EnterStage(); }
    void OnDisabled() override { LeaveStage(); }
    void OnFieldsWritten() override;
    void Draw(DrawList& list) final;

    std::vector<std::shared_ptr<Material>> Materials{};
    int Order = 0;               // in one sorting layer, transparent objects with a higher number lie above
    std::string SortingLayer{};  // "Background", "" or "Effects"

  protected:
    virtual void Show(DrawList& list) = 0;
    int SortingOrder() const;
    static engine::Bounds BoundsAt(const engine::Bounds& local, const glm::mat4& place);
    static bool MaySee(const DrawList& list, const engine::Bounds& local, const glm::mat4& place);

  private:
    mutable std::string _sortedAs{};
    mutable int _sorting = 0;
};

}  // namespace engine
