#pragma once
#include "engine/data/EnumNames.h"
#include "gui/resolution/ResolutionBase.h"

// Scales its object by the interface's ratio or by ratios of its own. Ratios from 0 to 1 give scales from 0.5
// to 1.
// No asset uses it yet.
class ResolutionScaler : public ResolutionBase {
  public:
    enum class ScaleTypeOption { Standard, Custom };

    ScaleTypeOption ScaleType = ScaleTypeOption::Standard;
    float RatioSmall = 0, RatioNormal = 0, RatioBig = 0;  // 0: the ratio of the interface

    // A scale for effects on the object: the object's own scale, but at least 1. If ScaleType is Custom and
    // RatioSmall is above 1, it is the object's own scale divided by RatioSmall.
    float ScaleFromSmall() const { return _scaleFromSmall; }

    void ReScale() override;

  private:
    float _scaleFromSmall = 1;
};
ENUM_NAMES(ResolutionScaler::ScaleTypeOption, Standard, Custom)
