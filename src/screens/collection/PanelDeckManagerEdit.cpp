/*
 * Edits one deck, either from the list of decks or between two battles. SetDeckID makes a draft,
 * CurrentDeck, on which the screen works, while Record finds the campaign's own deck with the same
 * ID for saving. Both forms of Show go through OpenFor, which sets up everything that depends on
 * the battle, before GUIScreen::Show leads to OnShow. The lower half shows one list at a time,
 * cards, gear or heroes, and ChangeMainSelection is the way from one to another. ContinueFromGame
 * tells the two uses apart: it is null when no battle came before.
 */
#include "screens/collection/PanelDeckManagerEdit.h"

#include "battle/board/BattleExits.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Untold.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ItemList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/models/ModelDisplayer.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/collection/HeroSlot.h"
#include "screens/collection/ModalDeckViewMini.h"
#include "screens/collection/PanelDeckManager.h"
#include "screens/collection/PieChart.h"
#include "screens/collection/SubPanelEquipment.h"
#include "screens/shared/PanelLoadLevel.h"
#include "screens/shared/Resting.h"
#include "state/battles/ServerGame.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"
#include "state/upward/GameView.h"

#include <fmt/ranges.h>

#include <algorithm>

AUTHORED(PanelDeckManagerEdit, GUIScreen, SceneManagerAfterLevel, ScreenTitle, PanelContinueToGame,
         DeckBuildInterface, EquipmentInterface, ButtonClassFilter, ButtonTagFilter, SignGear, SignCards,
         CardList2, NoCards, SelectCardSound, ButtonPanel, ButtonPanelCounter, ButtonPanelHelpText, ButtonAdd,
         ButtonRemove, TooltipContainer, TooltipTemplate, CardCount, ClassChart, HeroList, NoFreeHero,
         HeroDisplayPoints, LabelSort, LabelFilterOwn, ClickDekcNameEdit, ClickContinueToNewGame,
         ClickDeckInfo, ShowFullDeckMini, ClickBackground, ToggleMainSelection, ShowMainSelection_Cards,
         ClickHeroSlot, ClickSort, ClickFilter, ClickFilterOwn, ShowFilter, ClickAddCard, ClickRemoveCard);

engine::Ref<PanelDeckManagerEdit> PanelDeckManagerEdit::Instance;

using Quillvane::GameManager;

namespace {

constexpr size_t CardsOfABeginner = 10;  // the help on the size of decks comes to players with more

void Log(const std::string& action, const ErrorReporter::LogValues& values = {}) {
    ErrorReporter::SendLogAction("deck", action, values);
}

}  // namespace

void PanelDeckManagerEdit::OnAwake() {
    // A second copy of the panel stops here and registers nothing.
    if (!engine::BecomeInstance(*this)) return;
    engine::Untold::Keep(*this, [this] {
        // Only a visible editor has edits to hand over; when it hides, OnHide calls SaveDeck.
        const auto deck = IsVisible() ? Record() : nullptr;
        if (deck) deck->SaveEdits(CurrentDeck);
    });
}

void PanelDeckManagerEdit::OnStart() {
    EquipmentInterface->SelectionChanged.Add(this, [this] { RefreshHeroButtons(); });
    StartList();
    StartButtonPanel();
}

// ---- opening ----------------------------------------------------------------------------------------------

void PanelDeckManagerEdit::SetDeckID(int32_t deckID) {
    // The ID must belong to a deck of the campaign, as the result is used unchecked. This has to
    // run before Show, because OnShow needs CurrentDeck.
    CurrentDeck = GameManager::Campaign()->Decks.Get(deckID)->StartDraftVersion();
}

void PanelDeckManagerEdit::Show() {
    // Clears the battle and the choice of heroes that an earlier opening may have left.
    OpenFor(nullptr, {});
    ButtonTagFilter->SetActive(true);
    Log("show", {{"dID", DeckIDForLog()}});
    if (GameManager::Campaign()->Cards.size() > CardsOfABeginner)
        GameView::Instance().RegisterHelpTrigger(HelpTrigger::DeckSize);
    // The number of basic cards shows once the player knows of them.
    GameView::Instance().ShowNextHelp([self = engine::Ref(*this)] {
        // The help may end long after this call, when the panel is gone, hidden or without a deck,
        // so all three are checked.
        if (self && self->IsVisible() && self->CurrentDeck) self->UpdateCardCounts();
    });
    GUIScreen::Show();
}

void PanelDeckManagerEdit::Show(std::shared_ptr<ServerGame> continueFromGame,
                                std::optional<std::vector<int32_t>> heroIDs) {
    const auto ids = [&](const char* all) {
        return heroIDs ? fmt::format("{}", fmt::join(*heroIDs, ",")) : std::string(all);
    };
    Log("showFromGame",
        {{"dID", DeckIDForLog()}, {"gID", std::to_string(continueFromGame->GameID)}, {"hIDs", ids("-")}});
    engine::LogInfo("SHOW DECKMANAGER AFTER GAME: " + ids("ALL"));
    // Both arguments are moved away here, so the log lines above had to read them first.
    OpenFor(std::move(continueFromGame), std::move(heroIDs));
    // The tag filter appears after a battle only from the third hero on.
    ButtonTagFilter->SetActive(GameManager::Campaign()->Heroes.size() > 2);
    GameView::Instance().ShowNextHelp({});  // help on cards and gear that the battle has triggered
    GUIScreen::Show();
}

