/*
 * Passes each request to show a card, a hero or a card's contents to the modal box for it. A box
 * that does not exist is skipped silently, so callers get no sign that nothing opened.
 */
#include "screens/flow/view/ShownCardBoxes.h"

#include "engine/authored/Registry.h"
#include "screens/campaign/ModalCrateContent.h"
#include "screens/flow/boxes/ModalHeroInfoBox.h"
#include "screens/shared/ModalCardDisplay.h"

AUTHORED(ShownCardBoxes, Component);

void ShownCardBoxes::ShowCard(const std::shared_ptr<ServerCard>& card, IItemList* from) {
    if (ModalCardDisplay::Instance) ModalCardDisplay::Instance->Show(card, from);
}

void ShownCardBoxes::ShowHero(const std::shared_ptr<ServerHero>& hero, HeroCard::ShowAs level) {
    if (ModalHeroInfoBox::Instance) ModalHeroInfoBox::Instance->Show(hero, level);
}

void ShownCardBoxes::ShowContents(const std::shared_ptr<ServerCard>& card) {
    if (ModalCrateContent::Instance) ModalCrateContent::Instance->Show(card);
}
