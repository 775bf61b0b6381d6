/*
 * Shows a chest's life and its remaining turns, which are the markers on the innate card in play
 * that targets it. Both numbers hide once life or turns run out.
 */
#include "screens/battle/texts/HeroHudChest.h"

#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(HeroHudChest, HeroHud, Life, Time, WarningEffect);

void HeroHudChest::UpdateStats() {
    if (!_gh) return;
    const int32_t life = _gh->Life();
    Life->Host().SetActive(life > 0);
    if (life < 1) return Time->Host().SetActive(false);

    const auto& cards = BattleBoard::Instance().CardsInPlay();
    const auto countdown = std::find_if(cards.begin(), cards.end(), [this](const auto& card) {
        return card->InPlayTargetID == _gh->HeroID && card->Type == ServerCard::CardType::Innate;
    });
    // Without such a card, Life stays switched on from above and both texts keep what they had.
    if (countdown == cards.end()) return;
    const int32_t turns = (*countdown)->Markers;
    Life->Host().SetActive(turns > 0);
    Time->Host().SetActive(turns > 0);
    if (turns < 1) return;
    Life->SetText(std::to_string(life));
    Time->SetText(std::to_string(turns));
    if (turns == 1) WarningEffect->SetActive(true);
}
