#pragma once
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "engine/core/Routine.h"

#include <optional>

namespace engine {
class Sound;
}
class GameConfig;

// A battle is over. The player sees how it went, and then its summary. Or he leaves without a summary, for
// the map or the next battle of the area: the action then does not complete, but is destroyed with the board.
class BattleEnding : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;

  protected:
    struct Banner {
        std::string Title{}, Text{};
        BattlePanel::ToastKind Kind = BattlePanel::ToastKind::Defeat;
    };
    virtual Banner DefeatBanner() const { return {"Defeat!", "Your forces lost to the enemy..."}; }
    virtual engine::Routine SummarySequence() = 0;
    virtual void LeaveArea();
    virtual void ContinueToNextLevel();

    // ---- the parts of an ending ----
    void EndGame();
    void ShowOutcome() const;  // shows nothing for a battle without a fight
    void ShowSummary(const engine::Json& claim, Callback completed);
    static void ShowBanner(const Banner& banner, std::shared_ptr<engine::Sound> GameConfig::*stinger);
    static void HideBanner();
    static void DimBoard();
    static constexpr float DimDelay = 0.2F, DimTime = 1.5F;

    bool _noCombat = false;
    std::optional<std::string> _customTitle{}, _customSubTitle{};
    std::vector<std::string> _tips{};

  private:
    void ReadCampaignChanges(const engine::Json& changes) const;

    std::optional<int32_t> _newTurn{};  // none: the turn does not change
    bool _skipToNext = false, _leaveArea = false;
    engine::RoutineHandle _sequence{};
    bool _owesSummary = false;
};
