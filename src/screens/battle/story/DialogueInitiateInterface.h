#pragma once
#include "engine/data/Json.h"
#include "screens/battle/story/ButtonBubble.h"
#include "screens/battle/story/DialogueQuestion.h"

#include <vector>

// Marks the people on the board to whom the player may talk and the things that he may look at, until he is
// done.
class DialogueInitiateInterface : public DialogueQuestion {
  public:
    static engine::Ref<DialogueInitiateInterface> Instance;

    engine::Ref<ButtonBubble> BubbleTemplate{};
    engine::Ref<engine::Object> ChoiceContainer{};

    void Show(const engine::Json& options, Choice choiceCallback);
    void ClickDone() { ClickOption(_doneOption); }

    void DoAwake() override;

  private:
    engine::Object& Answers() const override { return *ChoiceContainer; }
    void AddBubble(engine::Object& target, ButtonBubble::BubbleType type, const engine::Json& option);
    static void BringIntoView(const std::vector<glm::vec3>& points);

    int32_t _doneOption = -1;
};
