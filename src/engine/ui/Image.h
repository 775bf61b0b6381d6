#pragma once
#include "engine/data/EnumNames.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

class Sprite;

enum class FillMode { None, Straight, Radial };
ENUM_NAMES(FillMode, None, Straight, Radial)
enum class FillFrom { Left, Right, Bottom, Top };
ENUM_NAMES(FillFrom, Left, Right, Bottom, Top)

// A picture in a rectangle: stretched, with borders that keep their size, or filled in part.
class Image : public Graphic, public MeasuresItself {
  public:
    FillMode Fill = FillMode::None;
    FillFrom From = FillFrom::Left;  // the edge, or the direction in which a radial fill begins
    bool Clockwise = true;
    bool KeepShape = false;  // fits into the rectangle instead of being stretched
    bool Mirrored = false;
    glm::vec4 Border{0};    // what keeps its size here: left, bottom, right, top; 0 for the picture's own
    float BorderScale = 1;  // factor for the drawn borders

    const std::shared_ptr<engine::Sprite>& Sprite() const { return _sprite; }
    void SetSprite(std::shared_ptr<engine::Sprite> sprite);  // none: a plain rectangle
    float FillAmount() const { return _fill; }
    void SetFillAmount(float amount);
    void SetNativeSize();

    void Build(QuadMesh& mesh) override;
    float PreferredWidth() const override;
    float PreferredHeight(float width) const override;
    float MinimumWidth() const override { return PreferredWidth(); }

  private:
    glm::vec4 Borders() const;
    glm::vec2 OwnSize() const;  // none for a picture that stretches between its borders
    void BuildRadial(QuadMesh& mesh, const Rect& place, glm::vec2 uvMin, glm::vec2 uvMax) const;
    void BuildSliced(QuadMesh& mesh, const Rect& place) const;

    std::shared_ptr<engine::Sprite> _sprite{};
    float _fill = 1;
};

// Takes touches and shows nothing.
class TouchArea : public Graphic {
  public:
    void Build(QuadMesh&) override {}
};

}  // namespace engine
