#pragma once
#include "engine/core/Component.h"

// Changes the look of a rich text. The base leaves it as it is.
class RichTextModifier : public engine::Component {
  public:
    virtual void Refresh() {}
};
