#pragma once
#include "engine/core/Event.h"
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"

#include <array>
#include <memory>
#include <vector>

class FilterRangeInt;
class GUICard;
class ListItem;
class PanelDeckManagerEdit;
class ScrollInfinite;
class ServerCard;
class ServerDeck;
namespace engine {
class Button;
class Label;
}  // namespace engine

// What the heroes of a deck wear: a weapon and another item each. A tap on a place opens the list of what
// fits there.
class SubPanelEquipment : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;
    using CardPointer = std::shared_ptr<ServerCard>;
    using CardPointers = std::vector<CardPointer>;

    engine::Event<> SelectionChanged{};  // a place was opened, filled or left

    // ---- set in the layout; lists have six parts: weapon and item of the first hero, of the second ... ----
    Part PanelEquipmentSlots{};
    engine::Ref<ScrollInfinite> CardList{};        // hidden with its parent
    engine::Ref<engine::Label> CardListMessage{};  // hidden with its parent
    engine::Ref<engine::Button> BackButton{};
    Part SlotCardTemplate{};
    std::vector<Part> AnchorPoints{};  // a hero's two points, for weapon and item, have the same parent
    std::vector<Part> SlotWarnings{};
    Part WearerTemplate{};  // names the hero who wears the card, if no copy is free
    std::shared_ptr<engine::Sound> ClickSlotSound{};
    engine::Ref<FilterRangeInt> GearFilterRarity{};

    int CurrentHeroSlot = -1;       // the slot whose list of gear is open; -1: none
    int CurrentEquipmentSlot = -1;  // 0: the weapon, 1: the other item

    void Show(std::shared_ptr<ServerDeck> deck);
    void Hide() override;  // hides only the filter
    void CancelEquipmentSelection();
    void RefreshCurrentCardList();
    GUICard* GetHeroSlot(int heroSlot, int equipmentSlot) const;

    void ClickEquipmentSlot(int heroSlot, ListItem& item);
    void ClickEquipmentCard(ListItem& item);
    void UpdateCardInfo(ListItem& item);

    void DoStart() override;

  private:
    void MakeSlotCards();
    void UpdateEquipmentSlot(int heroSlot, int equipmentSlot);
    CardPointers GenerateCardListForSlot(int heroSlot, int equipmentSlot) const;
    void ShowCards(const CardPointers& cards);
    void ShowWearer(const GUICard& card, const std::string& name) const;
    void HideEquipmentCardList();

    std::shared_ptr<ServerDeck> _currentDeck{};
    std::array<engine::Ref<GUICard>, 6> _guiCards{};  // one for each place; made with the first Show
    engine::Ref<GUICard> _currentSlotCard{};
    std::array<CardPointer, 2> _gearCards{}, _noGearCards{},
        _wornGearCards{};  // shown in an empty place: the player has gear for it, has none, or wears all
    CardPointer _unequipCard{};
};
