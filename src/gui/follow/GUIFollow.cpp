/*
 * Copies the target's x, y or both each frame and leaves the other coordinates alone; without a
 * Target nothing moves.
 */
#include "gui/follow/GUIFollow.h"

#include "engine/authored/Registry.h"

AUTHORED(GUIFollow, Component, Target, FollowX, FollowY);

void GUIFollow::OnFrame() {
    if (!Target) return;
    const glm::vec3 there = Target->Transform().Position();
    glm::vec3 here = Host().Transform().Position();
    if (FollowX) here.x = there.x;
    if (FollowY) here.y = there.y;
    Host().Transform().SetPosition(here);
}
