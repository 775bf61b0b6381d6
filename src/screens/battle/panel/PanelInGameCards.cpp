#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "cards/CardTable.h"
#include "cards/hand/GUICardListDiscard.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/buttons/GUIButton.h"
#include "screens/battle/panel/GUIConsumable.h"
#include "screens/battle/panel/GUIDeckAnimator.h"
#include "screens/battle/panel/PanelInGame.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <algorithm>

// Hand, card display and potions.

namespace {

using Show = GUICardListDisplay::DisplayTypeOption;

void LayOnDisplay(PanelInGame& panel, const PanelInGame::Cards& cards) {
    panel.ShowClickToContinue(false);
    panel.DisplayCard->SetList(MakeListObjects(cards));
}

GUICardListDisplay* ShowOnDisplay(PanelInGame& panel, Show how, const std::string& title,
                                  const PanelInGame::Cards& cards) {
    LayOnDisplay(panel, cards);
    panel.DisplayCard->Show(how, title);
    return panel.DisplayCard.Get();
}

// All potions of this group that the player owns, also if he can't use them now.
PanelInGame::Cards OwnedPotions(const std::string& group) {
    PanelInGame::Cards potions;
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    if (!campaign) return potions;
    const CardSubType wanted = group == "heal" ? CardSubType::Heal : CardSubType::Power;
    for (const auto& [id, card] : campaign->Cards)
        if (card->MainType == CardMainType::Consumable && card->SubType == wanted && card->Number > 0)
            potions.push_back(card);
    return potions;
}

}  // namespace

// ---- the open card ----------------------------------------------------------------------------------------

void PanelInGame::DisplayCards(const Cards& cards) {
    const GameHero* hero = GameUnit::SelectedHero();
    DisplayCard->Host().SetActive(false);  // so that the cards appear with their animation again
    const bool isOwn = hero && hero->IsAlly();
    ShowOnDisplay(*this, isOwn ? Show::Cast : Show::Info, {}, cards);
    ShowHandLimit(false);  // its text could cover a figure that the player wants to choose
    if (!isOwn) TellOfUselessPotion(cards);
    if (!isOwn || !LevelManager::Instance) return;
    const BoardChoice::State choice = BoardChoice::OfBoard();
    LevelManager::Instance->Choice.MarkTargetsOf(choice.IsReady ? choice.Card.get() : nullptr);
    if (cards.size() == 1) _openCard.Lay();
}

// Without a selected hero: a potion that would help none of them says so before the player selects one.
void PanelInGame::TellOfUselessPotion(const Cards& cards) {
    const LevelManager* board = LevelManager::Instance.Get();
    const LevelManager::Heroes heroes = board ? board->PlayerHeroes() : LevelManager::Heroes();
    if (heroes.empty() || !board->TileManager || cards.empty()) return;
    if (cards.front()->MainType != CardMainType::Consumable) return;
    const std::string reason = board->TileManager->Reach.WhyNobodyHasUse(*heroes.front(), *cards.front());
    if (!reason.empty()) DisplayCard->ShowMessage(reason);
}

GUICardListDisplay* PanelInGame::DisplayCardsInfo(const std::string& title, const Cards& cards) {
    return ShowOnDisplay(*this, Show::Info, title, cards);
}
GUICardListDisplay* PanelInGame::DisplayCardsTrigger(const Cards& cards) {
    return ShowOnDisplay(*this, Show::Trigger, {}, cards);
}
GUICardListDisplay* PanelInGame::DisplayCardsDraw(const std::string& title, const Cards& cards) {
    return ShowOnDisplay(*this, Show::Facedown, title, cards);
}
// Moves a single card aside, so that the units that it is about stay visible.
GUICardListDisplay* PanelInGame::DisplayCardsReplay(const Cards& cards) {
    ShowOnDisplay(*this, Show::Replay, {}, cards);
    if (cards.size() == 1) _openCard.LayPlayed();
    return DisplayCard.Get();
}

