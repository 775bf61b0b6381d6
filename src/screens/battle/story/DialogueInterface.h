#pragma once
#include "screens/battle/story/DialogueBaseInterface.h"

#include <string>

// A question that a unit on the board asks, with the player's answers.
class DialogueInterface : public DialogueBaseInterface {
  public:
    static engine::Ref<DialogueInterface> Instance;
    engine::Ref<engine::Label> LastTextLabel{};  // the question, in a frame of its own

    engine::Ref<engine::Label> HeadingLabel{};  // stands above a great decision; hidden when empty

    void Show(const std::string& lastText, const engine::Json& options, int32_t forcedOption,
              Choice choiceCallback);
    void SetHeading(const std::string& heading) const;  // call it while the question shows
    void DoAwake() override;
};
