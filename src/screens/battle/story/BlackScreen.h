#pragma once
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <string>

class UIFader;
namespace engine {
class Label;
}

// Hides the board behind black, with a line of the story on it where there is one. Its object is active from
// the first shade of grey to the last.
class BlackScreen : public GUIElement {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<BlackScreen> Instance;

    engine::Ref<UIFader> FaderMain{};
    engine::Ref<engine::Label> Text{};

    // Seconds of game time from the first grey on; a tap ends them sooner. Then it goes, and calls. Below 0
    // it calls once all is black, and stays until it is hidden.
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
