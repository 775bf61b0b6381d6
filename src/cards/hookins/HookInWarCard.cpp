/*
 * Works out what a war card earns and which of its signs to show: reward and time, ring, or alert.
 * Refresh hides them all and then builds them up again from the war's data. A timer of the card's
 * own goes before the defaults for its kind and rarity, and ShowTimer chooses between standing
 * still, ready to claim and running.
 */
#include "cards/hookins/HookInWarCard.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/war/ServerWar.h"

AUTHORED(HookInWarCard, HookIn, PanelReward, PanelAlert, AnchorClaimPopup, ImageReward, ImageTimer,
         LabelTimer, PanelReady, ColorReady, ColorWaiting);

namespace {

// The key of a card's kind and rarity, such as "warallyr2".
std::string DefaultsKey(const ServerCard& card) {
    return engine::ToLower(engine::EnumName(card.Type)) + "r" + std::to_string(card.Rarity);
}

}  // namespace

void HookInWarCard::Refresh() {
    // Cleared before the checks, so that a return below leaves nothing of an earlier card,
    // including its RewardCard.
    PanelReward->SetActive(false);
    PanelAlert->SetActive(false);
    ImageTimer->Host().SetActive(false);
    RewardCard = nullptr;
    const ServerWar* war = Quillvane::GameManager::War();
    if (!_card || !_card->Card || !war || war->SavingDefense) return;
    const ServerCard& card = *_card->Card;
    const bool inDefense = war->Defense.Has(card.CardID);
    bool mayAlert = IsOnFrontpageCard;
    if (const auto timer = war->WarCardTimers.Get(card.CardID)) {
        RewardCard = timer->RewardCard;
        if (!timer->Claimed) ShowTimer(*timer, inDefense);
        // An alert needs a front page card and, if it has a timer, a claimed reward. Without a
        // timer but with defaults, the card must be in the defence.
        mayAlert &= timer->Claimed;
    } else if (const auto usual = war->WarCardDefaults.Get(DefaultsKey(card))) {
        RewardCard = usual->RewardCard;
        if (!inDefense)
            ShowReward(Util::SecondsToString(static_cast<int64_t>(usual->RewardTime), 1, ", ",
                                             Util::TimeStringUnit::Long));
        mayAlert &= inDefense;
    }
    PanelAlert->SetActive(mayAlert && war->WarCardBonusAvailable.contains(card.Type));
    // Comes after the alert is set, because the wait for the next reward is shown only where there
    // is no alert.
    if (const auto timer = war->WarCardTimers.Get(card.CardID);
        timer && timer->Claimed && timer->Again && inDefense && !PanelAlert->IsActive())
        ShowReward("Again in\n" + PrintTimer(timer->Again->Remaining()));
    // Without a reward card the image keeps its last sprite.
    if (RewardCard) ImageReward->SetSprite(EffectConfig::GetEquipmentSprite(RewardCard->Image));
}

void HookInWarCard::ShowTimer(const WarCardTimerData& timer, bool inDefense) {
    if (!inDefense) {
        // The timer stands still until the card is back in the defence.
        ShowReward(PrintTimer(timer.RewardTimerRemaining));
        // The ring shows the part that is done: empty with all of the time left, full with none. A
        // total of zero gives an empty ring instead of a division by zero.
        ShowRing(timer.RewardTimerTotal > 0 ? 1 - timer.RewardTimerRemaining / timer.RewardTimerTotal : 0);
    } else if (timer.CanClaim()) {
        // Asked before the running timer, so a reward that can be claimed shows "Claim" and a full
        // ring. If neither case holds, both panel and ring stay hidden.
        ShowReward("Claim", true);
        ShowRing(1);
    } else if (timer.RewardTimer && timer.RewardTimer->Remaining() > 0) {
        ShowReward(PrintTimer(timer.RewardTimer->Remaining()));
        ShowRing(1 - timer.RewardTimer->RemainingRatio());
    }
}

void HookInWarCard::ShowReward(const std::string& text, bool isReady) {
    PanelReward->SetActive(true);
    PanelReady->SetActive(isReady);
    LabelTimer->SetText(text);
    LabelTimer->SetColor(isReady ? ColorReady : ColorWaiting);
}
void HookInWarCard::ShowRing(float part) {
    ImageTimer->Host().SetActive(true);
    ImageTimer->SetFillAmount(part);
}

std::string HookInWarCard::PrintTimer(float seconds) {
    return Util::SecondsToString(seconds, 2, " ", Util::TimeStringUnit::Short);
}
