#pragma once
#include "gui/elements/GUIElement.h"
#include "state/upward/CurrencyBar.h"

class GUICounter;
class UIFader;

// The player's gold, gems and war tokens above the screens that want them: the amounts in his record, less
// the loot that a screen has still to count up.
class InfoBarCampaign : public GUIElement, public CurrencyBar {
  public:
    static engine::Ref<InfoBarCampaign> Instance;
    engine::Ref<GUICounter> GoldCounter{}, GemCounter{}, WarCounter{};

    // These three show the value without counting.
    void SetGold(int value);
    void SetGems(int value);
    void SetWarCoins(int value);
    // These three count up or down to the value. A hidden bar is set at once, without a sound.
    void UpdateGold(int value, bool sound);
    void UpdateGems(int value, bool sound);
    void UpdateWarCoins(int value, bool sound);
    // These three add an amount to the value, even during a count.
    void ModifyGold(int value, bool sound);
    void ModifyGems(int value, bool sound);
    void ModifyWarCoins(int value, bool sound);
    void UpdateCounters();  // count to the amounts in the record, less what is withheld
    // Loot is in the record before the player sees it. The screen that shows the loot withholds it here, and
    // then counts it part by part with CountLoot. Each Withhold replaces the one before: Withhold({}) shows
    // all that was never counted.
    void Withhold(const Amounts& loot);
    void CountLoot(const Amounts& part);

    void SetCurrencies(const Amounts& amounts) override;
    void AddCurrencies(const Amounts& amounts) override;
    void RefreshCurrencies() override { UpdateCounters(); }

    void Show();
    void Hide() override;
    void DoAwake() override;
    void OnEnabled() override;
    void OnDestroyed() override { CurrencyBar::Forget(*this); }

  private:
    void Update(GUICounter& counter, int value, bool sound);
    Amounts Balances() const;  // no amounts without a record of the player
    engine::Ref<UIFader> _fader{};
    Amounts _withheld{};
};
