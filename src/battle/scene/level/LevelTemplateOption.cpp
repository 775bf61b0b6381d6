#include "battle/scene/level/LevelTemplateOption.h"

#include "engine/authored/Registry.h"

#include <algorithm>

AUTHORED(LevelTemplateOption, Component, OptionGroup);

void LevelTemplateOption::AddToJSON(Groups& groups) const { groups[OptionGroup].push_back(Host().Name()); }

bool LevelTemplateOption::SetDisplayed(const Names& chosen) {
    const bool shown = std::find(chosen.begin(), chosen.end(), Host().Name()) != chosen.end();
    if (shown)
        Host().SetActive(true);
    else
        engine::Destroy(Host());
    return shown;
}
