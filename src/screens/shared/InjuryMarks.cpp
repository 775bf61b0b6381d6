/*
 * Draws a row of scars and a countdown for the panels derived from it, which decide what a scar
 * means and supply the seconds.
 */
#include "screens/shared/InjuryMarks.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"

#include <algorithm>

AUTHORED(InjuryMarks, GUIElement, Scars, CounterContainer, Counter);

void InjuryMarks::ShowScars(const std::vector<bool>& scars, bool counts) {
    Host().SetActive(std::ranges::find(scars, true) != scars.end());
    // A list shorter than Scars hides the remaining scars, and entries beyond Scars are ignored.
    for (size_t i = 0; i < Scars.size(); ++i) Scars[i]->SetActive(i < scars.size() && scars[i]);
    CounterContainer->SetActive(counts);
}

void InjuryMarks::ShowTime(float seconds) {
    Counter->SetText(seconds > 0 ? Util::SecondsToString(seconds, 10, ":", Util::TimeStringUnit::None) : "");
}
