#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/ui/Glance.h"
#include "gui/lists/IItemList.h"
#include "gui/lists/ListObject.h"

#include <functional>

// One entry of a list on the screen. The list binds the item to an object, and may later bind it to another.
class ListItem : public engine::Component, public engine::MeansSomething {
  public:
    using Function = std::function<void(ListItem&)>;

    ListObject BackingObject{};
    engine::Ref<engine::Object> Content{};  // the visible part of the item; by default its own object
    int ItemIndex = 0;                      // index of the object in the list

    void Init(IItemList* parentList, const ListObject& object, int index, int totalCount,
              AdjustItemFunction adjust, Function click, Function refresh);
    // Without an object, the item is switched off and keeps its old object; adjustments still run.
    void SetDisplayObject(const ListObject& object, int index, int totalCount);
    void Show(bool show);

    IItemList* ParentList() const { return _parentList.Get(); }
    bool Selected() const { return _selected; }
    void SetSelected(bool selected);
    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);

    // A number for what a tap does. It changes with the shown entry and with the selection.
    size_t Meaning(glm::vec2 at) const override;

    virtual void OnSelectChange(bool /*selected*/) {}
    virtual void OnEnabledChange(bool /*enabled*/) {}
    virtual void OnShow() {}
    virtual void OnHide() {}
    virtual void DoSetDisplayObject(const ListObject& object, int totalCount) = 0;
    virtual void RefreshDisplayObject() = 0;  // updates what the item shows of its object
    virtual void RefreshDynamicValues() {}    // updates timers and counts
    virtual int GetID() const { return 0; }
    virtual void ResetToStartState() {}
    // Called when an ItemList has made the item or taken it from the pool. ScrollInfinite does not call it.
    virtual void ResetOnSpawn() {}
    virtual void Remove();
    virtual void Click();
    virtual void Refresh();  // calls the list's refresh function

  protected:
    void ForgetFunctions();  // drops the functions that the last list has set
    Function _clickFunction{};
    Function _refreshFunction{};

  private:
    AdjustItemFunction _adjustItemFunction{};
    engine::Ref<IItemList> _parentList{};
    bool _selected = false;
    bool _enabled = true;
};
