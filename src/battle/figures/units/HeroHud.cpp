#include "battle/figures/units/HeroHud.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"

AUTHORED(HeroHud, Component);

namespace {

constexpr float Height = 0.7F;  // units: how tall the numbers are
// Part of the screen's height. The numbers stay above the screen if the hero's feet are farther above it than
// this.
constexpr float FarthestAbove = 0.1F;

}  // namespace

void HeroHud::Init(GameHero& hero) {
    _gh = hero;
    const glm::vec3 feet = Host().Transform().Position();
    Host().Transform().SetPosition({feet.x, hero.SpeechPosition().Transform().Position().y, feet.z});
    DoInit();
    _place = Host().Transform().LocalPosition();
}

void HeroHud::OnLateFrame() {
    if (!_gh) return;
    const glm::vec3 place = PlaceInSight();
    if (!engine::IsSame(place, Host().Transform().Position())) Host().Transform().SetPosition(place);
}

glm::vec3 HeroHud::PlaceInSight() const {
    const engine::Object* anchor = Host().Parent();
    const glm::vec3 usual = anchor ? anchor->Transform().ToWorld(_place) : _place;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return usual;
    const float rim = engine::Screen::Size().y;
    const glm::vec3 low = camera->WorldToScreen(usual),
                    high = camera->WorldToScreen(usual + camera->Host().Transform().Up() * Height);
    const float above = high.y - rim;
    const bool isNear =
        low.z > 0 && camera->WorldToScreen(_gh->Host().Transform().Position()).y < rim * (1 + FarthestAbove);
    return above > 0 && isNear ? camera->ScreenToWorld({low.x, low.y - above, low.z}) : usual;
}
