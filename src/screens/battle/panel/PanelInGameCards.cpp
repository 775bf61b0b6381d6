#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/LevelManager.h"
#include "cards/hand/GUICardListDiscard.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "foundation/sound/SoundConfig.h"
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
#include <cmath>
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

// What the player has of these potions, whether he may use them here or not.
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

// ---- the display ------------------------------------------------------------------------------------------

void PanelInGame::DisplayCards(const Cards& cards) {
    const GameHero* hero = GameUnit::SelectedHero();
    DisplayCard->Host().SetActive(false);  // they come anew
    const bool isOwn = hero && hero->IsAlly();
    ShowOnDisplay(*this, isOwn ? Show::Cast : Show::Info, {}, cards);
    ShowHandLimit(false);  // whom the player chooses may stand behind it
    if (!isOwn || !LevelManager::Instance) return;
    const GUICard* open = DisplayCard->CardToCast();
    LevelManager::Instance->MarkTargetsOf(open ? open->Card.get() : nullptr);
    if (cards.size() == 1) DisplayCard->StepAside(WayBesideFigures());
}

// A single card, with what is explained to its right, covers as little as can be of those whom it may be
// about. Beside it there is room for words about its signs.
float PanelInGame::WayBesideFigures() const {
    constexpr glm::vec2 Card{280, 430}, Tip{340, 130};
    constexpr glm::vec2 Words{200, 215};
    constexpr float Step = 40, Far = 0.0005F, ToTips = 180, WeightOfWords = 0.1F, ForWords = 260;
    const engine::Canvas* canvas = engine::Canvas::Above(DisplayCard->Host());
    if (!canvas) return 0;
    const engine::Object& screen = canvas->Host();
    const BoardRoom::Places taken = BoardRoom::Taken(screen);
    const std::vector<BoardRoom::Figure> figures = BoardRoom::Figures(screen);
    const auto costOf = [&](const engine::Rect& box) {
        float cost = BoardRoom::Hidden(taken, box);
        for (const auto& [hero, place] : figures) {
            const bool isMarked = hero->Crosshair && hero->Crosshair->Host().IsActive();
            cost += BoardRoom::Hidden(place, box) * (isMarked                                ? 6
                                                     : hero->IsEnemy() || hero->IsSelected() ? 3
                                                                                             : 1);
        }
        return cost;
    };
    const glm::vec2 middle(screen.Transform().ToLocal(DisplayCard->Host().Transform().Position()));
    const auto tips = static_cast<float>(DisplayCard->TooltipContainer->ChildCount());
    const float edge = screen.Rect()->Size().x / 2, reach = edge - Card.x / 2 - ForWords,
                right = tips > 0 ? edge - ToTips - Tip.x : reach;
    float best = 0, least = std::numeric_limits<float>::max();
    for (float way = 0; way <= reach; way = way > 0 ? -way : Step - way) {
        if (way > right) continue;
        const glm::vec2 at = middle + glm::vec2(way, 0);
        const engine::Rect beside{at + glm::vec2(ToTips, -tips * Tip.y / 2), {Tip.x, tips * Tip.y}};
        const engine::Rect words{at - glm::vec2(Card.x / 2 + Words.x, 0), Words};
        const float cost = std::abs(way) * Far + costOf({at - Card * 0.5F, Card}) +
                           costOf(words) * WeightOfWords + (tips > 0 ? costOf(beside) : 0);
        if (cost < least) least = cost, best = way;
    }
    return best;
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
GUICardListDisplay* PanelInGame::DisplayCardsReplay(const Cards& cards) {
    return ShowOnDisplay(*this, Show::Replay, {}, cards);
}

void PanelInGame::CloseCardDisplay() {
    DisplayCard->Hide();
    ShowPlayerCards();
    RefreshEndTurnButton(true);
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
                             isEndOfTurn ? std::to_string(user->HandMaxSize) +
                                               " cards stay in your hand. Tap beside them to play on."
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
    RefreshEndTurnButton(_endTurnEnabled);  // it says how many cards stay
}

void PanelInGame::HidePlayerCards(const std::string& message) {
    if (!message.empty()) {
        PlaceCardMessage(InPlaceOfHand);
        CardMessage->Show(message, 1);
    }
    OpenHand(false);
}

void PanelInGame::PlaceCardMessage(float height) {
    CardMessage->Host().Rect()->SetAnchoredPosition({0, height});
}

void PanelInGame::OpenHand(bool open) {
    for (engine::Object* part : {&PlayerCardList->Host(), ConsumableContainer.Get()})
        if (auto* animator = part->Get<engine::Animator>()) animator->SetBool("Open", open);
    PlayerCardListEnabled(open);
    ConsumableContainer->Get<engine::CanvasGroup>()->SetInteractable(open);
}

void PanelInGame::PlayerCardListEnabled(bool enabled) { PlayerCardList->EnableCards(enabled); }

// ---- potions ----------------------------------------------------------------------------------------------

void PanelInGame::RefreshConsumableCards() {
    const auto game = BattleBoard::Instance().Game();
    if (!game) return;
    const auto user = game->CurrentUser();
    const GameHero* hero = GameUnit::SelectedHero();
    const bool mayDrink = !hero || hero->GetStat(Stat::PotionsLeftInTurn) > 0;
    bool healing = false;
    for (const auto& button : ConsumableCards) {
        int32_t owned = 0;
        for (const auto& potion : OwnedPotions(button->ConsumableGroup)) owned += potion->Number;
        const int32_t allowed = user ? user->Consumables.Get(button->ConsumableGroup) : 0;
        const int32_t left = std::min(owned, allowed);
        button->ShowNumber(left, left > 0 && mayDrink);
        if (button == ConsumableCards.front()) healing = left > 0 && mayDrink;
    }
    const bool hurt = hero && hero->IsPlayerCharacter && !hero->HasEffect(HeroEffect::CannotPlayCards) &&
                      hero->Life() > 0 && hero->Life() < hero->LifeMax() / 3;
    ConsumableHealGlow->SetActive(healing && hurt);
}

void PanelInGame::ClickConsumable(const std::string& group) {
    SoundConfig::Play(&SoundConfig::ConsumableClick, 0.5F);
    Cards potions = OwnedPotions(group);
    std::ranges::stable_sort(potions, {}, [](const auto& card) { return card->Rarity; });
    GUICard* open = DisplayCard->CardToCast();  // as in the hand, the second tap plays it
    if (open && potions == Cards{open->Card}) return DisplayCard->OnClickCard(*open);
    DisplayCards(potions);
}
