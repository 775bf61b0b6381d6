#include "battle/figures/units/HeroHud.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"

#include <algorithm>
#include <utility>

AUTHORED(HeroHud, Component);

namespace {

constexpr float Height = 0.7F;        // units: how tall the numbers are
constexpr float TimeToLower = 0.15F;  // seconds
// Parts of the screen's height. The numbers stay above the screen if the hero's feet are farther above it
// than this. Panels that begin this near to the upper edge push the numbers down.
constexpr float FarthestAbove = 0.15F, Top = 0.1F;
constexpr float HalfOfWidth = 0.05F;  // of the numbers, as a part of the screen's height

// The height in pixels up to which the board can be seen at this place.
float UpperEdge(float x) {
    const float height = engine::Screen::Size().y, half = height * HalfOfWidth;
    float edge = height;
    for (const engine::Rect& part : BattlePanel::Instance().Covered())
        if (part.Max().y > height * (1 - Top) && part.Min.x < x + half && x - half < part.Max().x)
            edge = std::min(edge, part.Min.y);
    return edge;
}

// How many pixels the numbers move to the right, or below 0 to the left, because a panel covers one of their
// ends. `low`: the middle of their lower edge; `high`: the height of their upper edge.
float WayOffPanel(glm::vec2 low, float high) {
    const float half = engine::Screen::Size().y * HalfOfWidth;
    for (const engine::Rect& part : BattlePanel::Instance().Covered()) {
        if (high < part.Min.y || part.Max().y < low.y) continue;
        const float right = part.Max().x - (low.x - half), left = low.x + half - part.Min.x;
        if (right > 0 && right < half) return right;
        if (left > 0 && left < half) return -left;
    }
    return 0;
}

}  // namespace

void HeroHud::Init(GameHero& hero) {
    _gh = hero;
    const glm::vec3 feet = Host().Transform().Position();
    _atFeet = Host().Transform().LocalPosition();
    Host().Transform().SetPosition({feet.x, hero.SpeechPosition().Transform().Position().y, feet.z});
    DoInit();
    _overHead = Host().Transform().LocalPosition();
}

void HeroHud::OnLateFrame() {
    if (!_gh) return;
    const float step = engine::Clock::Delta() / TimeToLower;
    _down = std::clamp(_down + (_isLow ? step : -step), 0.F, 1.F);
    const glm::vec3 place = PlaceInSight();
    if (!engine::IsSame(place, Host().Transform().Position())) Host().Transform().SetPosition(place);
}

glm::vec3 HeroHud::PlaceInSight() {
    const engine::Object* anchor = Host().Parent();
    const glm::vec3 place = engine::Lerp(_overHead, _atFeet, _down);
    const glm::vec3 usual = anchor ? anchor->Transform().ToWorld(place) : place;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return usual;
    const float rim = engine::Screen::Size().y;
    const glm::vec3 low = camera->WorldToScreen(usual),
                    high = camera->WorldToScreen(usual + camera->Host().Transform().Up() * Height),
                    feet = camera->WorldToScreen(_gh->Host().Transform().Position());
    const bool isNear = low.z > 0 && high.y > rim * (1 - Top) && feet.y < rim * (1 + FarthestAbove);
    const float above = isNear ? high.y - UpperEdge(low.x) : 0;
    const bool isUp = above > 0 && low.y - above < feet.y;
    if (std::exchange(_pointsUp, isUp) != isUp) PointUp(isUp);
    if (above > 0) return camera->ScreenToWorld({low.x, low.y - above, low.z});
    const float aside = low.z > 0 ? WayOffPanel(glm::vec2(low), high.y) : 0;
    return aside != 0 ? camera->ScreenToWorld({low.x + aside, low.y, low.z}) : usual;
}
