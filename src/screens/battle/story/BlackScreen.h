#pragma once
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <string>

class UIFader;
namespace engine {
class Label;
}

// Hides the board behind black, with or without a line of the story. Its object is active while the screen is
// darkened at all.
class BlackScreen : public GUIElement {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<BlackScreen> Instance;

    engine::Ref<UIFader> FaderMain{};
    engine::Ref<engine::Label> Text{};

    // `seconds`: game time from the start of the fade; a tap ends it sooner. Then the black fades away, and
    // `callback` is called. Below 0: `callback` is called once all is black, and the black stays until it is
    // hidden.
    void Show(float seconds, const std::string& text, Callback callback);
    void ShowInstant();
    void Hide() override;
    void Click();

    void DoAwake() override;
    void OnDisabled() override;

  private:
    engine::Routine Hold(float seconds);
    void NextUpdate();
    void AllowSkip(bool allowed);
    void CallBack();

    Callback _callback{};
    bool _canSkip = false;
    bool _leaves = false;
    engine::RoutineHandle _hold{};
};
