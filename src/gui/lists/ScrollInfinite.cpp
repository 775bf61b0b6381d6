#include "gui/lists/ScrollInfinite.h"

#include "engine/animation/Controller.h"
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/ui/ScrollView.h"
#include "foundation/look/GameConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/lists/ScrollListSelector.h"
#include "gui/lists/ScrollScaler.h"

AUTHORED(ScrollInfinite, ScrollList, Type, Reverse, ListElementTemplateSmall, ListElementTemplateBig,
         ElementSize, ElementSizeSmallScreen, ElementSizeBigScreen, ElementSpacing, PaddingLeft, PaddingRight,
         CenterShort, AnimController, InstantiateInterval, ItemShadeColor);

namespace {

constexpr int ShortList = 4;  // lists with fewer entries than this are built with another sound
constexpr int Spare = 4;      // items beyond those that fill the view

SlidesIn* Sliding(const engine::Ref<ListItem>& item) { return dynamic_cast<SlidesIn*>(item.Get()); }

}  // namespace

void ScrollInfinite::DoAwake() {
    ScrollList::DoAwake();
    for (engine::Object* child : Host().Children()) engine::Destroy(*child);
    _scrollRect = Host().GetAbove<engine::ScrollView>();
    engine::Check(_scrollRect.Get() != nullptr, "No scroll view around " + Host().Path());

    _template = ListElementTemplate;
    if (const GameConfig* device = GameConfig::Instance.Get())
        if (const auto& own =
                device->Choose(ListElementTemplateSmall, ListElementTemplate, ListElementTemplateBig))
            _template = own;
    _elementSize = SizeOnDevice();
    _scrollRect->Moved.Remove(this);
}

float ScrollInfinite::SizeOnDevice() const {
    const GameConfig* device = GameConfig::Instance.Get();
    const float own = device ? device->Choose(ElementSizeSmallScreen, ElementSize, ElementSizeBigScreen) : 0;
    return own > 0 ? own : ElementSize;
}

void ScrollInfinite::ClearAndReset() {
    _reveal.Stop();
    _instances.clear();
    DoAwake();
}

// ---- building ---------------------------------------------------------------------------------------------

void ScrollInfinite::DoSetList(std::shared_ptr<IBackingList> list) {
    Host().SetActive(false);
    _reveal.Stop();
    _scrollRect->Moved.Remove(this);
    _empty = list->GetTotalCount() < 1;
    if (_empty) {
        SetLength(1);  // an empty list can't be scrolled
        return;
    }
    Host().SetActive(true);
    for (const Instance& instance : _instances) instance.Item->ResetToStartState();
    _backingList = std::move(list);
    Build();
}

void ScrollInfinite::Build() {
    if (InstantiateSoundSingle && InstantiateSoundMore)
        AudioUtil::PlayClipAt(Count() < ShortList ? InstantiateSoundSingle : InstantiateSoundMore, {0, 0, 0},
                              1);
    _scrollWidth = ViewLength();
    Measure();
    _scrollRect->StopMovement();
    SetScrollPosition(0);
    ScrollPosition = _lastScrollPos = 0;
    for (const Instance& instance : _instances) {
        if (SlidesIn* card = Sliding(instance.Item)) card->ResetSlide();
        instance.Item->Host().SetActive(false);
    }
    MakeInstances();

    for (const Instance& instance : _instances)
        for (const ListItem::Function& initialize : InitializeItemHandler) initialize(*instance.Item);
    int index = 0;
    for (Instance& instance : _instances) {
        Bind(instance, index++);
        instance.Item->Host().SetActive(false);
    }
    _scrollRect->Moved.Add(this, [this](glm::vec2 position) { OnScroll(position); });
    _reveal = engine::StartRoutineFor(Host(), Reveal({_instances.begin(), _instances.end()}));
}

void ScrollInfinite::Bind(Instance& instance, int index) {
    instance.Index = index;
    Place(instance);
    engine::Object& object = instance.Item->Host();
    if (auto* scaler = object.Get<ScrollScaler>()) scaler->SetOn(true);
    if (SlidesIn* card = Sliding(instance.Item)) card->SetDisabledColor(ItemShadeColor);
    instance.Item->Init(
        this, GetBackingObject(index), index, Count(), AdjustItemFunction,
        [this](ListItem& item) { ClickItem(item); }, [this](ListItem& item) { RefreshItem(item); });
    if (Selector()) instance.Item->SetSelected(Selector()->IsSelected(index));
    object.SetName("CR: " + std::to_string(index));
}

void ScrollInfinite::MakeInstances() {
    const auto wanted = static_cast<size_t>(_scrollWidth / Full() + Spare);
    while (_instances.size() < wanted) {
        engine::Object& object = engine::Copy(*_template, &Host());
        engine::Ref<ListItem> item = object.Get<ListItem>();
        engine::Check(item.Get() != nullptr, "No list item on the template of " + Host().Path());
        if (SlidesIn* card = AnimController ? Sliding(item) : nullptr) card->SetController(AnimController);
        object.SetActive(false);
        _instances.push_back({0, item});
    }
}

