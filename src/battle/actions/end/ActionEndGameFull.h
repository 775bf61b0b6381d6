#pragma once
#include "battle/actions/choices/PlayerChoice.h"
#include "battle/actions/end/BattleEnding.h"

// The end of a battle that brings rewards. The client claims them, shows them, and then tells the server that
// the player has seen them.
class ActionEndGameFull : public BattleEnding {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;

  protected:
    Banner DefeatBanner() const override;
    engine::Routine SummarySequence() override;
    void ContinueToNextLevel() override;

  private:
    void ContinueToModifyParty();
    void ClaimLoot();
    void RetryClaimLoot();
    void RewardsReceived(const engine::Json& claim);
    // `isUnknown`: no answer came, so the server may have given the player the rewards already.
    void RewardsReceivedError(bool isUnknown = false);
    void GameSummaryCompleted();

    int32_t _blockID = 0;
    std::string _phase{};  // "completed": the player has seen the rewards
    bool _testGame = false;
    bool _viewingHints = false;
    bool _modifiesParty = false;
    bool _claiming = false;  // the server has not answered the claim yet
    PlayerChoice _choice{*this};
};
