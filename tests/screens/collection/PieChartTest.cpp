/*
 * Builds a three-slice chart from markup, feeds it card counts with their minimums, and compares a
 * short text of what is on screen with an expected string. SetUp wakes the fader and the chart by
 * hand. Shown clears, fills and refreshes the chart and lets frames pass before it reads slices
 * and labels, so one test can call it several times on the same chart.
 */
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/elements/UIFader.h"
#include "screens/collection/PieChart.h"
#include "support/UiTest.h"

#include <fmt/format.h>

#include <array>

namespace {

class PieChartTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        Chart = Load(R"(<widget name="Chart"><CanvasGroup/><UIFader/>
            <PieChart Slices="A; B; C" Counters="NA; NB; NC" FinalDivider="Divider" HideIfLowSlices="true"
                      EmptyColor="#333333" TextColorStd="#ffffff" TextColorWarn="#ff0000"/>
            <widget name="A"><Image/></widget><widget name="B"><Image/></widget><widget name="C"><Image/></widget>
            <widget><widget name="NA"><Label/></widget></widget><widget><widget name="NB"><Label/></widget></widget>
            <widget><widget name="NC"><Label/></widget></widget><widget name="Divider"><Image/></widget></widget>)")
                    .GetBelow<PieChart>(engine::Parts::All);
        Chart->Host().Get<UIFader>()->DoAwake();
        Chart->DoAwake();
    }
    // Each visible slice as "START+SIZE", in degrees, and "=CARDS" if its number shows, with "!" if its class
    // has too few cards; "|" if the last divider shows; and whether the whole chart is visible or hidden.
    std::string Shown(std::array<int32_t, 3> values, std::array<int32_t, 3> minimums = {}) {
        Chart->Clear();
        for (int i = 0; i < 3; ++i) {
            Chart->setValue(i, values.at(static_cast<size_t>(i)));
            Chart->setMinValue(i, minimums.at(static_cast<size_t>(i)));
        }
        Chart->Refresh();
        Frames(20);
        std::string shown;
        for (size_t i = 0; i < 3; ++i) {
            const engine::Image& slice = *Chart->Slices[i];
            const engine::Label& counter = *Chart->Counters[i];
            if (!slice.Host().IsActive()) continue;
            const float angle = slice.Host().Transform().LocalAngles().z;
            // A start of -120 is written as 240. The limit of -0.5 keeps a rounding error just
            // below zero from turning into 360.
            shown +=
                fmt::format("{:.0f}+{:.0f}", angle < -0.5F ? angle + 360 : angle, slice.FillAmount() * 360);
            // The markup wraps each label in a widget of its own, and it is that parent which is
            // switched on or off.
            if (counter.Host().Parent()->IsActive())
                shown += "=" + counter.Text() + (counter.Color() == Chart->TextColorWarn ? "!" : "");
            shown += " ";
        }
        return shown + (Chart->FinalDivider->Host().IsActive() ? "| " : "") +
               (Chart->Host().IsActive() ? "visible" : "hidden");
    }
    PieChart* Chart = nullptr;
};

TEST_F(PieChartTest, DividesTheCircleAndMarksClassesWithTooFewCards) {
    EXPECT_EQ(Shown({12, 0, 0}), "0+360 hidden") << "one class says nothing";
    // 10 of 15 cards take 240 degrees and 5 take 120, so the last slice starts at 240. Its 5 cards
    // miss the minimum of 10, while the first class meets its own exactly and gets no mark.
    EXPECT_EQ(Shown({10, 0, 5}, {10, 0, 10}), "0+240=10 240+120=5! | visible");
    EXPECT_NEAR(Chart->Counters[2]->Host().Transform().Rotation().z, 0, 1e-4) << "numbers stand upright";
    EXPECT_EQ(Shown({0, 0, 0}), "0+360 hidden");
    // Reads the state that the last call of Shown left behind: the full circle of an empty chart
    // is the first slice in the empty colour.
    EXPECT_EQ(Chart->Slices[0]->Color(), Chart->EmptyColor);
}

}  // namespace
