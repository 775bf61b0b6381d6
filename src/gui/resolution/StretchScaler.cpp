/*
 * Compares the stretched width with the last one used in each late frame after the first, and
 * rescales only on a change. Forget starts this over for a new or pooled object.
 */
#include "gui/resolution/StretchScaler.h"

#include "engine/authored/Registry.h"

AUTHORED(StretchScaler, Component, BaseWidth, StretchObject, CanvasGroup);

void StretchScaler::Forget() {
    _width = -1;
    _firstFrame = true;
    if (CanvasGroup) CanvasGroup->SetAlpha(0);
}

void StretchScaler::OnLateFrame() {
    // The layout has not stretched anything yet in the first frame.
    if (!std::exchange(_firstFrame, false)) Refresh();
}

void StretchScaler::Refresh() {
    const engine::RectTransform* stretched = StretchObject ? StretchObject->Rect() : nullptr;
    if (!stretched || BaseWidth <= 0) return;
    const float width = stretched->SizeDelta().x;
    if (width == _width) return;
    _width = width;
    // A width of 250 with a BaseWidth of 100 gives scale 2.5.
    Host().Transform().SetLocalScale(width / BaseWidth);
    if (CanvasGroup) CanvasGroup->SetAlpha(1);
}
