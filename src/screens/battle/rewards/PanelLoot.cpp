/*
 * Reads the loot from the claim, lays it out as face-down cards and turns one over with each tap.
 * ShouldShow fills the card lists through ReadClaim, and DoShow builds the page from them, so this
 * order matters. Click moves _revealed through _rewardCards and, at the end, starts the rewards of
 * the area or raid once. The flag _cardLocked always refers to the last card, and is cleared by a
 * video or a premium account through UnlockCard.
 */
#include "screens/battle/rewards/PanelLoot.h"

#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/models/ModelDisplayer.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/battle/rewards/RewardParts.h"
#include "screens/battle/rewards/WarCounter.h"
#include "screens/shared/Offers.h"
#include "state/ads/ServerAds.h"
#include "state/battles/ServerGame.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

AUTHORED(PanelLoot, RewardScreen, PopupTemplate, PopupPlace, IntroMusic, AreaRewardFanfare,
         AreaRewardRevealSound, LootRow, AnchorGold, AnchorRewards, AnchorRewards2, AnchorAreaRewards,
         AreaRow, PanelScreenClick, CardGlow, GoldHeap, LockImage, LockInformation, DelayCardCounter,
         TextDelay, ResourceCardInterval, WarCounterOwn, WarCounterOpponent, Click);

namespace {

constexpr float TextInterval = 3;  // seconds between two reminders to turn the cards

}  // namespace

// ---- reading the loot -------------------------------------------------------------------------------------

bool PanelLoot::ShouldShow() {
    // Leaves before the claim is read, so the lists keep their former content in this case.
    if (RewardJSON.Has("noLootScreen")) return false;
    ReadClaim();
    // Resources alone get no page.
    return _isRaid || _mainReward > 0 || !_rewardCardsData.empty() || !_areaCardsData.empty();
}

int32_t PanelLoot::MainReward(const engine::Json& claim) {
    // A raid may carry its reward under "r" instead. With 0 under "rws" and 40 under "r" the
    // result is 40 if the claim has "war", and 0 otherwise.
    const int32_t reward = claim["rws"]["main"]["v"].Int();
    return reward == 0 && claim.Has("war") ? claim["r"]["main"]["v"].Int() : reward;
}

void PanelLoot::ReadClaim() {
    const engine::Json rewards = RewardJSON["rws"];
    _isRaid = RewardJSON["war"].IsPresent();
    // Everything ReadLoot fills is reset here and not there, because a raid skips ReadLoot and
    // would otherwise keep the cards and the lock of an earlier battle.
    _cardLocked = _allowUnlockAd = false;
    _rewardCardsData.clear();
    _resourceCardsData.clear();
    _mainReward = MainReward(RewardJSON);
    if (!_isRaid) ReadLoot(rewards);
    _areaCardsData = RewardParts::ReadCards(rewards[_isRaid ? "war" : "area"]);
    // Each card needs a place of its own, so surplus cards are cut off.
    if (_areaCardsData.size() > AnchorAreaRewards.size()) _areaCardsData.resize(AnchorAreaRewards.size());
}

void PanelLoot::ReadLoot(const engine::Json& rewards) {
    // The player may have bought the premium account since the battle.
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    for (const engine::Json& entry : rewards["std"].Elements()) {
        // Once every place is taken, further cards are skipped together with their lock, so they
        // cannot lock a card that is shown.
        if (entry["t"].View() != "card" || _rewardCardsData.size() == AnchorRewards.size()) continue;
        _rewardCardsData.push_back(std::make_shared<ServerCard>(entry["d"]));
        // With a premium account no card counts as locked, whatever the claim says. "ad" is read
        // only for a card that stays locked.
        if (entry["l"].Int() != 1 || (campaign && campaign->IsPremium)) continue;
        _cardLocked = true;
        _allowUnlockAd = entry["ad"].Int() == 1;
    }
    for (const engine::Json& entry : rewards["res"].Elements())
        if (entry["t"].View() == "res" && _resourceCardsData.size() < AnchorRewards2.size())
            _resourceCardsData.push_back(std::make_shared<ServerCard>(entry["d"]));
}

