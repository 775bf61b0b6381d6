#pragma once
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "engine/ui/Control.h"
#include "gui/screens/GUIScreen.h"
#include "screens/collection/CardChoice.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class GUIButton;
class GUICard;
class HeroSlot;
class ItemList;
class ListItem;
class PieChart;
class PopupAnimText;
class ScrollInfinite;
class ServerCard;
class ServerDeck;
class ServerGame;
class ServerHero;
class SubPanelEquipment;
class UIFader;
namespace engine {
class Label;
}

// The player edits a deck: its heroes, what they wear, their cards, and its name. He works on a copy, which
// is saved when he leaves. After a battle he edits the heroes who fought it, and the copy is sent with the
// next battle.
//
// Its source files: PanelDeckManagerEdit (opening, leaving, the lower half), PanelDeckManagerEditHeroes (the
// hero in each slot), PanelDeckManagerEditList (the cards on offer), PanelDeckManagerEditCards (adding and
// removing them), PanelDeckManagerEditCounts (the deck's numbers, and what it lacks).
class PanelDeckManagerEdit : public GUIScreen {
  public:
    using Part = engine::Ref<engine::Object>;
    using LabelPart = engine::Ref<engine::Label>;
    enum class SelectList { None, DeckCards, Equipment, Heroes };  // what the lower half shows
    static engine::Ref<PanelDeckManagerEdit> Instance;

    engine::Event<> OnStarsRefreshed{};  // after every change of heroes, cards or equipment

    // ---- set in the layout ----
    engine::Ref<Vane::SceneManager> SceneManagerAfterLevel{};  // the 3D section shown after a battle
    Part ScreenTitle{}, PanelContinueToGame{};
    Part DeckBuildInterface{};  // the cards, with all that belongs to them
    engine::Ref<SubPanelEquipment> EquipmentInterface{};
    Part ButtonClassFilter{}, ButtonTagFilter{};
    Part SignGear{}, SignCards{};  // on the button that switches the lower half: where it leads
    engine::Ref<ScrollInfinite> CardList2{};
    LabelPart NoCards{};  // tells why the list is empty
    std::shared_ptr<engine::Sound> SelectCardSound{};
    engine::Ref<UIFader> ButtonPanel{};                     // is put onto the selected card
    LabelPart ButtonPanelCounter{}, ButtonPanelHelpText{};  // to hide the second one, hide its parent
    engine::Ref<GUIButton> ButtonAdd{}, ButtonRemove{};
    Part TooltipContainer{};
    engine::Ref<PopupAnimText> TooltipTemplate{};
    LabelPart CardCount{};  // its first child tells how many basic cards are added
    engine::Ref<PieChart> ClassChart{};
    engine::Ref<ItemList> HeroList{};
    Part NoFreeHero{};                                       // tells how to get more heroes
    std::vector<engine::Ref<HeroSlot>> HeroDisplayPoints{};  // by slot
    LabelPart LabelSort{}, LabelFilterOwn{};

    // ---- state ----
    std::shared_ptr<ServerDeck> CurrentDeck{};       // the player's draft: a copy of the saved deck
    std::shared_ptr<ServerGame> ContinueFromGame{};  // the battle that the player comes from; or none
    int SelectHeroSlot = -1;                         // the slot whose hero is being switched; -1: none

    // ---- what others call ----
    void SetDeckID(int32_t deckID);  // call it before Show; the deck has to exist
    using GUIScreen::Show;
    void Show() override;
    // After a battle: edits the given heroes of the deck, or all.
    void Show(std::shared_ptr<ServerGame> continueFromGame, std::optional<std::vector<int32_t>> heroIDs);
    void SaveDeck();
    bool ShowNewCards();  // shows the cards of the first hero with new cards; false if no hero has new cards
    void RefreshStarsAndTutorials();
    // The button of the filter that hides the card; none if the card is listed.
    Part FilterThatHides(const ServerCard& card) const;

    // ---- buttons ----
    void ClickDekcNameEdit();
    void ClickContinueToNewGame();
    void ClickDeckInfo();
    void ShowFullDeckMini();
    void ClickBackground();
    void ToggleMainSelection();
    void ShowMainSelection_Cards();
    void ShowMainSelection_Gear();
    void ShowMainSelection_Heroes(int slotID);
    void ClickHeroSlot(int slotID);
    void ClickHeroInfo(int slotID);
    void ClickHeroListSlot(const std::shared_ptr<ServerHero>& hero);

    // ---- the list of cards ----
    void ClickSort();
    void ClickFilter();              // switches to the next class
    void ClickFilterOwn();           // switches between all cards and those of the deck
    void ShowFilter();               // opens the choice of tags
    void ClickCard(ListItem* item);  // null: nothing is selected any more
    void ClickAddCard();
    void ClickRemoveCard();

    void OnAwake() override;
    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnClickBack() override;

  private:
    void OpenFor(std::shared_ptr<ServerGame> battle, std::optional<std::vector<int32_t>> heroIDs);
    void RefreshSwitchButtons();
    void RefreshTitle();
    std::string DeckIDForLog() const;
    std::shared_ptr<ServerDeck> Record() const;  // the saved deck that CurrentDeck is a copy of; or none
    void ChangeMainSelection(SelectList next);
    void ShowList(SelectList list, bool show);

    // PanelDeckManagerEditHeroes.cpp
    void ShowHeroes();
    void FillHeroList();
    void RefreshHeroButtons();

    // PanelDeckManagerEditList.cpp
    void StartList();
    void RefreshBaseCardList();  // finds the cards that the deck can take, after a change of heroes
    void UpdateCardList();
    bool FilterCard(const ServerCard& card) const;
    // Also true if no tags are chosen, or while ButtonTagFilter is hidden.
    bool HasChosenTags(const ServerCard& card) const;
    void RefreshFilter();
    void UpdateCardInfo(ListItem& item);

    // PanelDeckManagerEditCards.cpp
    void StartButtonPanel();
    std::shared_ptr<ServerCard> SelectedCard() const;  // or none
    void OnSelectionChanged(int count);
    void ClearSelection();
    void TakeBackButtonPanel();  // takes the panel with the buttons off its card, and hides it
    void RefreshButtonPanel();
    void EnableButtons(const ServerCard& card, bool instant);
    std::string WhyNotAdded(const ServerCard& card) const;
    void ShowCopiesChanged();
    int SlotWithNewCards() const;  // slot of the first hero with new cards that fit into the deck; -1: none
    int NextNewCard() const;       // index of the first new card in the list that can be added; -1: none
    engine::Routine GoOnToNewCard(std::shared_ptr<ServerCard> taken);
    std::shared_ptr<ServerCard> _openedByItself{};  // the new card that was opened without a tap, until the
                                                    // next tap
    void ShowTooltips(const GUICard& shown);
    void ClearTooltips();

    // PanelDeckManagerEditCounts.cpp
    void UpdateCardCounts();
    int32_t ShowClassChart();
    void ShowBasicCards(int32_t missing);

    bool _maySwitchHeroes = true;
    SelectList _currentSelectList = SelectList::None;
    CardChoice _choice{};
};
ENUM_NAMES(PanelDeckManagerEdit::SelectList, None, DeckCards, Equipment, Heroes)
