#pragma once
#include "engine/core/Object.h"

#include <type_traits>

// Shows or hides a part that a layout may leave out.
template <class Part>
void Switch(const engine::Ref<Part>& part, bool shown) {
    if (!part) return;
    if constexpr (std::is_same_v<Part, engine::Object>)
        part->SetActive(shown);
    else
        part->Host().SetActive(shown);
}
