/*
 * Turns combat events into texts spawned from a pool. One hit can bring a deflect, a critical and
 * an elemental text, each at its own height. PopupText spaces out texts that share a key, while
 * small and elemental texts appear at once. If the pool hands out nothing, the text is skipped.
 */
#include "screens/battle/texts/InGameGUI.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Pool.h"
#include "foundation/scene/CameraShake.h"
#include "foundation/sound/AudioUtil.h"
#include "screens/battle/texts/PopupText.h"
#include "screens/battle/texts/PopupTextElement.h"

#include <algorithm>

AUTHORED(InGameGUI, Component, PopupHeroMinimumInterval, CriticalSound, DeflectSound);

engine::Ref<InGameGUI> InGameGUI::Instance;

namespace {

constexpr float DeflectAbove = 0.5F, ElementAbove = 1, CriticalAbove = 3;

glm::vec3 Above(const GameHero& hero, float height) {
    return hero.GetAnchor().Transform().Position() + glm::vec3(0, height, 0);
}

}  // namespace

void InGameGUI::OnCreated() {
    _pool = Host().Get<engine::Pool>();
    // Only the component that becomes the instance offers itself to CombatTexts.
    if (engine::BecomeInstance(*this)) CombatTexts::Use(this);
}

void InGameGUI::ShowHit(GameHero& hero, const AttackRecord::TargetAttack& hit) {
    if (hit.Deflect) {
        Spawn("PopupDeflect", Above(hero, DeflectAbove));
        AudioUtil::PlayClipAt(DeflectSound, glm::vec3(0), 1);
    }
    if (hit.Critical) {
        Spawn("PopupCrit", Above(hero, CriticalAbove));
        CameraShake* shake = CameraShake::OfMainCamera();
        // A shake that is under way runs on; another critical hit does not restart it.
        if (shake && !shake->IsShaking()) shake->StartShake();
        AudioUtil::PlayClipAt(CriticalSound, glm::vec3(0), 1);
    }
    if (!hit.ElementCode.empty())
        PopupElement(Above(hero, ElementAbove), hit.Element, hit.ElementCode, hit.ElementDamage);
}

// A key's next text is due one interval after the last one's due time, or now if that has passed.
// With 0.4 seconds, three texts sent at time 10 are due at 10, 10.4 and 10.8.
void InGameGUI::PopupText(glm::vec3 point, const std::string& text, engine::Color color,
                          const std::string& key) {
    const double now = engine::Clock::Time();
    const auto last = _popupLast.find(key);
    const double due =
        last == _popupLast.end() ? now : std::max(now, last->second + PopupHeroMinimumInterval);
    // Stored even when it lies in the future, so that the next text queues behind the waiting one.
    _popupLast[key] = due;
    if (due > now)
        CallLater(due - now, [=, this] { SpawnText("PopupText", point, text, color); });
    else
        SpawnText("PopupText", point, text, color);
}

void InGameGUI::PopupSmallText(glm::vec3 point, const std::string& text, engine::Color color) {
    SpawnText("PopupTextSmall", point, text, color);
}

void InGameGUI::PopupElement(glm::vec3 point, ElementType element, const std::string& code, int32_t damage) {
    if (engine::Object* shown = Spawn("PopupElemental", point))
        shown->Get<PopupTextElement>()->Init(element, code, damage);
}

engine::Object* InGameGUI::Spawn(std::string_view list, glm::vec3 point) { return _pool->Spawn(list, point); }

void InGameGUI::SpawnText(std::string_view list, glm::vec3 point, const std::string& text,
                          engine::Color color) {
    // The leading :: names the class; inside InGameGUI, PopupText alone is the method.
    if (engine::Object* shown = Spawn(list, point)) shown->Get<::PopupText>()->Init(text, color);
}
