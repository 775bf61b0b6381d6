#pragma once
#include "engine/core/Color.h"
#include "engine/data/EnumNames.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

enum class Look { Normal, Highlighted, Pressed, Disabled };
ENUM_NAMES(Look, Normal, Highlighted, Pressed, Disabled)
// Tint: the target graphic takes the colour of the look. Animation: the animator plays the state that
// has the look's name. Pictures: the picture "button" becomes "button_pressed", and the graphics on it take
// the colour.
enum class LookMode { None, Tint, Animation, Pictures };
ENUM_NAMES(LookMode, None, Tint, Animation, Pictures)

struct ColorBlock {
    Color Normal{}, Highlighted{}, Pressed{}, Disabled{};
    float Multiplier = 1;
    float FadeTime = 0.1f;
    const Color& Of(Look look) const;

    static const ColorBlock& Standard();  // the colours of controls whose template sets none
    static void LoadStandard();           // reads styles/buttons.xml
};

// A widget that can be pressed: it becomes the selected object and shows the press. A control that is not
// interactable is still visible, with the look Disabled.
class Control : public Component, public HearsPress, public HearsEnter {
  public:
    LookMode Mode = LookMode::Tint;
    Ref<Graphic> TargetGraphic{};  // may be replaced at any time, also by one on another canvas

    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);
    bool IsInteractable() const;  // false also while a group above is not interactable

    const ColorBlock& Colors() const { return _colors; }
    void SetColors(const ColorBlock& colors);

    Look CurrentLook() const;
    void ShowLook(bool instant);  // shows CurrentLook()

    virtual void OnSelected() {}
    virtual void OnDeselected() {}

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override;
    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnPointerEnter(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;

  protected:
    // Shows the control with this look. A subclass may override it to show looks in its own way.
    virtual void ChangeLook(Look look, bool instant);

  private:
    bool _interactable = true;
    bool _pressed = false, _inside = false;
    ColorBlock _colors = ColorBlock::Standard();
};

class Button : public Control, public HearsClick {
  public:
    Event<> Click{};

    void OnEnabled() override;
    void OnDisabled() override;
    // Called for each click: raises Click if the button is switched on and interactable.
    void OnPointerClick(const PointerEvent& event) override;
    void Press();  // does the same as a click
};

class Slider : public Control, public HearsDrag {
  public:
    Ref<Object> Fill{};    // its right anchor follows the value
    Ref<Object> Handle{};  // stands at the value
    Event<float> Changed{};

    float Minimum() const { return _minimum; }
    float Maximum() const { return _maximum; }
    void SetRange(float minimum, float maximum);
    void SetMinimum(float minimum) { SetRange(minimum, _maximum); }
    void SetMaximum(float maximum) { SetRange(_minimum, maximum); }
    float Value() const { return _value; }
    void SetValue(float value);  // clamped to the range; raises Changed if the value changes
    bool WholeNumbers = false;

    void OnFieldsWritten() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

  private:
    void Follow(const PointerEvent& event);
    void Show();
    float _minimum = 0, _maximum = 1, _value = 0;
};

}  // namespace engine