bool PanelInGame::CastDisplayedCard(const std::shared_ptr<ServerCard>& card, bool complete, Callback done) {
    return DisplayCard->CastCard(card, complete, std::move(done));
}

// ---- discards ---------------------------------------------------------------------------------------------

void PanelInGame::DisplayDiscardCards(std::function<void(const Cards&)> chosen, int32_t number,
                                      const Cards& cards) {
    HidePlayerCards({});
    LayOnDisplay(*this, cards);
    const auto user = _game ? _game->CurrentUser() : nullptr;
    const bool isEndOfTurn = user && !BattleBoard::Instance().CardBeingPlayed();
    DisplayCard->ShowDiscard(number, std::move(chosen),
                             isEndOfTurn ? "You keep " + std::to_string(user->HandMaxSize) +
                                               " cards. To play on instead, tap outside the cards."
                                         : "");
}

void PanelInGame::ReplayDiscardedCards(const Discard& discard, Callback done) {
    if (GUICardListDiscard::Instance)
        GUICardListDiscard::Instance->ReplayDiscardedCards(discard, std::move(done));
    else
        BattlePanel::ReplayDiscardedCards(discard, std::move(done));
}

void PanelInGame::AddDiscardToDeckCard(const std::shared_ptr<ServerCard>& card) {
    DeckAnimator->AddDiscardToDeckCard(card);
}

// ---- the hand ---------------------------------------------------------------------------------------------

void PanelInGame::ShowPlayerCards() {
    Toasts.Hide(ToastKind::Card);
    OpenHand(true);
    RefreshEndTurnButton(_endTurnEnabled);  // also shows the hand limit
}

void PanelInGame::HidePlayerCards(const std::string& message) {
    if (!message.empty()) Toasts.ShowInPlaceOfHand(message);
    OpenHand(false);
}

void PanelInGame::OpenHand(bool open) {
    _isHandOpen = open;
    LiftHand();
    PlayerCardListEnabled(open);
    ConsumableContainer->Get<engine::CanvasGroup>()->SetInteractable(open);
}

void PanelInGame::LiftHand() {
    const bool isUp = _isHandOpen && IsHandNeeded();
    for (engine::Object* part : {&PlayerCardList->Host(), ConsumableContainer.Get()})
        if (auto* animator = part->Get<engine::Animator>()) animator->SetBool("Open", isUp);
}

bool PanelInGame::IsHandNeeded() const { return !_game || _game->IsMyTurn(); }

void PanelInGame::PlayerCardListEnabled(bool enabled) { PlayerCardList->EnableCards(enabled); }

// ---- potions ----------------------------------------------------------------------------------------------

void PanelInGame::RefreshConsumableCards() {
    const auto game = BattleBoard::Instance().Game();
    if (!game) return;
    const auto user = game->CurrentUser();
    const GameHero* hero = GameUnit::SelectedHero();
    const std::string mayNot = !hero || hero->GetStat(Stat::PotionsLeftInTurn) > 0 ? ""
                               : hero->IsAlly() ? "This hero has used a potion this turn"
                                                : "Select a hero to play card";
    bool healing = false;
    for (const auto& button : ConsumableCards) {
        int32_t owned = 0;
        for (const auto& potion : OwnedPotions(button->ConsumableGroup)) owned += potion->Number;
        const int32_t allowed = user ? user->Consumables.Get(button->ConsumableGroup) : 0;
        const int32_t left = std::min(owned, allowed);
        button->ShowNumber(left, left > 0 ? mayNot : "No potions of this kind left to use");
        if (button == ConsumableCards.front()) healing = button->Button->Interactable();
    }
    ConsumableHealGlow->SetActive(healing && hero && hero->NeedsPotion());
}

void PanelInGame::ClickConsumable(const std::string& group) {
    SoundConfig::Play(&SoundConfig::ConsumableClick, 0.5F);
    Cards potions = OwnedPotions(group);
    std::ranges::stable_sort(potions, {}, [](const auto& card) { return card->Rarity; });
    if (!DisplayCard->TapAgain(potions)) CardTable::Instance().DisplayCards(potions);
}
