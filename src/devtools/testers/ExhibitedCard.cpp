/*
 * Builds an ability card for all classes from the authored name, image and text, and lets GUICard
 * create its widget from the base template.
 */
#include "devtools/testers/ExhibitedCard.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "foundation/look/CardConfig.h"
#include "state/cards/ServerCard.h"

AUTHORED(ExhibitedCard, Component, Name, Image, Text);

void ExhibitedCard::OnStarted() {
    const auto card = std::make_shared<ServerCard>(ServerCard::CardType::Ability);
    card->MainType = CardMainType::Ability;
    card->SubType = CardSubType::Ability;
    card->Class = HeroClass::All;
    card->Name = Name;
    card->Image = Image;
    card->Text = Text;
    // CardConfig::Instance must be set by now, and the object needs a rect, whose width becomes
    // the card's.
    GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, Host(),
                                            Host().Rect()->Size().x, card, 0, {}, {});
}
