#pragma once
#include "gui/elements/GUIElement.h"

#include <functional>

// A question to the player. The first answer counts, and however it closes, it leaves nothing behind.
class DialogueQuestion : public GUIElement {
  public:
    using Choice = std::function<void(int32_t)>;

    void ClickOption(int32_t optionID);

    void OnHide() override { Clear(); }

  protected:
    void Open(Choice choiceCallback);
    virtual engine::Object& Answers() const = 0;  // the place of what can be tapped

  private:
    void Clear();

    Choice _choiceCallback{};
};
