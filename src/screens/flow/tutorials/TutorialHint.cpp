#include "screens/flow/tutorials/TutorialHint.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

AUTHORED(TutorialHint, GUIFollowTarget, Arrow, Words, Side, Distance, Shift, Beside);

namespace {

constexpr float Margin = 10;  // to the edge of the screen
constexpr float Gap = 24;     // in the place of an arrow
constexpr struct {
    float Left, Right, Top, Bottom;
} Taken{440, 190, 390, 290};  // by buttons and cards, around the board; at the top only to the left

constexpr glm::vec2 Numbers{240, 110};  // over a hero's head

glm::vec2 WayTo(TutorialHint::SideOption side) {
    using Side = TutorialHint::SideOption;
    if (side == Side::Left) return {-1, 0};
    if (side == Side::Right) return {1, 0};
    return {0, side == Side::Above ? 1 : -1};
}

// From a target that lies so far outside of the screen.
glm::vec2 WayBack(glm::vec2 outside) {
    if (outside.x != 0) return {outside.x > 0 ? -1 : 1, 0};
    return {0, outside.y > 0 ? -1 : 1};
}

}  // namespace

void TutorialHint::OnLateFrame() {
    GUIFollowTarget::OnLateFrame();
    if (TargetRect)
        Host().Transform().SetPosition(
            TargetRect->Transform().ToWorld({TargetRect->Rect()->Local().Center(), 0}));
    const engine::Canvas* canvas = engine::Canvas::Above(Host());
    if (!canvas) return;
    const GameHero* hero = GameUnit::SelectedHero();
    if (TargetRect || Target)
        PlaceAround(canvas->Host());
    else if (hero)
        StandClearOf(*hero, canvas->Host());
}

// A note at the top of the screen makes room for the numbers of the hero whom it is about.
void TutorialHint::StandClearOf(const GameHero& hero, const engine::Object& screen) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    engine::RectTransform& words = *Words->Rect();
    if (!_authored) _authored = words.AnchoredPosition();
    const glm::vec2 size = screen.Rect()->Size(), half = words.Size() * 0.5F;
    const glm::vec2 seen(camera->WorldToViewport(hero.SpeechPosition().Transform().Position()));
    const glm::vec2 numbers = (seen - 0.5F) * size + glm::vec2(0, Numbers.y * 0.5F);
    const glm::vec2 there = glm::vec2(screen.Transform().ToLocal(Host().Transform().Position())) + *_authored;
    const glm::vec2 apart = half + Numbers * 0.5F + Margin, off = glm::abs(there - numbers);
    float aside = 0;
    if (off.x < apart.x && off.y < apart.y) {
        const bool fits = numbers.x + apart.x + half.x < size.x * 0.5F - Taken.Right;
        aside = numbers.x + (fits ? apart.x : -apart.x) - there.x;
    }
    words.SetAnchoredPosition(*_authored + glm::vec2(aside, 0));
}

void TutorialHint::PlaceAround(const engine::Object& screen) {
    const glm::vec2 words = Words->Rect()->Size();
    const glm::vec2 there(screen.Transform().ToLocal(Host().Transform().Position()));
    glm::vec2 most = screen.Rect()->Size() * 0.5F - Margin, least = -most;
    const bool isCovered = there.x < least.x + Taken.Left && there.y > most.y - Taken.Top;
    const bool isOut = Target && (isCovered || glm::clamp(there, least, most) != there);
    if (isOut) {  // he is not to be sought below a button
        least += glm::vec2(Taken.Left, Taken.Bottom);
        most.x -= Taken.Right;
    }
    const glm::vec2 here = glm::clamp(there, least, most);
    const float arrow = Arrow ? Arrow->Rect()->Size().y : Gap;
    glm::vec2 way = here == there ? WayTo(Side) : WayBack(there - here);
    float edge = isOut ? 0 : Distance;
    if (TargetRect) {
        const glm::vec2 scale(TargetRect->Transform().Scale() / Host().Transform().Scale());
        edge = glm::dot(glm::abs(way), TargetRect->Rect()->Size() * scale) / 2;
    }
    const float length = glm::dot(glm::abs(way), words);
    const auto fits = [&](glm::vec2 side) {
        const float room = std::max(glm::dot(least, side), glm::dot(most, side));
        return glm::dot(here, side) + edge + arrow + length <= room;
    };
    if (!fits(way) && fits(-way)) way = -way;

    const glm::vec2 along = glm::abs(glm::vec2(way.y, way.x)) * Shift;
    const glm::vec2 place = Beside && Arrow ? here + way * (edge + arrow / 2) +
                                                  glm::vec2((Arrow->Rect()->Size().x + words.x) / 2, 0)
                                            : here + way * (edge + arrow + length / 2) + along;
    Words->Rect()->SetAnchoredPosition(glm::clamp(place, least + words * 0.5F, most - words * 0.5F) - there);
    if (!Arrow) return;
    Arrow->Rect()->SetAnchoredPosition(here + way * (edge + arrow / 2) - there);
    Arrow->Transform().SetLocalAngles({0, 0, glm::degrees(std::atan2(-way.x, way.y))});
}
