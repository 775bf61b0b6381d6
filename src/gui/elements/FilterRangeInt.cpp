/*
 * Turns press, drag and release events into a range of option indices, kept in _valueMin and
 * _valueMax and shown by colour. A press sets both ends of the gesture, entering another option
 * during a drag moves the second end, and the release announces the range through SendIfChanged.
 * The press sets _allowFullRefresh and Send clears it, so one press leads to at most one
 * OnFilterChanged.
 */
#include "gui/elements/FilterRangeInt.h"

#include "engine/authored/Registry.h"

#include <algorithm>

AUTHORED(FilterRangeInt, GUIElement, OnFilterChanged, VisualObject, FilterOptions, ColorActive, ColorInactive,
         OnPressDown, OnPressUp, OnBeginDrag, OnEndDrag, OnPointerEnter, OnPointerLeave);

void FilterRangeInt::DoAwake() {
    Host().SetActive(false);
    if (VisualObject) VisualObject->SetActive(false);
    _valueMin = 0;
    _valueMax = LastOption();
}

void FilterRangeInt::OnEnabled() {
    if (VisualObject) VisualObject->SetActive(true);
    Refresh(false);
}

void FilterRangeInt::OnDisabled() {
    if (VisualObject) VisualObject->SetActive(false);
}

void FilterRangeInt::OnPressDown(int index) {
    _dragStartIndex = _dragEndIndex = index;
    _allowFullRefresh = true;
    RefreshOnDrag(false);
}

void FilterRangeInt::OnPressUp(int) { RefreshOnDrag(true); }

void FilterRangeInt::OnBeginDrag(int) {
    _dragging = true;
    _dragEndIndex = _currentIndex;
    RefreshOnDrag(false);
}

void FilterRangeInt::OnEndDrag(int) {
    _dragging = false;
    // OnPressUp comes first, and may have raised OnFilterChanged already.
    if (_allowFullRefresh) RefreshOnDrag(true);
}

void FilterRangeInt::OnPointerEnter(int index) {
    // Recorded outside a drag too, since OnBeginDrag takes it as the second end.
    _currentIndex = index;
    if (!_dragging) return;
    _dragEndIndex = index;
    RefreshOnDrag(false);
}

void FilterRangeInt::RefreshOnDrag(bool sendEvent) {
    // The ends are sorted here: a drag from 4 back to 2 gives the range 2 to 4.
    _valueMin = std::min(_dragStartIndex, _dragEndIndex);
    _valueMax = std::max(_dragStartIndex, _dragEndIndex);
    Refresh(sendEvent);
}

void FilterRangeInt::Refresh(bool sendEvent) {
    // Comes before the colouring, since SendIfChanged may widen the range to the whole row.
    if (sendEvent && _allowFullRefresh) SendIfChanged();
    for (int i = 0; i <= LastOption(); ++i)
        if (const auto& option = FilterOptions[static_cast<size_t>(i)])
            option->SetColor(_valueMin <= i && i <= _valueMax ? ColorActive : ColorInactive);
}

void FilterRangeInt::SendIfChanged() {
    engine::LogInfo("REFRESH " + std::to_string(_valueMin) + " " + std::to_string(_valueMax));
    if (_valueMin != _lastValueMin || _valueMax != _lastValueMax) {
        Send();
    } else if (_valueMin == _valueMax) {
        // With eight options, a tap on 3 when 3 to 3 was last announced ends here and gives 0 to
        // 7.
        _valueMin = 0;
        _valueMax = LastOption();
        Send();
    }
}

void FilterRangeInt::Send() {
    _allowFullRefresh = false;
    _lastValueMin = _valueMin;
    _lastValueMax = _valueMax;
    OnFilterChanged.Raise();
}
