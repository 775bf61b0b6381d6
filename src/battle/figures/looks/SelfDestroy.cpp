/*
 * Removes the target when called, either back to its pool or by destroying it after Delay.
 */
#include "battle/figures/looks/SelfDestroy.h"

#include "engine/authored/Registry.h"
#include "engine/core/Pool.h"

AUTHORED(SelfDestroy, Component, RootObject, Delay, PoolObject, DoDestroy);

void SelfDestroy::DoDestroy() {
    engine::Object& target = RootObject ? *RootObject : Host();
    if (PoolObject)
        engine::Pool::Return(target);
    else
        engine::Destroy(target, Delay);
}
