/*
 * A component that installs itself as the GameView when it is created and clears that place when
 * it is destroyed. Between the two, code that knows only GameView reaches the screens through
 * these overrides.
 */
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "state/upward/GameView.h"

class PopupAnimText;

// Opens screens and boxes for the code of the player's records, which does not know the screens.
class ShownGameView : public engine::Component, public GameView {
  public:
    // Copied for each quest popup and not played itself; if it is not set, ShowQuestCompleted
    // shows nothing.
    engine::Ref<PopupAnimText> QuestPopup{};  // a template

    void OnCreated() override { GameView::Use(this); }
    void OnStarted() override;
    void OnDestroyed() override { GameView::Use(nullptr); }

    int32_t BattleOfPremiumOffer() override;
    void ShowMainMenu() override;
    void RegisterHelpTrigger(HelpTrigger trigger) override;
    void ShowNextHelp(const std::function<void()>& done) override;
    void ShowHelp(HelpTrigger trigger) override;
    void ShowQuestCompleted(const std::string& title, const std::string& text,
                            const std::function<void()>& done) override;
    bool IsQuestCompletedPlaying() override;
    void ShowAdOverlay(bool show) override;
    void TurnOver(const RecordList<ServerCard>& cards) override;
    void QueueCardFaces(const RecordList<ServerCard>& cards) override;
    void SetTapTiming(float seconds, float distanceSquared) override;
    void RefreshChatPanel() override;
    bool IsChatOpen() override;

  private:
    // Set by ShowQuestCompleted to the newest copy. IsQuestCompletedPlaying reads it to keep two
    // popups from overlapping.
    engine::Ref<PopupAnimText> _questPopup{};  // the popup that is playing
};
