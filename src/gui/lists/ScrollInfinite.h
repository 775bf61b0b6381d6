#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "engine/data/EnumNames.h"
#include "gui/lists/ScrollList.h"

#include <deque>
#include <glm/vec2.hpp>

namespace engine {
class Controller;
class ScrollView;
}  // namespace engine

// An item that slides into a new list with an animation of its own.
struct SlidesIn {
    virtual ~SlidesIn() = default;
    virtual void SetController(std::shared_ptr<engine::Controller> controller) = 0;
    virtual void SetDisabledColor(const engine::Color& color) = 0;
    virtual void ResetSlide() = 0;
    virtual void SlideIn(std::function<void()> done) = 0;
};

// Shows a list of any length with four items more than fill the view: an item that leaves the view at one end
// comes in again at the other. It is the content of a scroll view.
class ScrollInfinite : public ScrollList {
  public:
    enum class ScrollType { Horizontal, Vertical };

    // ---- set in the scene; sizes in layout units along the axis ----
    ScrollType Type = ScrollType::Horizontal;
    bool Reverse = false;  // true: the list begins at the right or top; false: at the left or bottom
    engine::Ref<engine::Object> ListElementTemplateSmall{},
        ListElementTemplateBig{};  // on small and big screens; null: ListElementTemplate
    float ElementSize = 100;
    float ElementSizeSmallScreen = 0, ElementSizeBigScreen = 0;  // 0: as ElementSize
    float ElementSpacing = 0, PaddingLeft = 0, PaddingRight = 0;
    bool CenterShort = false;  // a list that is shorter than the view stands in its middle
    std::shared_ptr<engine::Controller> AnimController{};  // animates items that slide in
    float InstantiateInterval = 0;                         // seconds between two items of a new list
    engine::Color ItemShadeColor{};                        // colour of disabled items

    engine::Event<> OnVisibleItemsChanged{};

    engine::Object* ListElementTemplateActual() const { return _template.Get(); }
    float ElementSizeActual() const { return _elementSize; }
    engine::ScrollView* ScrollRect() const { return _scrollRect.Get(); }

    // Shows a collection that has grown by `added` entries at one end. The entries in view stay where they
    // are. But while the first entry is in view or only just outside, entries added in front of it appear and
    // push the others on.
    void DoAddToList(std::vector<ListObject> collection, int added, bool atEnd);

    void DoAwake() override;
    void DoSetList(std::shared_ptr<IBackingList> list) override;
    void GoToIndex(int index) override;
    void BringIntoView(int index);  // scrolls only as far as needed to show the entry
    void ResizeElements();          // to be called after a change of ElementSize
    void ClearAndReset() override;
    ListObject GetBackingObject(int index) const override;
    ListItem* GetListItem(int index) const override;
    std::vector<ListItem*> GetListItems() const override;
    ListItem* RefreshListItem(int index) override;
    void RefreshItems() override;
    void ReloadAllItems() override;
    void OnLateFrame() override { FillView(); }

  private:
    struct Instance {
        int Index = 0;  // index of the entry that the item shows
        engine::Ref<ListItem> Item{};
    };
    int Count() const { return _backingList ? _backingList->GetTotalCount() : 0; }
    float SizeOnDevice() const;
    float Full() const { return _elementSize + ElementSpacing; }
    float Range() const;  // how far the list can be scrolled
    float Distance(int index) const;
    float ViewLength() const;
    void Measure();
    void SetLength(float length);
    void MakeInstances();
    void Bind(Instance& instance, int index);
    bool FillView();
    void Resize(float position);
    void Place(const Instance& instance) const;
    void Build();
    engine::Routine Reveal(std::vector<Instance> items);
    void Rebind(Instance& instance, int index);
    void OnScroll(glm::vec2 position);
    bool Follow(bool forward);
    void MoveTo(int first);
    void SetScrollPosition(float position);

    engine::Ref<engine::Object> _template{};
    engine::Ref<engine::ScrollView> _scrollRect{};
    std::shared_ptr<IBackingList> _backingList{};
    std::deque<Instance> _instances{};  // in the order of their entries, without a gap
    engine::RoutineHandle _reveal{};
    float _elementSize = 100, _scrollWidth = 0, _totalWidth = 0, _lastScrollPos = 0;
    bool _empty = true;  // the last list had no entries
};
ENUM_NAMES(ScrollInfinite::ScrollType, Horizontal, Vertical)
