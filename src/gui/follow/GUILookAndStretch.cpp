/*
 * Moves the object to its start through GUIFollowTarget::Place, then turns and stretches it
 * towards the end point. The order matters, as the way to the end is measured from the position
 * just set. If both ends are given, LookTargetRect wins over the pointer.
 */
#include "gui/follow/GUILookAndStretch.h"

#include "engine/authored/Registry.h"
#include "engine/input/Input.h"
#include "gui/follow/GUIFollowTarget.h"

#include <algorithm>
#include <cmath>

AUTHORED(GUILookAndStretch, Component, FollowTargetRect, FollowTarget, FollowOffset, LookTargetRect,
         StretchWidth, FollowCursor, MinLength);

void GUILookAndStretch::OnLateFrame() {
    GUIFollowTarget::Place(Host(), FollowTargetRect.Get(), FollowTarget.Get(), FollowOffset);
    engine::RectTransform* rect = Host().Rect();
    if (!rect || (!LookTargetRect && !FollowCursor)) return;
    const glm::vec2 end =
        LookTargetRect ? glm::vec2(LookTargetRect->Transform().Position()) : engine::Input::Pointer();
    const glm::vec2 way = end - glm::vec2(rect->Position());
    if (way == glm::vec2(0)) return;
    const float angle = glm::degrees(std::atan2(way.y, way.x));
    // atan2 counts from the x axis, but the picture's length lies along y: an end straight above
    // gives 90 - 90 = 0.
    rect->SetAngles({0, 0, angle - 90});
    const float scale = rect->Scale().x;
    // The size is multiplied by the scale later, so a way of 300 at scale 2 needs a length of 150.
    const float length = scale != 0 ? glm::length(way) / scale : 0;
    rect->SetSize({StretchWidth, std::max(length, MinLength)});
}
