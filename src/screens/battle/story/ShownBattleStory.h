/*
 * Makes the battle story visible by implementing BattleStory as a component. It registers itself
 * when created and withdraws when destroyed, so code that goes through BattleStory needs no
 * knowledge of the widgets.
 */
#pragma once
#include "battle/board/BattleStory.h"
#include "engine/core/Component.h"

// Tells the story of a battle with the widgets of this folder.
class ShownBattleStory : public engine::Component, public BattleStory {
  public:
    void OnCreated() override { BattleStory::Use(this); }
    // The counterpart of Use, which was given a bare pointer to this component; that pointer must
    // not be used after destruction.
    void OnDestroyed() override { BattleStory::Forget(*this); }

    void ShowBubble(const Bubble& bubble) override;
    void ClearBubbles(bool force) override;
    bool IsSpeaking(const engine::Object& speaker) const override;
    void ShowTextBox(const std::string& text) override;
    void ClearTextBox() override;
    void ShowNote(const Note& note, Callback closed) override;
    void HideNote() override;
    void ShowTimer(const std::string& title, const std::string& text, float seconds) override;
    void HideTimer() override;

    void ShowBlack(float seconds, const std::string& text, Callback done) override;
    void ShowBlackInstant() override;
    void HideBlack() override;
    bool IsBlack() const override;

    // For all three kinds of question, `chosen` gets the id of the picked option and is called
    // once at most.
    void ShowDialogue(const std::string& lastText, const engine::Json& options, int32_t forcedOption,
                      Choice chosen) override;
    void ShowHeading(const std::string& heading) override;
    void ShowDialogueInitiate(const engine::Json& options, Choice chosen) override;
    void ShowDialogueNextLevel(const engine::Json& options, Choice chosen) override;
    void HideDialogue() override;
};
