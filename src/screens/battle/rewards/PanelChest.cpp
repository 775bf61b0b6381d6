/*
 * Shows the chests won in a battle and lets the player turn over their cards one by one. DoShow
 * resets the page and starts ShowChests, which places the chests with hidden cards, opens the lids
 * together and then shows the cards face down. Each accepted click turns the next card, and after
 * the last one the continue button appears, whose click completes the page. _revealed links these
 * steps: it is both the number of turned cards and the index of the next.
 */
#include "screens/battle/rewards/PanelChest.h"

#include "battle/figures/animators/ChestAnimator.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "screens/battle/rewards/RewardParts.h"
#include "state/cards/ServerCard.h"

AUTHORED(PanelChest, RewardScreen, ChestAnchors, ChestTransform, ContinueButton, ShineEffect, ChestModelScale,
         DelayChestOpen, DelayShowCard, DelayCardCounter, DelayButtonContinue, Click, ClickDone);

void PanelChest::DoShow() {
    Host().SetActive(true);
    ContinueButton->Host().SetActive(false);
    _chests.clear();
    _rewardCards.clear();
    _revealed = 0;
    for (const Part& place : ChestAnchors) {
        RewardParts::Empty(*place);
        // Hides the whole place, not just its content; ShowChests turns on as many places as there
        // are chests.
        place->Parent()->SetActive(false);
    }
    if (ModelDisplayer::Instance) ModelDisplayer::Instance->SetCamToPerspective();
    StartRoutine(ShowChests());
}

void PanelChest::Hide() {
    // Stopped first, so that a routine still waiting doesn't open lids or show cards on a hidden
    // page.
    StopRoutines();
    RewardScreen::Hide();
}

engine::Routine PanelChest::ShowChests() {
    const engine::Json chests = RewardJSON["rws"]["chests"];
    // The shorter list counts: five chests with three anchors show three.
    for (size_t i = 0; i < std::min(chests.Size(), ChestAnchors.size()); ++i) {
        const engine::Json chest = chests[static_cast<int>(i)];
        ChestAnchors[i]->Parent()->SetActive(true);
        PlaceChest(chest, *ChestAnchors[i]);
        PlaceCard(chest["l"], *ChestAnchors[i]);
    }
    co_await engine::Seconds(DelayChestOpen);
    for (size_t i = 0; i < _chests.size(); ++i)
        if (auto* lid = _chests[i] ? _chests[i]->GetBelow<ChestAnimator>() : nullptr)
            lid->OpenAsReward(i == 0);
    co_await engine::Seconds(DelayShowCard);
    for (const auto& card : _rewardCards) {
        card->Host().SetActive(true);
        RewardParts::ShowFaceDown(*card);
    }
    // Without a card there is nothing to click, so the button has to come from here.
    if (_rewardCards.empty()) CallLater(DelayButtonContinue, &PanelChest::ShowButtonContinue);
}

void PanelChest::PlaceChest(const engine::Json& chest, engine::Object& place) {
    if (!ModelDisplayer::Instance) return;
    ModelDisplay& display = ModelDisplayer::Instance->AddHeroModel(chest["m"].TextOr(""), place);
    display.Host().Transform().SetLocalScale(ChestModelScale);
    // Stored even if the model is missing; ShowChests skips a chest in which it finds no animator.
    _chests.emplace_back(display.Host());
    if (ShineEffect) ModelDisplayer::Instance->AddObject(*ShineEffect, place, true, false);
    if (!display.Model) return;
    if (auto* animator = display.Model->GetBelow<ChestAnimator>()) animator->InitAsReward();
    engine::Object* stand = display.Model->Find("Anchor");
    if (!stand || !ChestTransform) return;
    // Position and rotation come from the layout's sample, while the size was set above by
    // ChestModelScale.
    stand->Transform().SetLocalPosition(ChestTransform->Transform().LocalPosition());
    stand->Transform().SetLocalRotation(ChestTransform->Transform().LocalRotation());
}

void PanelChest::PlaceCard(const engine::Json& reward, engine::Object& place) {
    const auto record = RewardParts::ReadCard(reward);
    // A chest without a readable card adds nothing, so indices in _rewardCards needn't match those
    // in _chests.
    if (!record) return;
    RewardParts::Tilt(place, 6);
    GUICard& card = RewardParts::PutCard(place, record);
    RewardParts::ShowNumber(card);
    // Stays hidden until the lids are open. Click relies on this to ignore taps that come too
    // early.
    card.Host().SetActive(false);
    _rewardCards.emplace_back(card);
}

// ---- taps -------------------------------------------------------------------------------------------------

void PanelChest::Click() {
    // Also true if there are no cards at all, 0 being equal to 0, which keeps the index below in
    // range.
    if (Completed() || _revealed == _rewardCards.size()) return;
    GUICard& card = *_rewardCards[_revealed];
    if (!card.Host().IsActive()) return;
    // Counted before the animation ends, so a quick second tap turns the next card instead of this
    // one again.
    ++_revealed;
    RewardParts::PlayAtCamera(&SoundConfig::RevealCard);
    if (card.CardAnimator) card.CardAnimator->FlipCard();
    card.AwardAsReward(DelayCardCounter);
    if (_revealed == _rewardCards.size()) CallLater(DelayButtonContinue, &PanelChest::ShowButtonContinue);
}

void PanelChest::ShowButtonContinue() { ContinueButton->Host().SetActive(true); }

void PanelChest::ClickDone() {
    // Hidden before completing, so that it can't be tapped a second time.
    ContinueButton->Host().SetActive(false);
    Complete();
}
