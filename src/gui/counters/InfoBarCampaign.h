#pragma once
#include "gui/elements/GUIElement.h"
#include "state/upward/CurrencyBar.h"

class GUICounter;
class UIFader;

// The player's gold, gems and war tokens above the screens that want them.
class InfoBarCampaign : public GUIElement, public CurrencyBar {
  public:
    static engine::Ref<InfoBarCampaign> Instance;
    engine::Ref<GUICounter> GoldCounter{}, GemCounter{}, WarCounter{};

    // At once.
    void SetGold(int value);
    void SetGems(int value);
    void SetWarCoins(int value);
    // Counts there; hidden, it is set at once and silently.
    void UpdateGold(int value, bool sound);
    void UpdateGems(int value, bool sound);
    void UpdateWarCoins(int value, bool sound);
    // By an amount, from what it counts to already.
    void ModifyGold(int value, bool sound);
    void ModifyGems(int value, bool sound);
    void ModifyWarCoins(int value, bool sound);
    void UpdateCounters();  // to what the player's record says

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
    engine::Ref<UIFader> _fader{};
};