// ---- showing the page -------------------------------------------------------------------------------------

void PanelLoot::DoShow() {
    ErrorReporter::SendLogAction("gSumLoot", "show", {{"gID", std::to_string(Game->GameID)}});
    Host().SetActive(true);
    // Has to come before anything is put on the page, since it empties the places.
    Reset();
    RewardParts::PlayMusicOnce(IntroMusic);
    if (_isRaid) StartRoutine(ShowWarCounters());
    if (_mainReward > 0) ShowMoney();
    if (!_resourceCardsData.empty()) StartRoutine(ShowResources());
    // Without cards there is nothing to tap. Click is then called after a second and, as _revealed
    // and the number of cards are both 0, goes straight on to the rewards of the area or raid.
    if (!_rewardCardsData.empty())
        ShowLoot();
    else
        CallLater(1, &PanelLoot::Click);
}

void PanelLoot::Reset() {
    _revealed = 0;
    _areaCardsRevealed = false;
    _rewardCards.clear();
    PanelScreenClick->SetActive(true);
    for (const Part& part : {LockImage, LockInformation}) part->SetActive(false);
    for (const auto& counter : {WarCounterOwn, WarCounterOpponent}) counter->Host().SetActive(false);
    // Empties all the places but shows only the first ones, as many as are used. The places'
    // parents are switched, not the places themselves.
    const auto clear = [](const std::vector<Part>& places, size_t used) {
        for (size_t i = 0; i < places.size(); ++i) {
            RewardParts::Empty(*places[i]);
            places[i]->Parent()->SetActive(i < used);
        }
    };
    // The comparison serves as a count here: 1 if there is money to show, otherwise 0.
    clear({AnchorGold}, _mainReward > 0);
    clear(AnchorRewards, _rewardCardsData.size());
    // Hides all places for resources. The loop below shows the ones needed, because a single
    // resource does not take the first place.
    clear(AnchorRewards2, 0);
    clear(AnchorAreaRewards, 0);
    // A single resource is put into the last place.
    for (size_t i = 0; i < _resourceCardsData.size(); ++i)
        AnchorRewards2[_resourceCardsData.size() == 1 ? AnchorRewards2.size() - 1 : i]->Parent()->SetActive(
            true);
    CenterLootRow();
}

void PanelLoot::Hide() {
    StopRoutines();
    RewardScreen::Hide();
}

// ---- cards to turn over -----------------------------------------------------------------------------------

void PanelLoot::ShowLoot() {
    for (size_t i = 0; i < _rewardCardsData.size(); ++i) {
        RewardParts::Tilt(*AnchorRewards[i], 5);
        GUICard& card = RewardParts::PutCard(*AnchorRewards[i], _rewardCardsData[i]);
        RewardParts::ShowFaceDown(card);
        RewardParts::ShowNumber(card);
        _rewardCards.emplace_back(card);
    }
    // DoShow comes here only with at least one card, so the index cannot fall below 0.
    const engine::Object& last = *AnchorRewards[_rewardCards.size() - 1];
    // Moved next to the last card and given the same tilt, so that the text lies along the card it
    // belongs to.
    LockInformation->SetParent(last.Parent(), engine::Keep::Local);
    LockInformation->Transform().SetLocalAngles(last.Transform().LocalAngles());
    if (_cardLocked) _rewardCards.back()->SetGlowing(false);  // a locked card has no glow
    if (_cardLocked && _rewardCards.back()->CardBackside) {
        // A copy goes on the card's back, while LockImage itself stays hidden as a template. The
        // copy is remembered so that UnlockCard can hide it.
        _currentLockImage = engine::Copy(*LockImage, _rewardCards.back()->CardBackside.Get());
        _currentLockImage->Rect()->SetAnchoredPosition({0, 0});
        _currentLockImage->SetActive(true);
    }
    AskForVideo();
}

