/*
 * Hangs a copy of a template panel on a card and finds it again by the template's name, so
 * templates with the same name share one panel on a card.
 */
#include "cards/hookins/HookIn.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"

AUTHORED(HookIn, Component);

HookIn* HookIn::AddToCard(const engine::Object& source, GUICard& card,
                          const std::function<void(HookIn&)>& initAction) {
    HookIn* hookIn = card.GetHookIn(source.Name());
    if (!hookIn) {
        engine::Object& copy = engine::Copy(source, card.PanelHookIn.Get(), engine::Keep::World);
        copy.Rect()->SetAnchoredPosition({0, 10});
        copy.Transform().SetLocalScale(1);
        copy.Transform().SetLocalAngles({0, 0, 0});
        hookIn = copy.Get<HookIn>();
        engine::Check(hookIn, "There is no hook-in on " + source.Name());
        card.RegisterHookIn(source.Name(), *hookIn);
    }
    // The card and the values from initAction must be in place before Refresh, which draws from
    // them.
    hookIn->SetCard(card);
    if (initAction) initAction(*hookIn);
    hookIn->Refresh();
    return hookIn;
}

void HookIn::SetCard(GUICard& card) { _card = card; }
