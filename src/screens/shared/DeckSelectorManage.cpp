// Clearing decks, and copying one onto another by dragging it there.
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/follow/GUILookAndStretch.h"
#include "screens/shared/DeckSelectDragPage.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/war/ServerWar.h"

#include <algorithm>

namespace {

// Looks up the deck by its id, as the record may have been replaced while a box was open.
std::shared_ptr<ServerDeck> DeckOf(int32_t deckID) {
    return Quillvane::GameManager::Campaign()->Decks.Get(deckID);
}

std::string Marked(const std::string& name) { return "<#E7D4BA><b>" + Util::Foreign(name) + "</b></color>"; }

// Names what is lost when another deck is copied onto this one.
std::string Replaced(const ServerDeck& deck, bool isDefense) {
    std::string heroes;
    for (const auto& [slot, hero] : deck.Heroes) heroes += (heroes.empty() ? "" : ", ") + hero->Name;
    return "\nThis replaces " + Marked(deck.GetPrintName()) + (heroes.empty() ? "" : ": " + heroes) +
           (isDefense ? ", who guard your keep." : ".");
}

void TellWhyDefenseStays() {
    MessageBox::Instance->Show("Defense party",
                               "The deck is chosen as your War Defense party, and cannot be cleared.", true);
}

}  // namespace

void DeckSelector::EndManaging() {
    _draggedItem = _hoverItem = {};
    if (DragArrow) DragArrow->Host().SetActive(false);
    EnableEdgeDragging(false);
    EnableDeletemode(false);
}

// ---- clearing ---------------------------------------------------------------------------------------------

bool DeckSelector::MayClearAny() const {
    return std::ranges::any_of(Decks, [](const auto& entry) { return entry->CanBeCleared(); });
}

bool DeckSelector::HearsHold(const DeckSelectItem& item) const {
    return ManageEnabled && (MayClearAny() || (item.Deck && ServerWar::IsDefenseDeck(item.DeckID)));
}

void DeckSelector::OnItemLongPress(DeckSelectItem& item) {
    if (!HearsHold(item)) return;
    if (MayClearAny())
        EnableDeletemode(true);
    else
        TellWhyDefenseStays();
}

void DeckSelector::EnableDeletemode(bool on) {
    _deleteMode = on;
    for (const auto& entry : Decks) entry->EnableDeleteMode(on);
}

void DeckSelector::OnClickDelete(DeckSelectItem& item) {
    if (!item.Deck || item.IsSaving()) return;
    if (ServerWar::IsDefenseDeck(item.DeckID)) return TellWhyDefenseStays();
    MessageBox::Instance->Show("Clear Party?",
                               "You have selected to clear:\n" +
                                   Marked(item.Deck->GetDisplayVersion().GetPrintName()) +
                                   "\nDo you wish to proceeed?",
                               true, [self = engine::Ref(*this), deckID = item.DeckID] {
                                   if (self) self->DoDeleteDeck(deckID);
                               });
}

void DeckSelector::DoDeleteDeck(int32_t deckID) {
    if (const auto deck = DeckOf(deckID); deck && !deck->Saving) deck->StartDraftVersion()->ClearDeck();
    EnableDeletemode(false);
    UpdateDecks();
}

// ---- copying ----------------------------------------------------------------------------------------------

void DeckSelector::OnBeginDragitem(DeckSelectItem& item) {
    if (!ManageEnabled) return;
    EnableDeletemode(false);
    if (!item.Deck) return;
    _draggedItem = item;
    _draggedItemDeckID = item.DeckID;
    if (!DragArrow) return;
    DragArrow->FollowTargetRect = item.Host();
    DragArrow->LookTargetRect = {};
    DragArrow->Host().SetActive(true);
    DragArrowCircle->SetActive(false);
    EnableEdgeDragging(true);
}

// No deck is copied onto a deck that is being saved: the server's answer would undo the copy.
bool DeckSelector::IsCopyTarget(const DeckSelectItem* item) const {
    return _draggedItem && item && item->Deck && item->DeckID != _draggedItemDeckID && !item->IsSaving();
}

void DeckSelector::OnPointerEnterItem(DeckSelectItem& item) {
    if (!ManageEnabled) return;
    _hoverItem = item;
    if (!DragArrow || !IsCopyTarget(&item)) return;
    DragArrow->LookTargetRect = item.Host();
    DragArrowCircle->SetActive(true);
}

void DeckSelector::OnPointerLeaveItem(DeckSelectItem& item) {
    if (!ManageEnabled || !(_hoverItem == &item)) return;
    _hoverItem = {};
    if (!DragArrow) return;
    DragArrow->LookTargetRect = {};
    DragArrowCircle->SetActive(false);
}

void DeckSelector::OnEndDragItem(DeckSelectItem&) {
    if (!ManageEnabled) return;
    EnableEdgeDragging(false);
    if (IsCopyTarget(_hoverItem.Get())) AskToCopy(_draggedItemDeckID, _hoverItem->DeckID);
    _draggedItem = {};
    if (DragArrow) DragArrow->Host().SetActive(false);
}

void DeckSelector::AskToCopy(int32_t from, int32_t to) {
    const ServerDeck& copied = DeckOf(from)->GetDisplayVersion();
    const auto target = DeckOf(to);
    if (ServerWar::IsDefenseDeck(to) && !copied.Valid)
        return MessageBox::Instance->Show(
            "Copy Failed", "You are attempting to copy an invalid party to your War Defense party.", true);
    if (target->GetDisplayVersion().IsEmpty()) return DoCopyDeck(from, to);
    MessageBox::Instance->Show("Copy Party?",
                               "You have selected to copy:\n" + Marked(copied.GetPrintName()) + " to " +
                                   Marked("Party #" + std::to_string(to)) + "\nDo you wish to proceeed?" +
                                   Replaced(target->GetDisplayVersion(), ServerWar::IsDefenseDeck(to)),
                               true, [self = engine::Ref(*this), from, to] {
                                   if (self) self->DoCopyDeck(from, to);
                               });
}

void DeckSelector::DoCopyDeck(int32_t from, int32_t to) {
    const auto copied = DeckOf(from), target = DeckOf(to);
    if (!copied || !target || target->Saving) return;
    const auto draft = target->StartDraftVersion();
    draft->CopyHeroAndCardDataFrom(copied->GetDisplayVersion());
    draft->SetName("");
    UpdateDecks();
}

// ---- dragging to another page -----------------------------------------------------------------------------

void DeckSelector::EnableEdgeDragging(bool on) {
    for (const auto& area : {AreaDragLeft, AreaDragRight})
        if (area) area->Host().SetActive(on);
}

// The arrow starts at the dragged deck, or at the edge behind which its page lies.
void DeckSelector::AnchorDragArrow() {
    if (!_draggedItem || !DragArrow) return;
    if (_draggedItem->DeckID == _draggedItemDeckID)
        DragArrow->FollowTargetRect = _draggedItem->Host();
    else if (AreaDragLeft && AreaDragRight)
        DragArrow->FollowTargetRect =
            _draggedItemDeckID < _draggedItem->DeckID ? DragArrowAnchorLeft : DragArrowAnchorRight;
}
