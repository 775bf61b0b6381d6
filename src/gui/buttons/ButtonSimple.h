#pragma once
#include "engine/core/Component.h"
#include "engine/ui/Label.h"

#include <functional>
#include <string>

// A button with a text, which calls one function.
// No asset uses it yet.
class ButtonSimple : public engine::Component {
  public:
    engine::Ref<engine::Label> Label{};

    void Init(const std::string& label, std::function<void()> clickFunction);
    void ClickButton();

  private:
    std::function<void()> _clickFunction{};
};
