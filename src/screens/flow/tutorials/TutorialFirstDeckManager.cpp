#include "screens/flow/tutorials/TutorialFirstDeckManager.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"
#include "gui/follow/GUIFollowTarget.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/lists/ScrollListSelector.h"
#include "screens/collection/HeroSlot.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

AUTHORED(TutorialFirstDeckManager, TutorialControllerDeck, HintClickAddArrow, HintCardNumberInDeck,
         HintCardNumberTotal, HintChangeFilter);

namespace {

constexpr int32_t CardsToHave = 6;

// False while the editor shows gear instead of cards.
bool IsListOpen() { return TutorialControllerDeck::Editor().DeckBuildInterface->IsActive(); }

void ShowHeroButtons(bool show) {
    for (const auto& slot : TutorialControllerDeck::Editor().HeroDisplayPoints)
        slot->ButtonPanel->SetActive(show);
}

}  // namespace

void TutorialFirstDeckManager::DoActivate() {
    Editor().CardList2->Selector()->ItemSelectChange.Add(
        this, [this](ListItem*, bool) { OnCardSelectionChanged(); });
    TutorialControllerDeck::DoActivate();
    ShowHeroButtons(false);
}

void TutorialFirstDeckManager::DoDeactivate() {
    Editor().CardList2->Selector()->ItemSelectChange.Remove(this);
    TutorialControllerDeck::DoDeactivate();
    ShowHeroButtons(true);
}

// The hints move to the newly selected card.
void TutorialFirstDeckManager::OnCardSelectionChanged() {
    _currentState = {};
    Refresh();
}

Lessons::Task TutorialFirstDeckManager::FindTask(const ServerDeck& deck) const {
    const auto isLeft = [&](const auto& own) {
        const ServerCard& card = *own.second;
        return card.Type == ServerCard::CardType::Ability && deck.Classes.Has(card.Class) &&
               deck.CanAddCard(card);
    };
    const bool isDue = deck.CardCount < CardsToHave &&
                       std::ranges::any_of(Quillvane::GameManager::Campaign()->Cards, isLeft);
    return isDue ? Lessons::Task::Cards : Lessons::Task::None;
}

// ---- finding the next hint --------------------------------------------------------------------------------

void TutorialFirstDeckManager::DoRefresh() {
    _refreshOnUpdate = true;
    _cardStep = FindCardStep();
    const bool isDone = Editor().CurrentDeck->CardCount >= CardsToHave;
    const Part filter = isDone || _cardStep != State::ClickContinue ? Part() : FindFilter();
    if (filter) _cardStep = State::SelectCard;
    _newState = isDone ? State::ClickContinue : _cardStep;
    // Forces the hints to be shown again: the card to add may be another one.
    if (_newState == State::ClickContinue || filter != _filter) _currentState = {};
    _filter = filter;
    engine::LogInfo("TUTORIAL: " + _newState.Name());
}

TutorialFirstDeckManager::State TutorialFirstDeckManager::FindCardStep() const {
    const ScrollInfinite& list = *Editor().CardList2;
    const auto selected = list.GetBackingItem<ServerCard>(list.Selector()->FirstSelectedIndex());
    if (selected && CanTake(*selected)) return State::AddCard;
    const bool isFilled = list.Host().IsActiveInTree();  // a hidden list keeps its old cards
    for (int i = 0; const auto card = isFilled ? list.GetBackingItem<ServerCard>(i) : nullptr; ++i)
        if (CanTake(*card)) return State::SelectCard;
    return State::ClickContinue;  // no card can be added, so the player must be able to continue
}

TutorialFirstDeckManager::Part TutorialFirstDeckManager::FindFilter() const {
    if (!IsListOpen()) return Editor().SignCards;  // on the button that leads back from the gear
    for (const auto& card : Editor().CurrentDeck->CardsAvailable)
        if (card->Type == ServerCard::CardType::Ability && CanTake(*card))
            if (const Part filter = Editor().FilterThatHides(*card)) return filter;
    return {};
}

bool TutorialFirstDeckManager::CanTake(const ServerCard& card) const {
    return Editor().CurrentDeck->CanAddCard(card.CardID);
}

// ---- showing the hints ------------------------------------------------------------------------------------

void TutorialFirstDeckManager::OnFrame() {
    TutorialControllerDeck::OnFrame();
    if (_cardStep == State::SelectCard && _currentState != State::None)
        if (const GUICard* card = KeepCardInSight(*Editor().CardList2)) {
            const glm::vec3 at = card->AnchorTop->Transform().Position();
            engine::LogInfo(fmt::format("CARD: {:.0f}, {:.0f}", at.x, at.y));
        }
    if (std::exchange(_refreshOnUpdate, false) && _cardStep == State::AddCard) ShowNumberInDeck();
}

void TutorialFirstDeckManager::ShowState() {
    if (_currentState == State::None) return;
    if (_currentState == State::ClickContinue) AllowContinue(true);
    switch (_cardStep) {  // even if the player can continue, pointers show which card he can add
        case State::SelectCard:
            AskForButton(HintChangeFilter, _filter, IsListOpen() ? "Show more cards" : "Back to your cards");
            ShowCard(*Editor().CardList2);
            break;
        case State::AddCard:
            ShowAdd();
            break;
        default:
            ShowContinue();
            break;
    }
}

void TutorialFirstDeckManager::ShowAdd() {
    AskForButton(HintClickAddArrow, Editor().ButtonAdd->Host());
    if (const auto* card = dynamic_cast<GUICard*>(Editor().CardList2->Selector()->GetFirstSelectedItem()))
        ShowHint(HintCardNumberTotal, card->AnchorNumber);
    ShowNumberInDeck();
}

void TutorialFirstDeckManager::ShowNumberInDeck() {
    engine::Object& copies = Editor().ButtonPanelCounter->Host();
    if (copies.IsActive())
        ShowHint(HintCardNumberInDeck, copies);
    else
        HintCardNumberInDeck->Host().SetActive(false);
}
