/*
 * Fills one row of a card list from a card's record, or paints it as an empty row. Both paths end
 * in Show, which sets the same six parts on each call, so a reused row keeps no icon from the card
 * before.
 */
#include "cards/widget/CardMini.h"

#include "engine/authored/Registry.h"
#include "foundation/look/GameConfig.h"
#include "foundation/text/Util.h"
#include "state/cards/ServerCard.h"

AUTHORED(CardMini, Component, Background, ManaIcon, SwordIcon, ShieldIcon, ManaLabel, AttackIcon, NameLabel,
         NumberLabel, Stars, ColorEmpty);

void CardMini::Show(const Shown& shown) {
    NameLabel->Host().SetActive(shown.Name);
    ManaIcon->SetActive(shown.Mana);
    SwordIcon->SetActive(shown.Sword);
    ShieldIcon->SetActive(shown.Shield);
    AttackIcon->SetActive(shown.Attack);
    NumberLabel->Host().SetActive(shown.Number);
}

void CardMini::SetCard(const ServerCard& card, int number) {
    if (const GameConfig* config = GameConfig::Instance.Get())
        Background->SetColor(config->GetClassColor(card.Class, false));
    // An ability is never gear, so the sword and shield stay hidden for it; only abilities show
    // mana and a count.
    const bool isAbility = card.SubType == CardSubType::Ability;
    const bool isGear = !isAbility && card.MainType == CardMainType::Equipment;
    Show({.Name = true,
          .Mana = isAbility,
          .Sword = isGear && card.SubType == CardSubType::Weapon,
          .Shield = isGear && (card.SubType == CardSubType::Armor || card.SubType == CardSubType::Other),
          .Attack = card.Attack != ServerCard::AttackType::No,
          .Number = isAbility});
    NameLabel->SetText(Util::StripTags(card.Name));
    // One upgraded copy is enough to show the upgraded power.
    ManaLabel->SetText(std::to_string(card.NumberUpgraded > 0 ? card.UpgPower : card.Power));
    NumberLabel->SetText("x " + std::to_string(number));
}

void CardMini::SetEmpty() {
    Background->SetColor(ColorEmpty);
    // The defaults of Shown are all false, so this hides all six parts.
    Show({});
}
