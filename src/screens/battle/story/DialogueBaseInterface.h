#pragma once
#include "engine/data/Json.h"
#include "screens/battle/story/DialogueChoice.h"
#include "screens/battle/story/DialogueQuestion.h"

class UIFader;
namespace engine {
class CanvasGroup;
}

// The answers to a question, one below the other.
class DialogueBaseInterface : public DialogueQuestion {
  public:
    engine::Ref<DialogueChoice> ChoiceTemplate{};
    engine::Ref<UIFader> ChoiceContainer{};
    // Question and answers; transparent until the answers are laid out.
    engine::Ref<engine::CanvasGroup> Whole{};

    // Whether the player meets all conditions: on gold "GLD:>=:40", gems "GMS:<:5", or a card "CRD1203:=:0".
    static bool ReEvaluateOption(const engine::Json& conditions);

  protected:
    // `forcedOption`: the only one to choose, unless it is below 0. `skipOption` gets no button.
    void CreateOptions(const engine::Json& options, int32_t forcedOption, int32_t skipOption);

  private:
    engine::Object& Answers() const override;
    void FinalCreateOptions();
};
