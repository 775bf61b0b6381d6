// Whether a hero may play the card, as far as the client can tell. The server decides.
#include "cards/CardPlayer.h"
#include "cards/CardTable.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"

// Returns the first reason that applies, for the player to read.
std::string GUICard::WhyNotPlayed(const ServerCard& card, const CardPlayer& player) {
    const CardPlayer::State hero = player.ForCards();
    const auto has = [&](HeroEffect effect) { return player.HasEffect(effect); };
    const bool attacks = card.Attack != ServerCard::AttackType::No;

    if (!hero.IsAlly) return "Select a hero to play card";
    if (has(HeroEffect::CannotPlayCards)) return "Hero cannot play cards";
    if (card.Class != HeroClass::All && card.Class != hero.Class)
        return "Card is " + engine::EnumName(card.Class) + " only";
    if (hero.Life <= 0) return "Hero is dead";
    if (!hero.PlayCardAllowed) return "Hero cannot play cards";
    if (const int least = player.GetEffect(HeroEffect::NoPlayRarity);
        card.MainType == CardMainType::Ability && least >= 0 && card.Rarity >= least)
        return "Hero cannot play " + engine::EnumName(static_cast<RarityType>(card.Rarity)) + " cards";
    if (hero.Power < card.PowerActual()) return "Not enough mana";
    if (CardTable::Instance().HandSize() < card.PlayDiscardHandSizeReq()) return "Too few cards in hand";
    if (attacks && !hero.CanAttack) return "No attacks left";
    if (card.PlayRequireEffect != HeroEffect::None && !has(card.PlayRequireEffect))
        return "Requires " + engine::EnumName(card.PlayRequireEffect);
    // Without a ranged attack the player would find no target.
    if (card.Attack == ServerCard::AttackType::Range && !card.CanBeShot(hero.Range))
        return "Hero has no ranged attack";
    if (attacks) return {};
    if (std::string reason = CardTable::Instance().WhyNoUse(player, card); !reason.empty()) return reason;

    // The other rules concern cards that the hero plays on himself.
    if (card.Target != ServerCard::TargetType::Self) return {};
    if (player.HasRealCard(card.RealCardID)) return "Card already on hero";
    if (card.PlayReqAttack && hero.AttacksLeft < 1) return "No attacks left";
    if (card.PlayReqMove && !hero.CanMove) return "Must be used before moving";
    if (card.PlayReqSprint && !hero.CanSprint) return "Must be used before sprinting";
    if ((card.PlayReqMove || card.PlayReqSprint) && has(HeroEffect::CannotMove)) return "Hero cannot move";
    return {};
}

// Empty unless the client is sure that the card has no effect: the server decides whom an attack strikes.
std::string GUICard::WhyInVain(const ServerCard& card, const CardPlayer& player) {
    if (card.Attack == ServerCard::AttackType::No) return {};
    const CardTable& table = CardTable::Instance();
    if (std::string reason = table.WhyNoUse(player, card); !reason.empty()) return reason;
    if (!card.HitsAll() || table.HitsAnybody(player, card)) return {};
    return card.Attack == ServerCard::AttackType::MeleeAll ? "No adjacent targets" : "No targets in range";
}

bool GUICard::CanPlay(CardPlayer* hero, bool forceDisable, std::string& message) {
    if (!Card) return false;
    bool canPlay = false;
    if (hero && !forceDisable) {
        const std::string reason = WhyNotPlayed(*Card, *hero);
        canPlay = reason.empty();
        if (!canPlay) message = reason;
    }
    ShowActualCost(canPlay == Enabled());
    return canPlay;
}

// `keepsTint`: gives the badge the tint of the face at once. False while the card is being enabled or
// disabled, since the card's button then fades the face and the badge.
void GUICard::ShowActualCost(bool keepsTint) {
    if (!CostCustomContainer || !CostCustom) return;
    const int cost = Card->PowerActual();
    CostCustomContainer->Host().SetActive(cost != Card->Power);
    if (cost == Card->Power) return;
    CostCustom->SetText(std::to_string(cost));
    if (!keepsTint || !CardBackground) return;
    CostCustomContainer->SetTint(CardBackground->Tint());
    CostCustom->SetTint(CardBackground->Tint());
}
