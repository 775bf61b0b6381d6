#pragma once
#include "engine/core/Upward.h"
#include "state/codes/CardCodes.h"
#include "state/codes/HelpTrigger.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Json;
}

// What the records ask of the interface and of the battle, which lie above them. Without an implementation it
// does nothing. More is added here by the record that needs it.
class GameView : public engine::Upward<GameView> {
  public:
    struct Currencies {
        std::optional<int32_t> Gold{}, Gems{}, WarTokens{};
    };
    struct SelectedHero {
        int32_t HeroID = 0;
        HeroClass Class = HeroClass::None;
        int32_t PowerCost = 0;
    };

    virtual ~GameView() = default;

    // The currency bar: shows these amounts at once, counts by these, or reads the record again.
    virtual void SetCurrencies(const Currencies&) {}
    virtual void AddCurrencies(const Currencies&) {}
    virtual void RefreshCurrencies() {}

    // The battle.
    virtual void LoadBattle(const engine::Json& /*reply*/) {}
    virtual void LeaveBattle() {}
    virtual int32_t CurrentBattle() { return 0; }          // on the board; 0: none
    virtual int32_t BattleOfPremiumOffer() { return 0; }   // whose summary offers the premium account
    virtual bool BattleMayHurry() const { return false; }  // a board is shown, and no story on it
    virtual std::optional<SelectedHero> SelectedOwnHero() { return {}; }

    // Screens.
    virtual void ShowMainMenu() {}
    virtual void RegisterHelpTrigger(HelpTrigger) {}
    // Not while one is playing; `done` when it has played to its end.
    virtual void ShowQuestCompleted(const std::string& /*title*/, const std::string& /*text*/,
                                    const std::function<void()>& /*done*/) {}
    virtual bool IsQuestCompletedPlaying() { return false; }
    virtual void ShowAdOverlay(bool /*show*/) {}
    virtual void QueueCardFaces(const std::vector<std::string>& /*hashes*/) {}
    virtual void SetTapTiming(float /*seconds*/, float /*distanceSquared*/) {}
    virtual void RefreshChatPanel() {}
};
