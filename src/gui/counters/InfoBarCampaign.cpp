/*
 * Keeps three currency counters in step with the player's record. Balances takes the withheld loot
 * off the recorded amounts, and the results are either set at once or counted up to. A screen with
 * loot calls Withhold first and then CountLoot for each part, which lowers the withheld amount and
 * lets the counters rise. Other code can reach the bar through Instance or as the CurrencyBar in
 * use.
 */
#include "gui/counters/InfoBarCampaign.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/OneOnly.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/counters/GUICounter.h"
#include "gui/elements/UIFader.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(InfoBarCampaign, GUIElement, GoldCounter, GemCounter, WarCounter);

engine::Ref<InfoBarCampaign> InfoBarCampaign::Instance;

void InfoBarCampaign::DoAwake() {
    // An object that doesn't become the instance must not register as the currency bar either.
    if (!engine::BecomeInstance(*this)) return;
    CurrencyBar::Use(this);
    _fader = Host().Get<UIFader>();
}

void InfoBarCampaign::OnEnabled() {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    if (!campaign || !GoldCounter) return;
    engine::LogInfo("INFOBAR enabled gold=" + std::to_string(campaign->Gold) +
                    " gems=" + std::to_string(campaign->Gold2) + " war=" + std::to_string(campaign->GoldWar));
    // A bar that has just appeared shows the balances at once, without counting from old numbers.
    SetCurrencies(Balances());
}

void InfoBarCampaign::SetGold(int value) { GoldCounter->SetValue(value); }
void InfoBarCampaign::SetGems(int value) { GemCounter->SetValue(value); }
void InfoBarCampaign::SetWarCoins(int value) { WarCounter->SetValue(value); }

void InfoBarCampaign::Update(GUICounter& counter, int value, bool sound) {
    if (!Host().IsActiveInTree()) return counter.SetValue(value);
    const int change = counter.UpdateValue(value, 0);
    // UpdateValue returns 0 for an unchanged value and for a counter's first one, so neither makes
    // a sound.
    if (change != 0 && sound) SoundConfig::Play(&SoundConfig::PayCoinsSound);
}

void InfoBarCampaign::UpdateGold(int value, bool sound) { Update(*GoldCounter, value, sound); }
void InfoBarCampaign::UpdateGems(int value, bool sound) { Update(*GemCounter, value, sound); }
void InfoBarCampaign::UpdateWarCoins(int value, bool sound) { Update(*WarCounter, value, sound); }
// Value() is the end of a running count, so quick additions add up: 100 plus 50 and 50 ends at
// 200, whatever number is shown in between.
void InfoBarCampaign::ModifyGold(int value, bool sound) { UpdateGold(GoldCounter->Value() + value, sound); }
void InfoBarCampaign::ModifyGems(int value, bool sound) { UpdateGems(GemCounter->Value() + value, sound); }
void InfoBarCampaign::ModifyWarCoins(int value, bool sound) {
    UpdateWarCoins(WarCounter->Value() + value, sound);
}

InfoBarCampaign::Amounts InfoBarCampaign::Balances() const {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    if (!campaign) return {};
    const auto without = [](int32_t balance, const std::optional<int32_t>& loot) {
        // A record of 500 with 120 withheld gives 380. If less is left than is withheld, the
        // result is 0 and not negative.
        return loot ? std::max(balance - *loot, 0) : balance;
    };
    return {.Gold = without(campaign->Gold, _withheld.Gold),
            .Gems = without(campaign->Gold2, _withheld.Gems),
            .WarTokens = without(campaign->GoldWar, _withheld.WarTokens)};
}

// Currencies without an amount are skipped, so without a record the counters keep their numbers.
void InfoBarCampaign::UpdateCounters() {
    const Amounts balances = Balances();
    if (balances.Gold) UpdateGold(*balances.Gold, false);
    if (balances.Gems) UpdateGems(*balances.Gems, false);
    if (balances.WarTokens) UpdateWarCoins(*balances.WarTokens, false);
}

void InfoBarCampaign::Withhold(const Amounts& loot) {
    _withheld = loot;
    // Set without counting, so the player doesn't see the loot being taken off.
    SetCurrencies(Balances());
}

void InfoBarCampaign::CountLoot(const Amounts& part) {
    const auto take = [](std::optional<int32_t>& withheld, const std::optional<int32_t>& counted) {
        // With 120 withheld, counting a part of 50 leaves 70, and a balance of 380 becomes 430. A
        // part larger than the rest stops at 0. A currency that isn't withheld is already shown in
        // full and has nothing to take.
        if (withheld && counted) withheld = std::max(*withheld - *counted, 0);
    };
    take(_withheld.Gold, part.Gold);
    take(_withheld.Gems, part.Gems);
    take(_withheld.WarTokens, part.WarTokens);
    // Must follow the three calls above, since the new balances depend on what is still withheld.
    UpdateCounters();
}

void InfoBarCampaign::SetCurrencies(const Amounts& amounts) {
    if (amounts.Gold) SetGold(*amounts.Gold);
    if (amounts.Gems) SetGems(*amounts.Gems);
    if (amounts.WarTokens) SetWarCoins(*amounts.WarTokens);
}

// Changes only the numbers on the screen. The record stays as it is, and the next UpdateCounters
// goes back to its amounts.
void InfoBarCampaign::AddCurrencies(const Amounts& amounts) {
    if (amounts.Gold) ModifyGold(*amounts.Gold, false);
    if (amounts.Gems) ModifyGems(*amounts.Gems, false);
    if (amounts.WarTokens) ModifyWarCoins(*amounts.WarTokens, false);
}

void InfoBarCampaign::Show() { _fader->Fade(0, 0.2F, 0, 1, true, {}); }
void InfoBarCampaign::Hide() {
    // A bar that is switched off already needs no fade.
    if (Host().IsActive()) _fader->Fade(0, 0.2F, 1, 0, true, {});
}
