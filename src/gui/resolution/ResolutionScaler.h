#pragma once
#include "engine/data/EnumNames.h"
#include "gui/resolution/ResolutionBase.h"

// Scales its object by the interface's ratio or by ratios of its own. Ratios from 0 to 1 give scales from 0.5
// to 1.
class ResolutionScaler : public ResolutionBase {
  public:
    enum class ScaleTypeOption { Standard, Custom };

    ScaleTypeOption ScaleType = ScaleTypeOption::Standard;
    float RatioSmall = 0, RatioNormal = 0, RatioBig = 0;  // 0: the ratio of the interface

    // A scale for effects on the object. If RatioSmall is above 1: the object's own, divided by RatioSmall.
    // Else the object's own, but 1 at least.
    float ScaleFromSmall() const { return _scaleFromSmall; }

    void ReScale() override;

  private:
    float _scaleFromSmall = 1;
};
ENUM_NAMES(ResolutionScaler::ScaleTypeOption, Standard, Custom)
