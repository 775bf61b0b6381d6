#pragma once
#include "engine/data/Json.h"
#include "screens/battle/story/ButtonBubble.h"
#include "screens/battle/story/DialogueQuestion.h"

#include <vector>

namespace engine {
class Label;
}

// Marks the people on the board to whom the player may talk and the things that he may look at, until he is
// done.
class DialogueInitiateInterface : public DialogueQuestion {
  public:
    static engine::Ref<DialogueInitiateInterface> Instance;

    engine::Ref<ButtonBubble> BubbleTemplate{};
    engine::Ref<engine::Object> ChoiceContainer{};
    engine::Ref<engine::Label> DoneLabel{};

    void Show(const engine::Json& options, Choice choiceCallback);
    void ClickDone() { ClickOption(_doneOption); }

    void DoAwake() override;

  private:
    engine::Object& Answers() const override { return *ChoiceContainer; }
    void AddBubble(engine::Object& target, ButtonBubble::BubbleType type, const engine::Json& option);

    int32_t _doneOption = -1;
};
