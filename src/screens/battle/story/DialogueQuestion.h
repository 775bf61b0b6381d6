#pragma once
#include "gui/elements/GUIElement.h"

#include <functional>

// A question to the player. Only the first answer counts, and closing it removes all answers.
class DialogueQuestion : public GUIElement {
  public:
    using Choice = std::function<void(int32_t)>;

    void ClickOption(int32_t optionID);

    void OnHide() override { Clear(); }

  protected:
    void Open(Choice choiceCallback);
    virtual engine::Object& Answers() const = 0;  // the parent of the answers

  private:
    void Clear();

    Choice _choiceCallback{};
};
