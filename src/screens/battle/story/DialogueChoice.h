#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <string>

namespace engine {
class Button;
class Label;
}  // namespace engine

// One answer that the player may give.
class DialogueChoice : public engine::Component {
  public:
    using Callback = std::function<void(int32_t)>;

    engine::Ref<engine::Label> Text{};
    engine::Ref<engine::Button> Button{};
    engine::Color DisableColor{};           // the colour of an answer whose conditions are not met
    engine::Ref<engine::Object> RedLine{};  // strikes the text out
    int32_t OptionID = 0;

    struct Option {
        int32_t ID = 0;
        std::string Text{};
        bool Seen = false;
        bool Closed = false;     // its conditions are not met
        bool StruckOut = false;  // only another answer can be chosen
    };
    void Init(const Option& option, Callback clickCallback);
    void Click();

  private:
    Callback _clickCallback{};
};
