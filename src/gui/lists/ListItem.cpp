/*
 * Binds one list item to an object and passes changes of state on to its virtual methods. Init
 * stores the list and its functions and then calls SetDisplayObject, which can bind the item again
 * later with the same functions. EntryOf tells entries apart, both for holding back taps and for
 * Meaning.
 */
#include "gui/lists/ListItem.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/ui/PointerEvents.h"

#include <functional>

AUTHORED(ListItem, Component, Content, Click);

namespace {

// The ID of the shown entry or, without one, the address of its object. Only an ID stays the same when the
// list is filled with new objects.
size_t EntryOf(const ListItem& item) {
    const int id = item.GetID();
    return id != 0 ? static_cast<size_t>(id) : std::hash<const void*>()(item.BackingObject.Address());
}

// Makes a new entry ignore taps until the player can have seen it.
void ComesAnew(const engine::Object& item) {
    for (engine::HearsClick* hears : item.GetAllBelow<engine::HearsClick>()) hears->There.Begin();
}

}  // namespace

void ListItem::Init(IItemList* parentList, const ListObject& object, int index, int totalCount,
                    AdjustItemFunction adjust, Function click, Function refresh) {
    // A reused item may still be disabled; the selection is not reset here.
    SetEnabled(true);
    _adjustItemFunction = std::move(adjust);
    _parentList = parentList;
    _clickFunction = std::move(click);
    _refreshFunction = std::move(refresh);
    if (!Content) Content = Host();
    // Comes last, as it runs the parent's adjustments and the function stored above.
    SetDisplayObject(object, index, totalCount);
}

void ListItem::SetDisplayObject(const ListObject& object, int index, int totalCount) {
    const auto adjust = [&](auto functions) {  // a copy: a function may set others
        for (const AdjustItemFunction& function : functions) function(*this, index, totalCount);
    };
    // These functions still find the previous ItemIndex and BackingObject in the item.
    if (_parentList) adjust(_parentList->GetAdjustPre());
    ItemIndex = index;
    Host().SetActive(static_cast<bool>(object));
    if (object) {
        // Must be read before BackingObject changes, or a new entry could not be told from the old
        // one.
        const size_t before = EntryOf(*this);
        BackingObject = object;
        DoSetDisplayObject(object, totalCount);
        if (EntryOf(*this) != before) ComesAnew(Host());
    }
    if (_parentList) adjust(_parentList->GetAdjustPost());
    if (_adjustItemFunction) _adjustItemFunction(*this, index, totalCount);
}

void ListItem::SetSelected(bool selected) {
    if (_selected == selected) return;
    _selected = selected;
    OnSelectChange(selected);
}

void ListItem::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    OnEnabledChange(enabled);
}

// Doubling frees the lowest bit for the selection: entry 7 gives 14, or 15 when selected.
size_t ListItem::Meaning(glm::vec2) const { return 2 * EntryOf(*this) + (_selected ? 1 : 0); }

void ListItem::Show(bool show) {
    if (Host().IsActive() == show) return;
    engine::LogInfo(std::string("LISTITEM ENABLED: ") + (show ? "True" : "False"));
    Host().SetActive(show);
    show ? OnShow() : OnHide();
}

void ListItem::Remove() { engine::Destroy(Host()); }

void ListItem::Click() {
    if (_parentList) _parentList->ClickItem(*this);
}

void ListItem::Refresh() {
    if (_refreshFunction) _refreshFunction(*this);
}

void ListItem::ForgetFunctions() {
    // The parent list stays, so Click still reaches it.
    _clickFunction = _refreshFunction = {};
    _adjustItemFunction = {};
}