// Shows the items one after the other, except those that scrolling has shown meanwhile.
engine::Routine ScrollInfinite::Reveal(std::vector<Instance> items) {
    for (const Instance& instance : items) {
        if (instance.Index >= Count()) break;
        co_await engine::Seconds(InstantiateInterval);
        if (!instance.Item) continue;
        engine::Object& object = instance.Item->Host();
        if (object.IsActive() || instance.Item->ItemIndex >= Count()) continue;
        object.SetActive(true);
        if (SlidesIn* card = Sliding(instance.Item)) card->SlideIn({});
    }
}

// ---- places and sizes -------------------------------------------------------------------------------------

float ScrollInfinite::ViewLength() const {
    const glm::vec2 view = _scrollRect->ViewSize();
    return Type == ScrollType::Horizontal ? view.x : view.y;
}

void ScrollInfinite::Measure() {
    _totalWidth = PaddingLeft + static_cast<float>(Count()) * Full() - ElementSpacing + PaddingRight;
    // At least as long as the view, so that a short list with Reverse begins at the view's right or top edge.
    SetLength(std::max(_totalWidth, _scrollWidth));
}

void ScrollInfinite::SetLength(float length) {
    if (Type == ScrollType::Horizontal)
        Host().Rect()->SetWidth(length);
    else
        Host().Rect()->SetHeight(length);
}

float ScrollInfinite::Distance(int index) const {
    const float room = CenterShort ? std::max(_scrollWidth - _totalWidth, 0.0F) / 2 : 0;
    return room + PaddingLeft + _elementSize / 2 + Full() * static_cast<float>(index);
}

float ScrollInfinite::Range() const { return std::max(_totalWidth - _scrollWidth, 0.0F); }

void ScrollInfinite::SetScrollPosition(float position) {
    const float part = Range() > 0 ? std::clamp(position / Range(), 0.0F, 1.0F) : 0;
    const float along = Reverse ? 1 - part : part;
    if (Type == ScrollType::Horizontal)
        _scrollRect->SetHorizontal(along);
    else
        _scrollRect->SetVertical(along);
}

void ScrollInfinite::Place(const Instance& instance) const {
    engine::RectTransform& rect = *instance.Item->Host().Rect();
    const float distance = (Reverse ? -1.0F : 1.0F) * Distance(instance.Index);
    const float edge = Reverse ? 1 : 0;
    if (Type == ScrollType::Horizontal) {
        rect.SetAnchors({edge, 1 - edge}, {edge, 1});
        rect.SetSizeDelta({_elementSize, 0});
        rect.SetAnchoredPosition({distance, -Host().Rect()->SizeDelta().y / 2});
    } else {
        rect.SetAnchors({0, edge}, {1, edge});
        rect.SetSizeDelta({0, _elementSize});
        rect.SetAnchoredPosition({0, distance});
    }
}

// Adapts to the size of the view, which a layout sets once it is visible, and again when the screen is
// turned. Returns false if the size has not changed or there are no items.
bool ScrollInfinite::FillView() {
    if (_instances.empty() || ViewLength() == _scrollWidth) return false;
    _scrollWidth = ViewLength();
    Measure();
    for (const Instance& instance : _instances) Place(instance);
    const size_t before = _instances.size();
    MakeInstances();
    for (size_t i = before; i < _instances.size(); ++i) {
        for (const ListItem::Function& initialize : InitializeItemHandler) initialize(*_instances[i].Item);
        Bind(_instances[i], _instances[i - 1].Index + 1);
    }
    SetScrollPosition(std::min(ScrollPosition, Range()));
    _lastScrollPos = Range() + 1;  // as if scrolled back: earlier entries may fit
    OnScroll(_scrollRect->Position());
    return true;
}

void ScrollInfinite::ResizeElements() {
    const float before = Full();
    _elementSize = SizeOnDevice();
    if (Full() == before || _instances.empty()) return;
    ScrollPosition *= Full() / before;
    _scrollWidth = 0;  // lets FillView place everything anew
    FillView();
    for (ListItem* item : GetListItems())
        if (item->BackingObject) item->RefreshDisplayObject();
}

// ---- scrolling --------------------------------------------------------------------------------------------

void ScrollInfinite::OnScroll(glm::vec2 position) {
    if (FillView()) return;  // FillView has called this for the new length
    const float along = Type == ScrollType::Horizontal ? position.x : position.y;
    ScrollPosition = (Reverse ? 1 - along : along) * Range();
    if (_instances.empty()) return;
    if (Follow(ScrollPosition > _lastScrollPos)) OnVisibleItemsChanged.Raise();
    ScrollDone.Raise(_instances.front().Index, _instances.back().Index);
    _lastScrollPos = ScrollPosition;
}

// Moves items that have scrolled out of the view to its other end. At most two stay before the view; at the
// end of the list more stay, as no items follow. Returns whether an item was moved.
bool ScrollInfinite::Follow(bool forward) {
    const int first = _instances.front().Index;
    const float before = (ScrollPosition - Full() - Distance(0)) / Full();
    const int last = Count() - static_cast<int>(_instances.size());
    const int wanted = forward ? std::clamp(static_cast<int>(std::ceil(before)), first, std::max(last, first))
                               : std::clamp(static_cast<int>(std::floor(before)), 0, first);
    if (wanted == first) return false;
    MoveTo(wanted);
    return true;
}

