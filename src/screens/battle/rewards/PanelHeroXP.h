#pragma once
#include "engine/core/Routine.h"
#include "foundation/records/JSONSerializable.h"
#include "screens/battle/rewards/RewardScreen.h"

#include <vector>

class HeroCounter;
class ModelDisplay;
class RewardXP;

// The experience that the player's heroes have won: each hero is shown, and his bar counts up. After a new
// level the player has to tap to go on.
class PanelHeroXP : public RewardScreen {
  public:
    using Part = engine::Ref<engine::Object>;

    // ---- set in the layout ----
    std::vector<engine::Ref<HeroCounter>> ModelDisplayPoints{};  // left, middle, right
    Part PopupTemplate{};                                        // for the text of a bonus
    Part BadgeNoDeath{}, LabelClickToContinue{};                 // parts of the summary screen
    float ModelScale = 1;
    float XPBadgeDelay = 1, XPDelayInitial = 0.5F, XPDelayBetween = 0.25F, HideTimer = 1.5F;  // seconds

    void Click();
    void Hide() override;

  protected:
    bool ShouldShow() override;
    void DoShow() override;

  private:
    ModelDisplay* ShowModel(const RewardXP& reward, engine::Object& place) const;
    engine::Routine ShowBonuses();
    void HeroXPFinished(const HeroCounter& hero);

    RecordList<RewardXP> _xpRewards{};
    size_t _heroesRunning = 0;
    bool _requireClickToContinue = false;
};
