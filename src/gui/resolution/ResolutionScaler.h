#pragma once
#include "engine/data/EnumNames.h"
#include "gui/resolution/ResolutionBase.h"

// Scales its object with the interface's ratio, or with ratios of its own.
class ResolutionScaler : public ResolutionBase {
  public:
    enum class ScaleTypeOption { Standard, Custom };

    ScaleTypeOption ScaleType = ScaleTypeOption::Standard;
    float RatioSmall = 0, RatioNormal = 0, RatioBig = 0;  // 0: the ratio of the interface

    // How much larger the object is than on a small screen. Effects on it are scaled by this.
    float ScaleFromSmall() const { return _scaleFromSmall; }

    void ReScale() override;

  private:
    float _scaleFromSmall = 1;
};
ENUM_NAMES(ResolutionScaler::ScaleTypeOption, Standard, Custom)
