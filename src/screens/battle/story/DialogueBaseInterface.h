#pragma once
#include "engine/data/Json.h"
#include "gui/elements/GUIElement.h"
#include "screens/battle/story/DialogueChoice.h"

#include <functional>

class UIFader;

// A question with its answers one below the other. However it closes, it leaves nothing behind.
class DialogueBaseInterface : public GUIElement {
  public:
    using Choice = std::function<void(int32_t)>;

    engine::Ref<DialogueChoice> ChoiceTemplate{};
    engine::Ref<UIFader> ChoiceContainer{};

    void ClickOption(int32_t optionID);
    // Whether the player has what the server asks for: "GLD:>=:40", "GMS:<:5", "CRD1203:=:0".
    static bool ReEvaluateOption(const engine::Json& conditions);

    void OnHide() override { Clear(); }
    void OnDisabled() override;

  protected:
    void Open(Choice choiceCallback);
    // `forcedOption`: the only one to choose, unless it is below 0. `skipOption` gets no button.
    void CreateOptions(const engine::Json& options, int32_t forcedOption, int32_t skipOption);

  private:
    void FinalCreateOptions();
    void Clear();

    Choice _choiceCallback{};
};
