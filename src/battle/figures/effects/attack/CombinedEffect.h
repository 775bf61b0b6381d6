#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An effect of several others. It ends with the last of them.
class CombinedEffect : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> EffectTemplate{};  // of each part

  protected:
    void Await(size_t instances);  // called before the first one begins; without any the effect ends at once
    void InstanceCompleted();
    virtual void OnLastInstance() { Completed(); }
    BaseEffectAttack* MakePart(glm::vec3 at) const;  // none without a template

  private:
    size_t _instanceCount = 0;  // the parts that are not over yet
};
