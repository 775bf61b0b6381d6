/*
 * Shows as many star images as asked and hides the others.
 */
#include "screens/social/people/CardStatWidget.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

AUTHORED(CardStatWidget, Component, LabelLeft, LabelRight);

void CardStatWidget::Init(int stars) {
    // For two stars the counter reads 2, 1, 0.
    for (engine::Image* star : Host().GetAllBelow<engine::Image>(engine::Parts::All))
        star->Host().SetActive(stars-- > 0);
}
