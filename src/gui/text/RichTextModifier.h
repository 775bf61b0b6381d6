#pragma once
#include "engine/core/Component.h"

// Changes the look of a rich text. This base class changes nothing.
// No asset uses it yet.
class RichTextModifier : public engine::Component {
  public:
    virtual void Refresh() {}
};
