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
    FillFrom From = FillFrom::Left;  // edge or, for a radial fill, direction where the fill begins
    bool Clockwise = true;
    bool KeepShape = false;  // fits into the rectangle instead of being stretched
    bool Mirrored = false;
    glm::vec4 Border{0};  // widths of unstretched borders: left, bottom, right, top; all 0: the picture's own
    float BorderScale = 1;  // factor for the drawn borders

    const std::shared_ptr<engine::Sprite>& Sprite() const { return _sprite; }
    void SetSprite(std::shared_ptr<engine::Sprite> sprite);  // null: a plain rectangle
    float FillAmount() const { return _fill; }
    void SetFillAmount(float amount);
    void SetNativeSize();

    void Build(QuadMesh& mesh) override;
    float PreferredWidth() const override;
    float PreferredHeight(float width) const override;
    float MinimumWidth() const override { return PreferredWidth(); }

  private:
    glm::vec4 Borders() const;
    glm::vec2 OwnSize() const;  // 0 for a picture with borders, as it can have any size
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
