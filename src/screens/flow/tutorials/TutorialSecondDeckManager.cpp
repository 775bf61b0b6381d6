#include "screens/flow/tutorials/TutorialSecondDeckManager.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "gui/buttons/GUIButton.h"
#include "gui/follow/GUIFollowTarget.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/lists/ScrollListSelector.h"
#include "screens/collection/HeroSlot.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/SubPanelEquipment.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <algorithm>

AUTHORED(TutorialSecondDeckManager, TutorialControllerDeck, HintSelectEquipment, HintSelectSlot);

namespace {

constexpr float DressedPause = 1;  // seconds to look at the equipped hero before the cards return

SubPanelEquipment& Gear() { return *TutorialControllerDeck::Editor().EquipmentInterface; }

// Whether the place is empty and the player has a fitting piece of gear that no hero wears.
bool CanBeFilled(const ServerDeck& deck, int hero, int place) {
    if (!deck.IsSlotVisible(hero) || deck.GetHeroEquipmentID(hero, place) > 0) return false;
    return std::ranges::any_of(Quillvane::GameManager::Campaign()->Cards, [&](const auto& own) {
        const ServerCard& card = *own.second;
        return card.MainType == CardMainType::Equipment &&
               place == (card.SubType == CardSubType::Weapon ? 0 : 1) && deck.CanAddEquipmentCard(card, hero);
    });
}

struct Place {
    int Hero = -1, Slot = -1;  // -1: none
};
Place FindEmptyPlace(const ServerDeck& deck) {
    for (int hero = 0; hero < ServerDeck::HeroSlots; ++hero)
        for (int place = 0; place < ServerDeck::EquipmentPlaces; ++place)
            if (CanBeFilled(deck, hero, place)) return {hero, place};
    return {};
}

}  // namespace

Lessons::Task TutorialSecondDeckManager::FindTask(const ServerDeck& deck) const {
    return FindEmptyPlace(deck).Hero < 0 ? Lessons::Task::None : Lessons::Task::Gear;
}

void TutorialSecondDeckManager::DoActivate() {
    Gear().SelectionChanged.Add(this, [this] { Refresh(); });
    TutorialControllerDeck::DoActivate();
}

void TutorialSecondDeckManager::DoDeactivate() {
    Gear().SelectionChanged.Remove(this);
    TutorialControllerDeck::DoDeactivate();
}

// ---- finding the next hint --------------------------------------------------------------------------------

void TutorialSecondDeckManager::DoRefresh() {
    const Place empty = FindEmptyPlace(*Editor().CurrentDeck);
    _emptyHero = empty.Hero;
    _emptySlot = empty.Slot;
    _newState = FindState();
    engine::LogInfo("TUTORIAL: " + _newState.Name());
}

TutorialSecondDeckManager::State TutorialSecondDeckManager::FindState() const {
    if (_emptyHero < 0) return State::ClickContinue;
    if (!Gear().Host().IsActive()) return State::SelectEquipment;
    if (Gear().PanelEquipmentSlots->IsActive()) return State::SelectSlot;
    const bool isListed =
        CanBeFilled(*Editor().CurrentDeck, Gear().CurrentHeroSlot, Gear().CurrentEquipmentSlot);
    return isListed ? State::SelectCard : State::SelectEquipment;
}

bool TutorialSecondDeckManager::CanTake(const ServerCard& card) const {
    if (Gear().Host().IsActive())
        return Editor().CurrentDeck->CanAddEquipmentCard(card, Gear().CurrentHeroSlot);
    const bool isChoosing = Editor().CardList2->Selector()->FirstSelectedIndex() < 0;
    return isChoosing && card.MarkAsNew() && Editor().CurrentDeck->CanAddCard(card);
}

// ---- showing the hints ------------------------------------------------------------------------------------

void TutorialSecondDeckManager::OnFrame() {
    TutorialControllerDeck::OnFrame();
    if (_currentState == State::SelectCard) KeepCardInSight(*Gear().CardList);
    if (_currentState == State::ClickContinue) KeepCardInSight(*Editor().CardList2);
}

void TutorialSecondDeckManager::ShowState() {
    switch (_currentState.As<State>()) {
        case State::None:
            break;
        case State::SelectEquipment:
            ShowGearButton();
            break;
        case State::SelectSlot:
            ShowSlot();
            break;
        case State::SelectCard:
            ShowCard(*Gear().CardList);
            break;
        case State::ClickContinue:
            ShowContinue();
            CallLater(DressedPause, &TutorialSecondDeckManager::GoBackToCards);
            break;
    }
}

void TutorialSecondDeckManager::ShowGearButton() {
    if (_emptyHero < 0) return;
    const bool isListOpen = Gear().CurrentHeroSlot >= 0 && Gear().CurrentEquipmentSlot >= 0;
    const auto& hero = Editor().HeroDisplayPoints.at(static_cast<size_t>(_emptyHero));
    AskForButton(HintSelectEquipment, hero->ButtonGear->Host(),
                 isListOpen ? "Go back to\ngear selection" : "Switch to\ngear selection");
}

void TutorialSecondDeckManager::ShowSlot() {
    const GUICard* place = _emptyHero < 0 ? nullptr : Gear().GetHeroSlot(_emptyHero, _emptySlot);
    if (place)
        AskForButton(HintSelectSlot, place->AnchorTop,
                     std::string("Select slot:\n") + (_emptySlot == 0 ? "Weapon" : "Item"));
}

// Returns to the cards, unless the player has opened another place for gear.
void TutorialSecondDeckManager::GoBackToCards() {
    const bool isDone = _currentState == State::ClickContinue && Gear().CurrentHeroSlot < 0;
    if (isDone && Gear().Host().IsActiveInTree()) Editor().ShowNewCards();
}
