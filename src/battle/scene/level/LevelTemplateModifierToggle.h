#pragma once
#include "battle/scene/level/LevelTemplateModifier.h"

// A part that shows only for the value "1".
// No asset uses it yet.
class LevelTemplateModifierToggle : public LevelTemplateModifier {
  public:
    void RefreshAsInit(std::string_view value) override;
    void RefreshAsAction(std::string_view value, Done done) override;
};
