#pragma once
#include "battle/figures/effects/BaseEffectAttack.h"

// An effect of several others. It ends with the last of them, whatever becomes of each.
class CombinedEffect : public BaseEffectAttack {
  public:
    engine::Ref<engine::Object> EffectTemplate{};  // of each part

  protected:
    void Await(size_t instances);  // before the first one begins; without any it ends at once
    void InstanceCompleted();
    virtual void OnLastInstance() { Completed(); }
    BaseEffectAttack* MakePart(glm::vec3 at) const;  // none without a template

  private:
    size_t _instanceCount = 0;  // that are not over yet
};