// After a battle there is no way back, only on to the next battle.
void PanelDeckManagerEdit::OpenFor(std::shared_ptr<ServerGame> battle,
                                   std::optional<std::vector<int32_t>> heroIDs) {
    // Has to be read before `battle` is moved from; the lines below rely on it.
    const bool isAfterBattle = battle != nullptr;
    OverrideSceneManager = isAfterBattle ? SceneManagerAfterLevel.Get() : nullptr;
    ContinueFromGame = std::move(battle);
    // Without a list the filter is cleared, and the draft is no longer limited to certain heroes.
    if (CurrentDeck) CurrentDeck->FilterHeroIDs = std::move(heroIDs);
    ShowBackButton = !isAfterBattle;
    ScreenTitle->SetActive(!isAfterBattle);
    PanelContinueToGame->SetActive(isAfterBattle);
    if (auto* button = PanelContinueToGame->GetBelow<GUIButton>(engine::Parts::All))
        button->SetInteractable(true);
    // Reads ContinueFromGame and the draft, so it comes after both are set.
    RefreshSwitchButtons();
    RefreshTitle();
}

// After a battle the heroes can't be switched, unless one of them has to rest.
void PanelDeckManagerEdit::RefreshSwitchButtons() {
    _maySwitchHeroes = !ContinueFromGame || (CurrentDeck && Resting::Holds(*CurrentDeck));
    for (const auto& slot : HeroDisplayPoints) slot->ButtonSwitch->Host().SetActive(_maySwitchHeroes);
}

void PanelDeckManagerEdit::RefreshTitle() {
    // The title belongs to the parent screen. Under any other parent, or without a deck, nothing
    // changes.
    if (auto* manager = dynamic_cast<PanelDeckManager*>(ParentScreen.Get()); manager && CurrentDeck)
        manager->SetTitle(CurrentDeck->Name.empty() ? "<size=-30><Tap to Set Name>"
                                                    : Util::Foreign(CurrentDeck->Name));
}

std::string PanelDeckManagerEdit::DeckIDForLog() const {
    return CurrentDeck ? std::to_string(CurrentDeck->DeckID) : "-";
}

void PanelDeckManagerEdit::OnShow(bool) {
    // The filter starts with the class of the first visible hero, so the cards shown at first suit
    // someone in the deck.
    _choice.Class = CurrentDeck->GetSlotClass(CurrentDeck->GetFirstVisibleSlot());
    _choice.Own = CardChoice::FilterOwnOption::Owned;
    ClassChart->Hide();
    RefreshFilter();
    TakeBackButtonPanel();
    ShowHeroes();
    for (engine::ScrollView* view : Host().GetAllBelow<engine::ScrollView>(engine::Parts::All))
        view->SetHorizontal(0);
    RefreshBaseCardList();
    // After a battle the editor opens with the first hero who has new cards.
    if (const int slot = ContinueFromGame ? SlotWithNewCards() : -1; slot >= 0)
        _choice.Class = CurrentDeck->GetSlotClass(slot);
    for (const SelectList list : {SelectList::DeckCards, SelectList::Equipment, SelectList::Heroes})
        ShowList(list, false);
    // All lists are hidden now, and None records that. If DeckCards were still noted from the last
    // visit, ChangeMainSelection would see no change and leave the cards hidden.
    _currentSelectList = SelectList::None;
    ChangeMainSelection(SelectList::DeckCards);
}

void PanelDeckManagerEdit::OnHide(bool) {
    SaveDeck();
    ScreenTitle->SetActive(true);  // the list of decks shares the title
    TakeBackButtonPanel();
    if (ModelDisplayer::Instance) ModelDisplayer::Instance->Disable(this);
}

// ---- the lower half ---------------------------------------------------------------------------------------

void PanelDeckManagerEdit::ChangeMainSelection(SelectList next) {
    // Choosing the list that is already open skips the switch, but the buttons and cards below are
    // still refreshed.
    if (next != _currentSelectList) {
        // The old list is put away while it is still the current one; for cards this also stops
        // the scrolling and clears the selection.
        ShowList(_currentSelectList, false);
        _currentSelectList = next;
        // The chosen slot matters only while the list of heroes is open; -1 stands for none.
        if (next != SelectList::Heroes) SelectHeroSlot = -1;
        ShowList(next, true);
        RefreshStarsAndTutorials();
    }
    RefreshHeroButtons();
    const bool isCards = _currentSelectList == SelectList::DeckCards;
    // Each sign names the other side: SignGear shows over the cards, SignCards over gear and
    // heroes.
    SignGear->SetActive(isCards);
    SignCards->SetActive(!isCards);
    ButtonTagFilter->Get<GUIButton>()->SetInteractable(isCards);  // only cards have tags
    if (isCards) UpdateCardList();
}

