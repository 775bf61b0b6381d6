#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

class AttackEffectTester;
namespace engine {
class Label;
}

// A button for each attack effect of the content. The tester fires the one that was tapped last.
class EffectList : public engine::Component {
  public:
    engine::Ref<AttackEffectTester> Tester{};
    engine::Ref<engine::Object> ButtonTemplate{};
    engine::Ref<engine::Label> Answer{};

    void OnCreated() override;

  private:
    void Choose(const std::string& effect);
};
