#pragma once
#include "screens/battle/story/DialogueBaseInterface.h"

// Where to go next; straight on, if the player names nothing else.
class DialogueNextLevelInterface : public DialogueBaseInterface {
  public:
    static engine::Ref<DialogueNextLevelInterface> Instance;

    void Show(const engine::Json& options, Choice choiceCallback);
    void ClickDefault();
    void DoAwake() override;
};
