#pragma once
#include "battle/figures/effects/BaseEffectOngoing.h"
#include "engine/data/OrderedMap.h"

class GameHero;

// Shows on a hero what the cards in play do to him.
class GameUnitEffectManager : public engine::Component {
  public:
    using Callback = std::function<void()>;

    void Init(GameHero& hero);
    // Updates the shown effects at the end of the frame, or once the board is loaded.
    void Refresh() { _refresh = true; }
    // Lets the effect of a card react; calls back at once if none is shown.
    void TriggerEffectFromCard(const ServerCard& card, std::string_view type, Callback done);

    void OnLateFrame() override;

  private:
    using WantedEffects = engine::OrderedMap<std::string, std::shared_ptr<ServerCard>>;

    void Rebuild();
    WantedEffects Wanted() const;

    engine::Ref<GameHero> _hero{};
    engine::OrderedMap<std::string, engine::Ref<BaseEffectOngoing>> _currentEffects{};
    bool _refresh = false;
};
