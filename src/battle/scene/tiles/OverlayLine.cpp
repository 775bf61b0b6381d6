#include "battle/scene/tiles/OverlayLine.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"

AUTHORED(OverlayLine, Component);

engine::Ref<OverlayLine> OverlayLine::Instance;

void OverlayLine::OnCreated() {
    if (engine::BecomeInstance(*this)) Hide();
}

void OverlayLine::TracePath(const Coordinate&, const PathNode&) {}

void OverlayLine::Hide() { Host().SetActive(false); }
