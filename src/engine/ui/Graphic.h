#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/RectTransform.h"
#include "engine/ui/Canvas.h"

#include <memory>
#include <optional>

namespace engine {

class Material;
class QuadMesh;

// Something that a widget shows. Its colour is its own; a second one, the tint, is laid over it by buttons
// and cross-fades, and both can be read apart.
class Graphic : public Component {
  public:
    Graphic();
    bool TakesTouches = true;

    engine::Color Color() const { return _color; }
    void SetColor(engine::Color color);
    float Alpha() const { return _color.A; }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    engine::Color Tint() const { return _tint; }
    void SetTint(engine::Color tint);
    void FadeTint(engine::Color tint, float seconds);  // in real time, alpha included

    // Drawn instead of the alpha that colour and tint give; the groups above still count.
    void OverrideAlpha(std::optional<float> alpha);

    const std::shared_ptr<engine::Material>& Material() const { return _material; }
    void SetMaterial(std::shared_ptr<engine::Material> material);

    // Fills in its quads, in its own rectangle's space, in white: colour, tint and groups are laid over them
    // later.
    virtual void Build(QuadMesh& mesh) = 0;
    ~Graphic() override;
    virtual Rect Reach() const;  // around all that it draws
    virtual bool IsHit(glm::vec3 world) const;

    void MarkDirty();  // what it shows has changed
    void OnEnabled() override { MarkLooks(); }
    void OnDisabled() override { MarkLooks(); }
    void OnMoved() override { MarkLooks(); }
    void OnFieldsWritten() override { MarkDirty(); }

    engine::Color DrawnColor() const;  // without the groups above

  private:
    friend class Canvas;
    void MarkLooks();  // only colour or place

    Ref<Canvas> _canvas{};
    engine::Color _color{}, _tint{};
    std::optional<float> _alphaOverride{};
    std::shared_ptr<engine::Material> _material{};
    bool _dirty = true;
    Rect _builtPlace{};  // about its pivot
    std::unique_ptr<QuadMesh> _mesh;
};

// Colour, opacity and use of everything here and below.
class CanvasGroup : public Component {
  public:
    CanvasGroup();
    engine::Color Color() const { return _color; }
    void SetColor(engine::Color color);
    float Alpha() const { return _color.A; }
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    bool TakesTouches() const { return _takesTouches; }
    void SetTakesTouches(bool takes);  // false: nothing below is hit

    void OnEnabled() override { TellSwitched(); }
    void OnDisabled() override { TellSwitched(); }

  private:
    void TellCanvas();
    void TellControls();
    void TellSwitched();
    engine::Color _color{};
    bool _interactable = true, _takesTouches = true;
};

}  // namespace engine
