#pragma once
#include "screens/battle/story/DialogueBaseInterface.h"

// The choice of the next stage, with a button of its own for going straight on.
class DialogueNextLevelInterface : public DialogueBaseInterface {
  public:
    static engine::Ref<DialogueNextLevelInterface> Instance;

    void Show(const engine::Json& options, Choice choiceCallback);
    void ClickDefault();
    void DoAwake() override;
};
