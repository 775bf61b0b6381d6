#include "screens/flow/view/ShownCardBoxes.h"

#include "engine/authored/Registry.h"
#include "screens/shared/ModalCardDisplay.h"

AUTHORED(ShownCardBoxes, Component);

void ShownCardBoxes::ShowCard(const std::shared_ptr<ServerCard>& card, IItemList* from) {
    if (ModalCardDisplay::Instance) ModalCardDisplay::Instance->Show(card, from);
}

void ShownCardBoxes::ShowHero(const std::shared_ptr<ServerHero>& hero, HeroCard::ShowAs level) {
    const auto card = std::make_shared<HeroCard>(hero);
    card->ShowAsLevel = level;
    ShowCard(card, nullptr);
}
