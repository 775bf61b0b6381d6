#pragma once
#include "gui/elements/GUIElement.h"

#include <functional>
#include <vector>

namespace engine {
class CanvasGroup;
}

// A question to the player. Only the first answer counts, and closing it removes all answers.
class DialogueQuestion : public GUIElement {
  public:
    using Choice = std::function<void(int32_t)>;

    // The hand, and other parts that are hidden during the question.
    std::vector<engine::Ref<engine::CanvasGroup>> InItsPlace{};

    void ClickOption(int32_t optionID);

    void OnHide() override;

  protected:
    void Open(Choice choiceCallback);
    virtual engine::Object& Answers() const = 0;  // the parent of the answers

  private:
    void Clear();
    void ShowWhatIsInItsPlace(bool show) const;

    Choice _choiceCallback{};
};
