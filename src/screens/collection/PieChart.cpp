/*
 * Draws whole numbers as slices of a circle, sized by their share of the total. DoAwake fits the
 * arrays to the number of slices, and Refresh puts their values on screen; Clear alone changes
 * nothing visible. A lone slice gets no number and no divider.
 */
#include "screens/collection/PieChart.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/elements/UIFader.h"

#include <algorithm>
#include <numeric>
#include <utility>

AUTHORED(PieChart, GUIElement, Slices, Counters, Signs, FinalDivider, EmptyColor, TextColorStd, TextColorWarn,
         HideIfLowSlices);

namespace {

constexpr float FadeSeconds = 0.25F;

void Turn(engine::Object& part, float share) { part.Transform().SetLocalAngles({0, 0, share * 360}); }

}  // namespace

void PieChart::DoAwake() {
    Colors.resize(Slices.size());
    Values.resize(Slices.size());
    MinValues.resize(Slices.size());
    if (HideIfLowSlices) Host().SetActive(false);
}

void PieChart::setSign(int slice, std::shared_ptr<engine::Sprite> sign) {
    Signs.at(static_cast<size_t>(slice))->SetSprite(std::move(sign));
}

void PieChart::Clear() {
    std::ranges::fill(Values, 0);
    std::ranges::fill(MinValues, 0);
}

void PieChart::Hide() { Host().Get<UIFader>()->SetOpacity(0); }

void PieChart::Refresh() {
    const auto total = static_cast<float>(std::accumulate(Values.begin(), Values.end(), 0));
    const bool several = std::ranges::count_if(Values, [](int32_t value) { return value > 0; }) > 1;
    float start = 0;
    for (size_t i = 0; i < Values.size(); ++i) {
        engine::Image& slice = *Slices[i];
        engine::Label& counter = *Counters[i];
        const bool shown = Values[i] > 0;
        slice.Host().SetActive(shown);
        counter.Host().Parent()->SetActive(shown && several);
        if (!shown) continue;
        // With the values 3 and 1 the shares are 0.75 and 0.25. The slices are turned by 0 and 270
        // degrees, and their numbers by 135 and 315, which is the middle of each slice.
        const float share = static_cast<float>(Values[i]) / total;
        slice.SetFillAmount(share);
        slice.SetColor(Colors[i]);
        Turn(slice.Host(), start);
        counter.SetText(std::to_string(Values[i]));
        counter.SetColor(Values[i] < MinValues[i] ? TextColorWarn : TextColorStd);
        Turn(*counter.Host().Parent(), start + share / 2);
        // Turning the parent tilts the number with it, so its own angles are set back to zero to
        // keep it upright.
        counter.Host().Transform().SetAngles({0, 0, 0});
        start += share;
    }
    if (total == 0 && !Slices.empty()) {
        // With no values, the loop has switched this slice off. It is switched on again as a full
        // circle, so that the chart doesn't vanish.
        Slices[0]->Host().SetActive(true);
        Slices[0]->SetFillAmount(1);
        Slices[0]->SetColor(EmptyColor);
    }
    if (FinalDivider) FinalDivider->Host().SetActive(several);
    if (several || HideIfLowSlices) Host().Get<UIFader>()->Fade(0, FadeSeconds, several ? 1 : 0, true);
}
