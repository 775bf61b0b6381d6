/*
 * Lays the replacement card of a reward over the reward in two stages. Refresh creates or refills
 * the upper card but leaves it hidden, and ShowCard then starts a routine that reveals it, shades
 * the card below and finally shows the arrow. Both stop a routine that is still running, so only
 * the latest one goes on.
 */
#include "cards/hookins/HookInCardOnTop.h"

#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "foundation/look/CardConfig.h"
#include "state/cards/ServerCard.h"

AUTHORED(HookInCardOnTop, HookIn, CardAnchor, Arrow, CardWidth, ParentCardShade, Delay);

namespace {

void GlowGold(GUICard& card, float opacity) {
    if (card.GlowManager)
        card.GlowManager->SetGlowStyle(CardGlowManager::GlowColorOption::Gold,
                                       CardGlowManager::GlowAnimationOption::Fast, opacity);
}

}  // namespace

void HookInCardOnTop::Refresh() {
    const auto card = _card && _card->Card ? _card->Card->ReplaceCard : nullptr;
    // Leaves before the routine is stopped, so that a repeated refresh does not break off the
    // reveal or hide the card again.
    if (card && _onTopCard && _onTopCard->Card == card) return;  // the card lies there already
    _showing.Stop();
    Arrow->SetActive(false);
    if (!card) {
        if (_onTopCard) engine::Destroy(_onTopCard->Host());
        return;
    }
    if (_onTopCard)
        _onTopCard->SetDisplayObject(card, 0, 0);
    else
        _onTopCard = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase,
                                                             *CardAnchor, CardWidth, card, 0, {}, {});
    _onTopCard->Host().SetActive(false);
    engine::Label* number = _onTopCard->NumberDeck.Get();
    if (!number) return;
    // The count shows from two copies up, as "x 2".
    number->Host().SetActive(card->Number >= 2);
    number->SetText("x " + std::to_string(card->Number));
    number->SetAcross(engine::TextAcross::Center);
    number->SetDown(engine::TextDown::Bottom);
}

void HookInCardOnTop::ShowCard() {
    _showing.Stop();
    _showing = StartRoutine(DoShowCard());
}

engine::Routine HookInCardOnTop::DoShowCard() {
    co_await engine::Seconds(Delay);
    // Either card may have gone during the wait.
    if (!_onTopCard || !_card) co_return;
    _onTopCard->Host().SetActive(true);
    if (_onTopCard->CardAnimator) _onTopCard->CardAnimator->PlayPlace();
    GlowGold(*_onTopCard, 1);
    _onTopCard->SetGlowing(true);
    // With a Delay of 1, the upper card appears after 1 second, the lower one is shaded at 1.2 and
    // the arrow shows at 1.4.
    co_await engine::Seconds(0.2);
    _card->SetShadeColor(ParentCardShade);
    GlowGold(*_card, 0.6f);
    co_await engine::Seconds(0.2);
    Arrow->SetActive(true);
}
