#pragma once
#include "engine/core/Component.h"

// A whole number on its object's label.
class ValueWidget : public engine::Component {
  public:
    void SetValue(int32_t value);
    void ModValue(int32_t difference) { SetValue(_value + difference); }
    int32_t Value() const { return _value; }

  private:
    int32_t _value = 0;
};
