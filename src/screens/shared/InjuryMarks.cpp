#include "screens/shared/InjuryMarks.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"

AUTHORED(InjuryMarks, GUIElement, Scars, CounterContainer, Counter);

void InjuryMarks::ShowScars(size_t count, bool counts) {
    Host().SetActive(count > 0);
    for (size_t i = 0; i < Scars.size(); ++i) Scars[i]->SetActive(i < count);
    CounterContainer->SetActive(counts);
}

void InjuryMarks::ShowTime(float seconds) {
    Counter->SetText(seconds > 0 ? Util::SecondsToString(seconds, 10, ":", Util::TimeStringUnit::None) : "");
}
