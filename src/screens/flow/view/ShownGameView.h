#pragma once
#include "engine/core/Component.h"
#include "state/upward/GameView.h"

// Shows on the screens what the player's records have to tell.
class ShownGameView : public engine::Component, public GameView {
  public:
    void OnCreated() override { GameView::Use(this); }
    void OnStarted() override;
    void OnDestroyed() override { GameView::Use(nullptr); }

    int32_t BattleOfPremiumOffer() override;
    void ShowMainMenu() override;
    void QueueCardFaces(const RecordList<ServerCard>& cards) override;
    void SetTapTiming(float seconds, float distanceSquared) override;
};
