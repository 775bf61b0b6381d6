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
    // The material as it is, perhaps shared; none where there is none.
    const Material* SharedMaterial(int part = 0) const;
    void SetMaterial(std::shared_ptr<Material> material, int part = 0);
    // To write to: makes the own copy.
    Material& OwnMaterial(int part = 0);
    // A value on all own materials, such as "_Brightness". Does nothing where no shader knows it.
    void SetValue(std::string_view name, glm::vec4 value);
    void SetValue(std::string_view name, float value) { SetValue(name, glm::vec4(value)); }

    virtual engine::Bounds Bounds() const = 0;  // in the world

    void OnEnabled() override { EnterStage(); }
    void OnDisabled() override { LeaveStage(); }
    void OnFieldsWritten() override;
    void Draw(DrawList& list) final;

    std::vector<std::shared_ptr<Material>> Materials{};
    int Order = 0;               // among transparent things of one sorting layer: later ones lie above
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
