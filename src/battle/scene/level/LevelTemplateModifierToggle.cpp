/*
 * Applies a change at once, just like the initial value, and reports it as done before
 * RefreshAsAction returns.
 */
#include "battle/scene/level/LevelTemplateModifierToggle.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"

AUTHORED(LevelTemplateModifierToggle, LevelTemplateModifier);

void LevelTemplateModifierToggle::RefreshAsInit(std::string_view value) { Host().SetActive(value == "1"); }

void LevelTemplateModifierToggle::RefreshAsAction(std::string_view value, Done done) {
    RefreshAsInit(value);
    done(*this);
}
