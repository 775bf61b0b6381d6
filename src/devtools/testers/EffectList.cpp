/*
 * Copies the button template once for each effect name in the content. A click hands its name to
 * Choose, which sets it in the tester and shows it on the Answer label.
 */
#include "devtools/testers/EffectList.h"

#include "content/AssetBundleManager.h"
#include "devtools/testers/AttackEffectTester.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "gui/buttons/GUIButton.h"

AUTHORED(EffectList, Component, Tester, ButtonTemplate, Answer);

void EffectList::OnCreated() {
    for (const std::string& effect : AssetBundleManager::GetNames("effects", "EffectsAttack")) {
        engine::Object& object = engine::Copy(*ButtonTemplate, &Host());
        object.SetName(effect);
        auto& button = *object.Get<GUIButton>();
        button.SetLabel(effect);
        // The handler holds its own copy of the name, since the loop's reference ends before any
        // click.
        button.Click.Add(this, [this, effect] { Choose(effect); });
    }
}

void EffectList::Choose(const std::string& effect) {
    // Counts from the tester's next FireAttack.
    Tester->Attack = effect;
    Answer->SetText(effect);
}
