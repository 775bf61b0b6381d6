#pragma once
#include "screens/battle/story/SpeechBubble.h"

#include <map>
#include <string>

// Lets the units on the board speak, each in its own kind of bubble. A new bubble removes
// all bubbles without a time limit.
class SpeechBubbleManager : public GUIElement {
  public:
    using Template = engine::Ref<SpeechBubble>;
    static engine::Ref<SpeechBubbleManager> Instance;

    Template BubbleDefault{}, BubbleDead{}, BubbleDemon{}, BubbleElf{}, BubbleElfSpell{}, BubbleFae{},
        BubbleMage{}, BubbleOrc{};

    void Show(engine::Object& target, const std::string& text, const std::string& type, float seconds,
              SpeechBubble::Callback timerCallback = {});
    void Clear(bool force);   // `force`: also bubbles whose time still runs
    bool IsSpeaking() const;  // whether any unit speaks
    bool IsSpeaking(const engine::Object& speaker) const;

    void DoAwake() override;
    void OnDisabled() override { Clear(true); }

  private:
    std::map<std::string, Template, std::less<>> _bubbles{};  // by the style that the server names
};
