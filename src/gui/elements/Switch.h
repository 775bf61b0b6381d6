#pragma once
#include "engine/core/Object.h"

#include <type_traits>

// Shows or hides a part. Does nothing if the layout has no such part.
template <class Part>
void Switch(const engine::Ref<Part>& part, bool shown) {
    if (!part) return;
    if constexpr (std::is_same_v<Part, engine::Object>)
        part->SetActive(shown);
    else
        part->Host().SetActive(shown);
}
