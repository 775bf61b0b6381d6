#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "cards/CardTable.h"
#include "cards/hand/GUICardListDiscard.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/animation/Animator.h"
#include "engine/core/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/InGameMessage.h"
#include "screens/battle/panel/GUIConsumable.h"
#include "screens/battle/panel/GUIDeckAnimator.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/shared/BoardRoom.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <limits>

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
    if (cards.size() != 1) return;
    engine::Tweens::Stop(DisplayCard->Host(), "aside");
    DisplayCard->StepAside(LayTooltips());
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

// Places the tooltips beside the card at the height where they cover the least. Returns how far the card then
// has to move to the right.
float PanelInGame::LayTooltips() {
    auto& tips = *DisplayCard->TooltipContainer->Get<engine::LayoutGroup>();
    BoardRoom::CardWay best{.Cost = std::numeric_limits<float>::max()};
    engine::Align height = engine::Align::Middle;
    for (const engine::Align along : {engine::Align::Middle, engine::Align::Start, engine::Align::End}) {
        tips.Along = along;
        const BoardRoom::CardWay way = BoardRoom::WayForCard(DisplayCard->Host(), PartsOfOpenCard());
        if (way.Cost < best.Cost) best = way, height = along;
    }
    tips.Along = height;
    engine::Layout::Now(tips.Host());
    return best.Right;
}

// Called when a text or pointer has appeared over the board: the open card moves to where it covers least.
void PanelInGame::LayOpenCard() {
    constexpr float Glide = 0.15F;
    _comers = BoardRoom::Comers();
    if (BoardChoice::OfBoard().What != BoardChoice::Step::ReadsCard || DisplayCard->GetCards().size() != 1)
        return;
    const float from = DisplayCard->Host().Rect()->AnchoredPosition().x;
    const float way = BoardRoom::WayForCard(DisplayCard->Host(), PartsOfOpenCard()).Right;
    if (way != from)
        engine::Tweens::Value(*DisplayCard, "aside", from, way, Glide,
                              [this](float now) { DisplayCard->StepAside(now); });
}

// The places of the open card, of the reason why it can't be played, and of its tooltips, after their
// animations. They are relative to the middle of the display.
std::vector<engine::Rect> PanelInGame::PartsOfOpenCard() const {
    engine::Object& display = DisplayCard->Host();
    engine::Layout::Now(display);
    const auto restOf = [&](const engine::Object& part) {
        glm::vec2 low = part.Rect()->Local().Min;
        for (const engine::Object* each = &part; each != &display; each = each->Parent())
            low += glm::vec2(each->Transform().LocalPosition());
        return engine::Rect{low, part.Rect()->Size()};
    };
    const GUICard& card = *DisplayCard->GetCards().front();
    const glm::vec2 painted = card.CardAnimator->FrontSide->Rect()->Size();
    const engine::Rect room = restOf(card.Host());
    const glm::vec2 size = painted * (room.Size.x / painted.x);
    std::vector<engine::Rect> parts{{room.Center() - size * 0.5F, size}};
    const engine::Object& refusal = DisplayCard->CardLabelBack->Host();
    if (refusal.IsActive()) parts.push_back(restOf(refusal));
    for (const engine::Object* tip : DisplayCard->TooltipContainer->Children()) parts.push_back(restOf(*tip));
    return parts;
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
    if (cards.size() != 1) return DisplayCard.Get();
    std::vector<engine::Rect> parts = PartsOfOpenCard();
    parts.front() = DisplayCard->GetCards().front()->CardAnimator->PlaceOfPlayed(parts.front());
    DisplayCard->StepAside(BoardRoom::WayForCard(DisplayCard->Host(), parts).Right);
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
    CardMessage->Hide();
    OpenHand(true);
    RefreshEndTurnButton(_endTurnEnabled);  // also shows the hand limit
}

void PanelInGame::HidePlayerCards(const std::string& message) {
    if (!message.empty()) {
        CardMessage->Host().Rect()->SetAnchoredPosition({0, _inPlaceOfHand});
        CardMessage->Show(message, 1);
    }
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
