// Which hero is in which slot of the deck, and the list to replace him.
#include "cards/CardBoxes.h"
#include "engine/data/NameOrder.h"
#include "foundation/text/UtilString.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ItemList.h"
#include "gui/models/ModelDisplayer.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/InGameMessage.h"
#include "screens/collection/HeroSlot.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/SubPanelEquipment.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <algorithm>

namespace {

// Fills the deck's slots with heroes and lets the player replace one in two steps, linked by
// SelectHeroSlot. ShowMainSelection_Heroes, which a tap on an empty slot also reaches, notes the
// slot and opens the list of heroes; ClickHeroListSlot then puts the chosen hero into that slot,
// rebuilds the cards on offer and returns to the cards. RefreshHeroButtons changes no data: it
// derives the marks on the slots from the open list, the chosen class and the slot open in
// EquipmentInterface.
void ShowOverlay(const engine::Component& button, bool show) {
    if (engine::Object* overlay = button.Host().Find("Overlay")) overlay->SetActive(show);
}

}  // namespace

void PanelDeckManagerEdit::ShowHeroes() {
    // If the screen returns before it has faded out, the old figures are still there.
    if (ModelDisplayer::Instance) ModelDisplayer::Instance->Disable(this);
    for (const auto& slot : HeroDisplayPoints) {
        const bool isVisible = CurrentDeck->IsSlotVisible(slot->SlotID);
        // Hidden slots are cleared, too, so that none keeps the hero of an earlier deck.
        slot->Clear();
        slot->Host().SetActive(isVisible);
        if (isVisible) slot->SetHero(CurrentDeck->Heroes.Get(slot->SlotID));
    }
    // An empty list makes ShowMainSelection_Heroes fill it anew from the campaign's current
    // heroes.
    HeroList->Clear();
}

// Models take long to load: the list is filled only when the player wants to switch a hero.
void PanelDeckManagerEdit::FillHeroList() {
    std::vector<std::shared_ptr<ServerHero>> heroes;
    for (const auto& [id, hero] : Quillvane::GameManager::Campaign()->Heroes) heroes.push_back(hero);
    std::ranges::stable_sort(heroes, engine::NameOrder(), &ServerHero::Name);
    HeroList->SetList(MakeListObjects(heroes));
}

// A slot without a hero leads to the choice of one; otherwise the cards are shown, filtered by the
// hero's class.
void PanelDeckManagerEdit::ClickHeroSlot(int slotID) {
    const HeroClass heroClass = CurrentDeck->GetSlotClass(slotID);
    if (heroClass == HeroClass::None) return ShowMainSelection_Heroes(slotID);
    _choice.Class = heroClass;
    ChangeMainSelection(SelectList::DeckCards);
}

void PanelDeckManagerEdit::ClickHeroInfo(int slotID) {
    if (const auto hero = CurrentDeck->Heroes.Get(slotID))
        CardBoxes::Instance().ShowHero(hero->Wearing(CurrentDeck->GetHeroEquipment(slotID)),
                                       HeroCard::ShowAs::Actual);
}

void PanelDeckManagerEdit::ShowMainSelection_Heroes(int slotID) {
    if (!_maySwitchHeroes) return;
    // Asking again for the slot that is already being switched cancels the switch.
    if (SelectHeroSlot == slotID) return ChangeMainSelection(SelectList::DeckCards);
    SelectHeroSlot = slotID;
    if (HeroList->ListItems.empty()) FillHeroList();
    const auto& ids = CurrentDeck->HeroIDs;
    bool hasFree = false;
    for (const auto& item : HeroList->ListItems) {
        const auto hero = item->BackingObject.As<ServerHero>();
        const auto place = std::ranges::find(ids, hero->HeroID);
        // A hero can be in one slot only, but the present hero of this slot stays available. With
        // HeroIDs 7, 9, 12 and slot 1, hero 9 is enabled, 7 and 12 are not, and hero 5 is enabled
        // and counts as free.
        item->SetEnabled(place == ids.end() || place - ids.begin() == slotID);
        hasFree |= place == ids.end();
    }
    NoFreeHero->SetActive(!hasFree);
    ChangeMainSelection(SelectList::Heroes);
}

void PanelDeckManagerEdit::ClickHeroListSlot(const std::shared_ptr<ServerHero>& hero) {
    if (SelectHeroSlot < 0) return;
    // Comes before SetHeroID, because it looks up the outgoing hero in HeroIDs. If the deck is
    // limited to certain heroes, the new one takes the old one's place there: 7, 9 becomes 7, 12
    // when 12 replaces 9.
    if (auto& shown = CurrentDeck->FilterHeroIDs)
        std::ranges::replace(*shown, CurrentDeck->HeroIDs[static_cast<size_t>(SelectHeroSlot)], hero->HeroID);
    if (const int32_t dropped = CurrentDeck->SetHeroID(SelectHeroSlot, hero->HeroID); dropped > 0)
        GUIRoot::Instance->ErrorMessage->Show("No room for " + std::to_string(dropped) +
                                                  UtilString::Plural(" card", dropped) + " of " +
                                                  hero->NameShort,
                                              "", 4, 1);
    HeroDisplayPoints[static_cast<size_t>(SelectHeroSlot)]->SetHero(hero);
    // The new hero may bring another class. UpdateCardList rebuilds the pool only if it is empty,
    // so it has to be renewed here, before the cards are shown.
    RefreshBaseCardList();
    _choice.Class = hero->Class;
    ChangeMainSelection(SelectList::DeckCards);
}

// Marks the heroes whom the lower half is about: the hero who is being replaced, heroes of the chosen class,
// or heroes whose gear is shown.
void PanelDeckManagerEdit::RefreshHeroButtons() {
    const bool isEquipment = _currentSelectList == SelectList::Equipment;
    const int open = EquipmentInterface->CurrentHeroSlot;
    for (const auto& slot : HeroDisplayPoints) {
        const int id = slot->SlotID;
        const bool isSwitched = _currentSelectList == SelectList::Heroes && SelectHeroSlot == id;
        // Several slots can match if their heroes share the class. Without a chosen class none
        // does, not even an empty slot, whose class is None as well.
        const bool isFiltered = _currentSelectList == SelectList::DeckCards &&
                                _choice.Class != HeroClass::None &&
                                CurrentDeck->GetSlotClass(id) == _choice.Class;
        slot->ButtonSelectHeroModel->SetInteractable(!isSwitched && !isFiltered);
        slot->DimModel(isSwitched);
        // A negative slot means that the gear of all heroes is shown, so each gear button is
        // marked.
        ShowOverlay(*slot->ButtonGear, isEquipment && (open < 0 || open == id));
        slot->ButtonSwitch->SetInteractable(!isSwitched);
        ShowOverlay(*slot->ButtonSwitch, isSwitched);
    }
}
