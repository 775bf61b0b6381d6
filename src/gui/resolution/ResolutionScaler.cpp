/*
 * Turns a ratio into the object's scale and derives a second factor for effects, both worked out
 * anew on each call.
 */
#include "gui/resolution/ResolutionScaler.h"

#include "engine/authored/Registry.h"
#include "foundation/look/GameConfig.h"

#include <algorithm>

AUTHORED(ResolutionScaler, ResolutionBase, ScaleType, RatioSmall, RatioNormal, RatioBig);

namespace {

float HalfWay(float ratio) { return 0.5f + 0.5f * std::clamp(ratio, 0.f, 1.f); }

}  // namespace

void ResolutionScaler::ReScale() {
    const GameConfig* device = GameConfig::Instance.Get();
    if (!device) return;
    float ratio = device->Ratio();
    float divisor = 0;
    if (ScaleType == ScaleTypeOption::Custom) {
        const float own = device->Choose(RatioSmall, RatioNormal, RatioBig);
        if (own > 0) ratio = own;
        if (RatioSmall > 1) divisor = RatioSmall;
    }
    if (divisor == 0) divisor = HalfWay(ratio);
    // A ratio of 0.6 gives 0.5 + 0.3 = 0.8. A ratio of 1.5 is used as it is, while HalfWay clamps
    // it to a divisor of 1.
    const float scale = ratio > 1 ? ratio : HalfWay(ratio);
    Host().Transform().SetLocalScale(scale);
    _scaleFromSmall = scale / divisor;
}
