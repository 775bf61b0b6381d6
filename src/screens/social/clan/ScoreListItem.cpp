/*
 * Fills a row in one call, from a name, a score and the best score.
 */
#include "screens/social/clan/ScoreListItem.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"

AUTHORED(ScoreListItem, Component, LabelName, LabelScore, ScoreSlider);

void ScoreListItem::Show(const std::string& name, int32_t score, int32_t highest) {
    LabelName->SetText(Util::Foreign(name));
    LabelScore->SetText(Util::ToGUI(score));
    // A score of 30 against 120 gives 0.25; a highest of 0 gives 0 without dividing.
    ScoreSlider->SetValue(highest > 0 ? static_cast<float>(score) / static_cast<float>(highest) : 0);
    ScoreSlider->Fill->SetActive(score > 0);
}
