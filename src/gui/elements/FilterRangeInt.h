#pragma once
#include "engine/core/Event.h"
#include "engine/ui/Image.h"
#include "gui/elements/GUIElement.h"

#include <vector>

// A row of options from which the player picks a range: he presses one and drags over others. A tap on the
// only option that is chosen chooses the whole row again.
class FilterRangeInt : public GUIElement {
  public:
    engine::Event<> OnFilterChanged{};  // at the end of a gesture that has changed the range

    engine::Ref<engine::Object> VisualObject{};
    std::vector<engine::Ref<engine::Image>> FilterOptions{};
    engine::Color ColorActive{}, ColorInactive{};

    int ValueMin() const { return _valueMin; }
    int ValueMax() const { return _valueMax; }
    bool IsChanged() const { return _valueMin != 0 || _valueMax != LastOption(); }

    // Each option calls these when a finger touches it, with its index.
    void OnPressDown(int index);
    void OnPressUp(int index);
    void OnBeginDrag(int index);
    void OnEndDrag(int index);
    void OnPointerEnter(int index);
    void OnPointerLeave(int /*index*/) {}

    void Refresh(bool sendEvent);
    void RefreshOnDrag(bool sendEvent);

    void DoAwake() override;
    void OnEnabled() override;
    void OnDisabled() override;

  private:
    int LastOption() const { return static_cast<int>(FilterOptions.size()) - 1; }
    void SendIfChanged();
    void Send();

    int _valueMin = 0, _valueMax = 0;
    int _lastValueMin = -1, _lastValueMax = -1;  // the range that was last announced
    bool _dragging = false;
    bool _allowFullRefresh = false;  // the end of this gesture may raise OnFilterChanged
    int _currentIndex = -1;
    int _dragStartIndex = 0, _dragEndIndex = 0;
};
