#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An effect made of several others. It ends with the last of them.
class CombinedEffect : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> EffectTemplate{};  // the template of each part

  protected:
    void Await(size_t instances);  // called before the first part begins; 0 parts end the effect at once
    void InstanceCompleted();
    virtual void OnLastInstance() { Completed(); }
    BaseEffectAttack* MakePart(glm::vec3 at) const;  // null if EffectTemplate is empty or is no attack effect

  private:
    size_t _instanceCount = 0;  // the parts that are not over yet
};
