#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/OrderedMap.h"

#include <string>
#include <vector>

// A part of a board that the server may choose by the name of its object. The object is destroyed if it is
// not chosen. The options for materials and splat maps keep their object: the server chooses the material or
// the picture by its name.
class LevelTemplateOption : public engine::Component {
  public:
    using Names = std::vector<std::string>;
    // The choices of each group, by the group's name. An option without a group is listed by its own name,
    // with no choices.
    using Groups = engine::OrderedMap<std::string, Names>;

    std::string OptionGroup{};  // empty: this option is on or off by itself

    virtual void AddToJSON(Groups& groups) const;
    virtual bool SetDisplayed(const Names& chosen);  // true if one of the chosen names is this option's

  protected:
    static bool IsIn(const Names& names, const std::string& name);
};
