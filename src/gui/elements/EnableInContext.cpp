/*
 * Compares each part's Context with the given one, so one call both activates the matching parts
 * and deactivates the rest.
 */
#include "gui/elements/EnableInContext.h"

#include "engine/authored/Registry.h"

AUTHORED(EnableInContext, Component, Context);

void EnableInContext::UpdateContext(engine::Object& model, ContextType context) {
    for (EnableInContext* part : model.GetAllBelow<EnableInContext>(engine::Parts::All))
        part->Host().SetActive(part->Context == context);
}