// Binds each item once at most, however far the list is scrolled.
void ScrollInfinite::MoveTo(int first) {
    const int size = static_cast<int>(_instances.size());
    if (std::abs(first - _instances.front().Index) >= size) {
        for (int i = 0; i < size; ++i) Rebind(_instances[static_cast<size_t>(i)], first + i);
        return;
    }
    while (_instances.front().Index < first) {
        Instance instance = _instances.front();
        _instances.pop_front();
        _instances.push_back(instance);
        Rebind(_instances.back(), _instances[_instances.size() - 2].Index + 1);
    }
    while (_instances.front().Index > first) {
        Instance instance = _instances.back();
        _instances.pop_back();
        _instances.push_front(instance);
        Rebind(_instances.front(), _instances[1].Index - 1);
    }
}

void ScrollInfinite::Rebind(Instance& instance, int index) {
    instance.Index = index;
    Place(instance);
    instance.Item->SetDisplayObject(GetBackingObject(index), index, Count());
    instance.Item->Host().SetName("Item: " + std::to_string(index));
    ScrollListItemSet.Raise(*instance.Item);
}

void ScrollInfinite::GoToIndex(int index) {
    const float position = Distance(index) - _scrollWidth / 2;
    engine::LogInfo("GO TO : " + std::to_string(index) + " " +
                    std::to_string(Range() > 0 ? position / Range() : 0));
    SetScrollPosition(position);
}

void ScrollInfinite::BringIntoView(int index) {
    const float start = Distance(index) - Full() / 2, end = start + Full();
    if (start < ScrollPosition)
        SetScrollPosition(std::max(start, 0.0F));
    else if (end > ScrollPosition + _scrollWidth)
        SetScrollPosition(std::min(end - _scrollWidth, Range()));
}

void ScrollInfinite::DoAddToList(std::vector<ListObject> collection, int added, bool atEnd) {
    auto list = std::make_shared<BaseBackingList>(std::move(collection));
    if (_empty || Count() < 1) return DoSetList(std::move(list));
    const float position = _lastScrollPos;
    const auto seen = std::ranges::find_if(_instances, [&](const Instance& instance) {
        return Distance(instance.Index) > ScrollPosition - Full();
    });
    // While the first entry is in view or only just outside, the scroll position stays, and entries added in
    // front appear.
    const bool stays = atEnd || (seen != _instances.end() && seen->Index == 0);
    _backingList = std::move(list);
    Measure();
    SetScrollPosition(stays ? position : position + Full() * static_cast<float>(added));
    // The items move on with their entries, but not beyond the end of the list.
    const int last = std::max(Count() - static_cast<int>(_instances.size()), 0);
    const int moved = stays ? 0 : std::clamp(last - _instances.front().Index, 0, added);
    for (Instance& instance : _instances)
        if (!atEnd || !instance.Item->Host().IsActive()) Rebind(instance, instance.Index + moved);
    if (atEnd) _lastScrollPos -= 0.1F;  // as if scrolled on: new entries may be in view
    OnScroll(_scrollRect->Position());
}

// ---- entries and items ------------------------------------------------------------------------------------

ListObject ScrollInfinite::GetBackingObject(int index) const {
    return index < 0 || index >= Count() ? ListObject() : _backingList->GetItem(index);
}

ListItem* ScrollInfinite::GetListItem(int index) const {
    if (index >= Count()) return nullptr;  // spare items show nothing
    const auto found = std::ranges::find(_instances, index, &Instance::Index);
    return found == _instances.end() ? nullptr : found->Item.Get();
}

std::vector<ListItem*> ScrollInfinite::GetListItems() const {
    std::vector<ListItem*> items;
    items.reserve(_instances.size());
    for (const Instance& instance : _instances) items.push_back(instance.Item.Get());
    return items;
}

ListItem* ScrollInfinite::RefreshListItem(int index) {
    ListItem* item = GetListItem(index);
    if (item) item->Refresh();
    return item;
}

void ScrollInfinite::RefreshItems() {
    for (ListItem* item : GetListItems())
        if (item->BackingObject) item->Refresh();  // a spare item may never have shown an entry
}

void ScrollInfinite::ReloadAllItems() {
    if (!_backingList) return;
    const float length = _totalWidth, position = ScrollPosition;
    Measure();
    if (_totalWidth != length) return Resize(position);
    for (ListItem* item : GetListItems())
        if (item->BackingObject) item->RefreshDisplayObject();
}

// For a list whose length has changed: keeps the scroll position, if the list is still long enough.
void ScrollInfinite::Resize(float position) {
    SetScrollPosition(position);
    for (Instance& instance : _instances) Rebind(instance, instance.Index);
    // Makes OnScroll move the items as if the list had been scrolled on or, at its end, scrolled back.
    _lastScrollPos = position < Range() ? position - 1 : Range() + 1;
    OnScroll(_scrollRect->Position());
}