void PanelLoot::AskForVideo() {
    const ServerAds* ads = Quillvane::GameManager::Ads();
    // Both answers to the video offer lead on to ShowText, after half the usual delay. The only
    // difference is that one of them unlocks the card first.
    const auto goOn = [this] { CallLater(TextDelay / 2, &PanelLoot::ShowText); };
    const auto unlocked = [this, goOn] {
        UnlockCard();
        goOn();
    };
    // The offer stands last because calling it already shows it. It is reached only with a locked
    // card, permission for a video and a free video slot.
    const bool asks = _cardLocked && _allowUnlockAd && ads && ads->VideoSlotAvailable("rwc") &&
                      Offers::Instance().ShowVideoForCard(Game->GameID, unlocked, goOn);
    if (!asks) CallLater(TextDelay, &PanelLoot::ShowText);
}

void PanelLoot::UnlockCard() {
    // Cleared first, so that a card still face down is turned over by Click like any other,
    // without the red shade.
    _cardLocked = false;
    if (_currentLockImage) _currentLockImage->SetActive(false);
    if (!_rewardCards.empty() && _rewardCards.back()) _rewardCards.back()->SetGlowing(true);
}

void PanelLoot::ShowText() {
    // Ends the chain of reminders once all cards are turned over or the page is no longer visible.
    // Otherwise each call schedules the next.
    if (_revealed >= _rewardCards.size() || !Host().IsActiveInTree()) return;
    RewardParts::PopUp(PopupTemplate, *PopupPlace, "Tap to\nClaim Rewards!", 160);
    CallLater(TextInterval, &PanelLoot::ShowText);
}

void PanelLoot::Click() {
    if (Completed()) return;
    if (_revealed < _rewardCards.size()) {
        // Asked before _revealed is raised in the next line, as it concerns the card about to be
        // turned.
        const bool locked = IsLocked(_revealed);
        GUICard& card = *_rewardCards[_revealed++];
        RewardParts::PlayAtCamera(locked ? &SoundConfig::RevealCardLocked : &SoundConfig::RevealCard);
        if (card.CardAnimator) card.CardAnimator->FlipCard();
        card.ButtonEnabled(true);
        if (locked)
            card.SetShadeColor(CardConfig::Instance->ShadeRedColor);
        else
            Flare(card, 0.4F);
        LockInformation->SetActive(locked);
    }
    // The tap that turns the last card passes this line and starts the remaining rewards at once:
    // with three cards, the third tap raises _revealed to 3. Later taps stop at
    // _areaCardsRevealed.
    if (_revealed < _rewardCards.size() || _areaCardsRevealed) return;
    RewardParts::Empty(*PopupPlace);  // removes "Tap to Claim Rewards!": all cards are turned over
    _areaCardsRevealed = true;
    StartRoutine(ShowAreaRewards());
}

void PanelLoot::Flare(GUICard& card, float delay) const {
    const Part& source = CardConfig::Instance->GlowExtraEffectHookIn;
    if (source) CardExtraEffect::AddToCard(*source, card)->PlayFlareUp(delay);
}

// Unlocks the locked card even if the purchase of the premium account is settled after its callback was
// dropped.
void PanelLoot::OnNews() {
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // May run on any news: BuyPremium does nothing once the card is unlocked.
    if (campaign && campaign->IsPremium) BuyPremium();
}

void PanelLoot::BuyPremium() {
    // Lets the purchase callback and OnNews both call this, in either order, while the card is
    // unlocked only once.
    if (!_cardLocked) return;
    LockInformation->SetActive(false);
    UnlockCard();
    if (_rewardCards.empty() || !_rewardCards.back()) return;
    GUICard& card = *_rewardCards.back();
    // White takes back the red shade that Click gave the card when it was turned over locked.
    card.SetShadeColor(engine::Color::White());
    card.ButtonEnabled(true);
    Flare(card, 0);
}
