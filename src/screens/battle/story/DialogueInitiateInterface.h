#pragma once
#include "engine/data/Json.h"
#include "screens/battle/story/ButtonBubble.h"

#include <functional>
#include <vector>

// Marks on the board whom the player may talk to and what he may look at, until he is done.
class DialogueInitiateInterface : public GUIElement {
  public:
    using Choice = std::function<void(int32_t)>;
    static engine::Ref<DialogueInitiateInterface> Instance;

    engine::Ref<ButtonBubble> BubbleTemplate{};
    engine::Ref<engine::Object> ChoiceContainer{};

    void Show(const engine::Json& options, Choice choiceCallback);
    void ClickOption(int32_t optionID);
    void ClickDone() { ClickOption(_doneOption); }

    void DoAwake() override;
    void OnHide() override { Clear(); }
    void OnDisabled() override;

  private:
    void AddBubble(engine::Object& target, ButtonBubble::BubbleType type, const engine::Json& option);
    static void BringIntoView(const std::vector<glm::vec3>& points);
    void Clear();

    int32_t _doneOption = -1;
    Choice _choiceCallback{};
};
