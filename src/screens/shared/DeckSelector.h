#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "foundation/codes/HeroClass.h"

#include <cstdint>
#include <functional>
#include <glm/vec2.hpp>
#include <memory>
#include <vector>

class DeckSelectDragPage;
class DeckSelectItem;
class GUILookAndStretch;
class ServerDeck;
namespace engine {
class Animator;
class Label;
class Sound;
}  // namespace engine

// The player's decks, nine to a page, on every screen where he picks one. That screen sets what a deck needs,
// calls UpdateDecks to show them, and gets the tapped entry. New data from the server show at once. With
// ManageEnabled the player can also clear decks and copy one onto another; the screen saves them.
class DeckSelector : public engine::Component {
  public:
    using Part = engine::Ref<engine::Object>;
    using DeckCallback = std::function<void(DeckSelectItem&)>;
    static constexpr int DecksOfAPage = 9;

    // ---- how it works: set in the layout or by the screen ----
    bool ManageEnabled = false;
    bool DisableSaving = false;    // a deck that is being saved can't be picked
    bool OnlyValidActive = false;  // a deck that does not qualify can't be picked
    bool ShowIconNA = false;       // a sign on decks with three heroes that can't be picked
    bool AllowBuyPage = false;

    // ---- what a deck needs ----
    int32_t RequireHeroID = -1;    // a hero that the deck must have; below 1: any
    int32_t RequireLevel = -1;     // the level that its best hero must have reached
    int32_t RequireDeckSize = -1;  // the smallest number of cards
    int32_t MostHeroes = -1;       // the largest number of heroes; below 1: any
    // the deck needs heroes of each RequireClass, and none of any RequireNoClass
    std::vector<HeroClass> RequireClass{}, RequireNoClass{};

    // ---- set in the layout ----
    engine::Ref<DeckSelectItem> DeckSelectTemplate{};
    int Columns = 3;
    glm::vec2 EntrySize{0, 0};  // from one entry to the next, gaps included
    engine::Ref<engine::Animator> Animator{};
    std::shared_ptr<engine::Sound> SoundChangePage{};
    Part ButtonPageLeft{}, ButtonPageRight{};
    engine::Ref<DeckSelectDragPage> AreaDragLeft{}, AreaDragRight{};
    Part PageIndicator{};  // its children are dots, one for each page
    engine::Color PageIndicatorActive{}, PageIndicatorInactive{};
    Part PanelBuyExtraPage{};
    engine::Ref<engine::Label> ButtonBuyExtraPageGems{};
    Part PanelHelpText{};
    engine::Ref<GUILookAndStretch> DragArrow{};
    Part DragArrowCircle{}, DragArrowAnchorLeft{}, DragArrowAnchorRight{};

    // ---- what screens call ----
    void Init(DeckCallback clickDeck);  // makes the entries; call it once
    void UpdateDecks();
    std::vector<engine::Ref<DeckSelectItem>> Decks{};  // the entries, in the order of their places

    void ClickDeckPage(int pageMod);
    void ClickBuyExtraPage();

    // ---- managing (DeckSelectorManage.cpp) ----
    bool HearsHold(const DeckSelectItem& item) const;
    void EnableDeletemode(bool on);
    bool IsDragging() const { return static_cast<bool>(_draggedItem); }
    void SwitchPageByDrag(int pageMod) { ClickDeckPage(pageMod); }
    void OnItemLongPress(DeckSelectItem& item);
    void OnClickDeleteEnabled(DeckSelectItem&) { EnableDeletemode(false); }
    void OnClickDelete(DeckSelectItem& item);
    void OnBeginDragitem(DeckSelectItem& item);
    void OnEndDragItem(DeckSelectItem& item);
    void OnPointerEnterItem(DeckSelectItem& item);
    void OnPointerLeaveItem(DeckSelectItem& item);

    void OnEnabled() override { EndManaging(); }

  private:
    bool Qualifies(const ServerDeck& deck) const;
    void FillEntry(DeckSelectItem& entry, int32_t deckID);
    void RefreshDeckPageButtons();
    void ShowPageDots(int last);
    void ShowPurchase();
    void PageBought();

    // DeckSelectorManage.cpp
    void EndManaging();
    bool MayClearAny() const;
    void EnableEdgeDragging(bool on);
    void AnchorDragArrow();
    bool IsCopyTarget(const DeckSelectItem* item) const;
    void AskToCopy(int32_t from, int32_t to);
    void DoCopyDeck(int32_t from, int32_t to);
    void DoDeleteDeck(int32_t deckID);

    static int _currentDeckPage;  // shared by all selectors until the client ends
    DeckCallback _clickDeckCallback{};
    bool _deleteMode = false;
    engine::Ref<DeckSelectItem> _draggedItem{}, _hoverItem{};
    int32_t _draggedItemDeckID = 0;
};
