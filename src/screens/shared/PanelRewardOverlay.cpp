/*
 * Plays a short flight for each won card above the current screen. ShowCards spreads the cards
 * around the origin and starts one Fly routine for each, so they overlap in time without knowing
 * of each other. Fly makes the widget through MakeCard, lets it rise, sends it to CardMoveToPoint
 * while it fades, and destroys it at the end.
 */
#include "screens/shared/PanelRewardOverlay.h"

#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/animation/Controller.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "foundation/look/CardConfig.h"
#include "screens/shared/CardAmount.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <glm/common.hpp>

AUTHORED(PanelRewardOverlay, Component, CardWidth, MultiCardSpace, CardDistanceInitial, TimeCardShow,
         TimeCardFade, AnimController, CardMoveToPoint);

engine::Ref<PanelRewardOverlay> PanelRewardOverlay::Instance;

void PanelRewardOverlay::OnCreated() { engine::BecomeInstance(*this); }

void PanelRewardOverlay::ShowCards(const RecordList<ServerCard>& cards, const engine::Object& origin) {
    RecordList<ServerCard> shown = cards;
    std::erase(shown, nullptr);
    const glm::vec2 middle(Host().Transform().ToLocal(origin.Transform().Position()));
    // Centres the row on the origin: three cards with a spacing of 100 start at -100, 0 and 100.
    const float left = -MultiCardSpace * static_cast<float>(shown.size() - 1) * 0.5F;
    const float angle = engine::Random::Float(-20, 20);
    for (size_t i = 0; i < shown.size(); ++i) {
        const auto place = static_cast<float>(i);
        const glm::vec2 from = middle + glm::vec2(left + MultiCardSpace * place, 0);
        // Each card starts half a second after the one before and is turned 10 degrees further:
        // from a random 15 the angles are 15, 5 and -5.
        engine::StartRoutineFor(*this, Fly(shown[i], from, angle - 10 * place, 0.5F * place));
    }
}

engine::Routine PanelRewardOverlay::Fly(std::shared_ptr<ServerCard> card, glm::vec2 from, float angle,
                                        float delay) {
    co_await engine::Seconds(delay);
    const engine::Ref<GUICard> widget = MakeCard(card, from, angle);
    // A card that comes from the edge of the screen rises only as far as it stays visible.
    constexpr float Margin = 30;
    const glm::vec2 painted = widget->CardAnimator->Host().Rect()->Size();
    // How far a card's middle may be from the overlay's middle. A card painted 200 by 300 with a
    // CardWidth of 100 measures 100 by 150; in an overlay of 1000 by 800 that leaves 420 to each
    // side and 295 up and down.
    const glm::vec2 reach = (Host().Rect()->Size() - painted * (CardWidth / painted.x)) * 0.5F - Margin;
    const glm::vec2 risen = glm::clamp(from + glm::vec2(0, CardDistanceInitial), -reach, reach);
    engine::Tweens::MoveLocal(widget->Host(), {risen, 0}, TimeCardShow, {.Curve = engine::Ease::CubicOut});
    co_await engine::Seconds(TimeCardShow);
    if (Quillvane::GameManager::Instance) Quillvane::GameManager::Instance->NoteSeen();
    widget->CardAnimator->PlayFadeOut();
    // Converted to the overlay's own space, as the widget moves in local coordinates. Read only
    // now, so a target that moved during the rise is still met.
    const glm::vec3 end = Host().Transform().ToLocal(CardMoveToPoint->Transform().Position());
    engine::Tweens::MoveLocal(widget->Host(), end, TimeCardFade, {.Curve = engine::Ease::QuadIn});
    // The half second on top lets the flight and the fade end before the widget goes.
    co_await engine::Seconds(TimeCardFade + 0.5);
    engine::Destroy(widget->Host());
}

GUICard& PanelRewardOverlay::MakeCard(const std::shared_ptr<ServerCard>& card, glm::vec2 at, float angle) {
    GUICard& widget = *GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase,
                                                               Host(), CardWidth, card, 1, {}, {});
    // The controller has to be in place before the pop-in below is played.
    if (AnimController) widget.CardAnimator->Init(AnimController);
    widget.ButtonEnabled(false);
    widget.Host().Transform().SetLocalPosition({at, 0});
    widget.Host().Transform().SetLocalAngles({0, 0, angle});
    using Glow = CardGlowManager;
    widget.GlowManager->SetGlowStyle(Glow::GlowColorOption::Blue, Glow::GlowAnimationOption::Fast, 1);
    widget.SetGlowing(true);
    widget.CardAnimator->PlayPopIn();
    ShowCardAmount(widget, card->Number);
    return widget;
}
