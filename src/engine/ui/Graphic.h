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

// Something that a widget shows. It has a colour of its own. Buttons and cross-fades multiply this by a
// second colour, the tint.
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

    // Replaces the alpha of colour and tint. The alpha of the groups above still counts.
    void OverrideAlpha(std::optional<float> alpha);

    const std::shared_ptr<engine::Material>& Material() const { return _material; }
    void SetMaterial(std::shared_ptr<engine::Material> material);

    // Adds the quads of this graphic, in the space of its rectangle. The canvas multiplies their colours by
    // the tint, the groups' colours and the graphic's colour. Quads with a colour of their own take only the
    // alpha of the graphic's colour.
    virtual void Build(QuadMesh& mesh) = 0;
    ~Graphic() override;
    virtual Rect Reach() const;  // the rectangle around all that Build draws
    virtual bool IsHit(glm::vec3 world) const;

    void MarkDirty();  // has Build called again before the next drawing
    void OnEnabled() override { MarkLooks(); }
    void OnDisabled() override { MarkLooks(); }
    void OnMoved() override { MarkLooks(); }
    void OnFieldsWritten() override { MarkDirty(); }

    engine::Color DrawnColor() const;  // colour times tint, without the groups above

  private:
    friend class Canvas;
    void MarkLooks();  // has the canvas drawn again, without calling Build

    Ref<Canvas> _canvas{};
    engine::Color _color{}, _tint{};
    std::optional<float> _alphaOverride{};
    std::shared_ptr<engine::Material> _material{};
    bool _dirty = true;
    Rect _builtPlace{};  // the rectangle for which Build was last called
    std::unique_ptr<QuadMesh> _mesh;
};

// Multiplies the colours of all graphics here and below by its own colour, and sets whether the controls
// there can be used.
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
    void SetTakesTouches(bool takes);  // false: no graphic here or below is hit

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