// Shows or hides one list and does what goes with it. None is accepted and does nothing, which the
// first switch after OnShow needs.
void PanelDeckManagerEdit::ShowList(SelectList list, bool show) {
    switch (list) {
        case SelectList::None:
            return;
        case SelectList::DeckCards:
            if (!show) {
                CardList2->ScrollRect()->StopMovement();
                ClearSelection();
            }
            return DeckBuildInterface->SetActive(show);
        case SelectList::Equipment:
            return show ? EquipmentInterface->Show(CurrentDeck) : EquipmentInterface->Host().SetActive(false);
        case SelectList::Heroes:
            HeroList->Host().SetActive(show);
            // The models of the heroes are drawn by the displayer, so they have to be shown and
            // hidden along with the list.
            if (ModelDisplayer::Instance) ModelDisplayer::Instance->ShowTag("selectList", show);
    }
}

void PanelDeckManagerEdit::ClickBackground() {
    if (_currentSelectList != SelectList::DeckCards) ShowMainSelection_Cards();
}

void PanelDeckManagerEdit::ToggleMainSelection() {
    // From the list of heroes this leads back to the cards, not to the gear.
    ChangeMainSelection(_currentSelectList == SelectList::DeckCards ? SelectList::Equipment
                                                                    : SelectList::DeckCards);
}

void PanelDeckManagerEdit::ShowMainSelection_Cards() { ChangeMainSelection(SelectList::DeckCards); }

void PanelDeckManagerEdit::ShowMainSelection_Gear() {
    // If the gear is already open, the call drops the piece that was selected instead of opening
    // the list again.
    if (_currentSelectList == SelectList::Equipment)
        EquipmentInterface->CancelEquipmentSelection();
    else
        ChangeMainSelection(SelectList::Equipment);
}

// ---- name, help, overview ---------------------------------------------------------------------------------

void PanelDeckManagerEdit::ClickDekcNameEdit() {
    MessageBoxInput::Instance->Show("Party Name", "Enter a name for the party:", CurrentDeck->Name,
                                    [this](const std::string& name) {
                                        CurrentDeck->SetName(name);
                                        RefreshTitle();
                                    });
}

void PanelDeckManagerEdit::ClickDeckInfo() { GameView::Instance().ShowHelp(HelpTrigger::DeckSize); }

void PanelDeckManagerEdit::ShowFullDeckMini() {
    if (ModalDeckViewMini::Instance) ModalDeckViewMini::Instance->ShowDeck(*CurrentDeck);
}

// ---- leaving ----------------------------------------------------------------------------------------------

void PanelDeckManagerEdit::OnClickBack() {
    EquipmentInterface->Hide();
    if (!ContinueFromGame) SaveDeck();
    GameManager::Campaign()->MarkDeckAsViewed(CurrentDeck->DeckID);
}

// The campaign's own deck behind the draft. The result is null if no deck is open or there is no
// campaign, so callers have to check it.
std::shared_ptr<ServerDeck> PanelDeckManagerEdit::Record() const {
    const ServerCampaign* campaign = GameManager::Campaign();
    return CurrentDeck && campaign ? campaign->Decks.Get(CurrentDeck->DeckID) : nullptr;
}

void PanelDeckManagerEdit::SaveDeck() {
    // Leaving by the back button can call this twice, here and from OnHide. While a save is under
    // way, the second call does nothing.
    if (const auto deck = Record(); deck && !deck->Saving) deck->SaveToServer();
}

void PanelDeckManagerEdit::ClickContinueToNewGame() {
    Log("clickContinue");
    // Without a battle there is nothing to continue, so the button acts as the back button.
    if (!ContinueFromGame) return ClickBack();
    const ServerCampaign& campaign = *GameManager::Campaign();
    // Looks for a hero outside the deck, since the advice to switch helps only if there is someone
    // to switch to.
    const bool hasOthers = std::ranges::any_of(
        campaign.Heroes, [&](const auto& hero) { return !CurrentDeck->HasHero(hero.first); });
    const Resting::Place here{hasOthers ? "Tap the arrows beside him to choose another hero."
                                        : "You have no other hero to take his place.",
                              [] { BattleExits::Instance().ShowMap(); }};
    // A hero who has to rest stops the player here, before anything is sent. He stays in the
    // editor, with the switch buttons brought up to date.
    if (Resting::Stops(CurrentDeck.get(), campaign.GetArea(ContinueFromGame->AreaID).get(), here))
        return RefreshSwitchButtons();  // a hero who has to rest can be switched
    GameManager::Campaign()->MarkDeckAsViewed(CurrentDeck->DeckID);
    // The draft is handed over with the battle before the next one is loaded with that same draft.
    if (const auto deck = Record()) deck->SendWithBattle(CurrentDeck);
    PanelLoadLevel::Instance->ShowAndLoad_NewGameNextInArea(ContinueFromGame->GameID, CurrentDeck);
}
