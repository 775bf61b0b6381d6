/*
 * Lists the options of a board by group, then keeps or destroys each object according to the
 * chosen names.
 */
#include "battle/scene/level/LevelTemplateOption.h"

#include "engine/authored/Registry.h"

#include <algorithm>

AUTHORED(LevelTemplateOption, Component, OptionGroup);

bool LevelTemplateOption::IsIn(const Names& names, const std::string& name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

void LevelTemplateOption::AddToJSON(Groups& groups) const {
    // The lookup alone creates the entry, so an option without a group appears with an empty list.
    if (OptionGroup.empty())
        groups[Host().Name()];
    else
        groups[OptionGroup].push_back(Host().Name());
}

bool LevelTemplateOption::SetDisplayed(const Names& chosen) {
    const bool shown = IsIn(chosen, Host().Name());
    if (shown)
        Host().SetActive(true);
    else
        engine::Destroy(Host());
    return shown;
}
