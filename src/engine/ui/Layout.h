#pragma once
#include "engine/core/Component.h"
#include "engine/core/RectTransform.h"
#include "engine/data/EnumNames.h"

#include <optional>

namespace engine {

// The size that a widget asks of the group that places it. If several components of a widget ask, the largest
// size counts.
struct MeasuresItself {
    virtual ~MeasuresItself() = default;
    virtual float PreferredWidth() const = 0;
    virtual float PreferredHeight(float width) const = 0;
    virtual float MinimumWidth() const { return 0; }  // the least width, for a row that is too short
};

// Sets the sizes that a group gives this widget; those that are not set come from its other components. A
// preferred size may be negative: a widget that has shrunk to minus the group's spacing leaves no gap.
class LayoutElement : public Component {
  public:
    std::optional<float> MinWidth{}, MinHeight{}, PreferredWidth{}, PreferredHeight{}, FlexibleWidth{},
        FlexibleHeight{};
    bool Ignore = false;  // the group does not place this widget

    void SetPreferredWidth(float width);
    void SetPreferredHeight(float height);
    void SetMinHeight(float height);
    void OnFieldsWritten() override;
    void OnEnabled() override { OnFieldsWritten(); }
    void OnDisabled() override { OnFieldsWritten(); }
};

enum class Align { Start, Middle, End };
ENUM_NAMES(Align, Start, Middle, End)

// Places its active children in a row or a column, in the order of the tree. The children stay where they are
// while the group is off, and are placed again when it is switched on.
class LayoutGroup : public Component, public MeasuresItself {
  public:
    bool Vertical = false;
    float Left = 0, Right = 0, Top = 0, Bottom = 0;  // margins
    Align Across = Align::Start;                     // place of each child across the row or column
    Align Along = Align::Start;                      // place of all children together along the row or column
    bool SizesWidth = false;                         // sets the children's widths; false: they keep their own
    bool SizesHeight = false;
    bool FillsWidth = false;  // with SizesWidth: children fill a column, or share the width left in a row
    bool FillsHeight = false;
    bool Reverse = false;  // the last child comes first

    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing);
    void SetMargins(float left, float top);

    float PreferredWidth() const override;
    float PreferredHeight(float width) const override;
    float MinimumWidth() const override;

    void OnEnabled() override;
    void OnMoved() override;
    void OnChildrenChanged() override;
    void OnFieldsWritten() override;

    void Arrange();
    bool HasOtherSize() const;  // whether the size has changed since the last Arrange

  private:
    std::vector<Object*> Placed() const;
    float Gaps(size_t count) const;
    float AskedWidth(float (*ask)(const Object&)) const;
    std::vector<float> Widths(const std::vector<Object*>& placed, float whole) const;
    std::vector<float> Heights(const std::vector<Object*>& placed, const std::vector<float>& widths,
                               float whole) const;
    void ShareOut(const std::vector<Object*>& placed, std::vector<float>& lengths, float room) const;

    float _spacing = 0;
    bool _arranging = false;
    glm::vec2 _arrangedSize{-1, -1};
};

// Gives its widget the size that the widget's other components ask for.
class FitSize : public Component {
  public:
    bool Width = false;
    bool Height = true;

    void OnEnabled() override;
    void OnMoved() override;
    void OnChildrenChanged() override;

    void Fit();
    bool HasOtherSize() const;  // whether the size has changed since the last Fit

  private:
    glm::vec2 _fittedSize{-1, -1};
};

namespace Layout {

// The sizes that a widget asks of its group.
float PreferredWidth(const Object& widget);
float MinimumWidth(const Object& widget);
float PreferredHeight(const Object& widget, float width);
// To be called when a widget asks for another size or has another place among its siblings: its group
// arranges it again in the next layout step.
void MarkDirty(Object& widget);
void Now(Object& top);  // places everything here and below at once
void NowAll();
void Step();
void Clear();

}  // namespace Layout
}  // namespace engine
