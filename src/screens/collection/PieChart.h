#pragma once
#include "engine/core/Color.h"
#include "gui/elements/GUIElement.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

// Shows a slice for each value above 0, and the numbers if there are several slices. To fill the chart, call
// Clear, set the values, and call Refresh.
class PieChart : public GUIElement {
  public:
    // ---- set in the layout ----
    std::vector<engine::Ref<engine::Image>> Slices{};    // circles, each filled in part
    std::vector<engine::Ref<engine::Label>> Counters{};  // each in a holder that turns with its slice
    std::vector<engine::Ref<engine::Image>> Signs{};     // icons, for players who can't tell colours apart
    engine::Ref<engine::Image> FinalDivider{};           // where the last slice meets the first
    engine::Color EmptyColor{}, TextColorStd{}, TextColorWarn{};
    bool HideIfLowSlices = false;  // hides the chart while it has fewer than two slices

    std::vector<engine::Color> Colors{};
    std::vector<int32_t> Values{}, MinValues{};  // a number below its minimum is shown in TextColorWarn

    void setColor(int slice, engine::Color color) { Colors.at(static_cast<size_t>(slice)) = color; }
    void setSign(int slice, std::shared_ptr<engine::Sprite> sign);
    void setValue(int slice, int32_t value) { Values.at(static_cast<size_t>(slice)) = value; }
    void setMinValue(int slice, int32_t value) { MinValues.at(static_cast<size_t>(slice)) = value; }
    void Clear();
    void Hide() override;  // shows again with the next Refresh that finds several slices
    void Refresh();

    void DoAwake() override;
};
