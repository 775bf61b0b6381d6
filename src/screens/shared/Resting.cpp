#include "screens/shared/Resting.h"

#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "state/decks/ServerDeck.h"
#include "state/heroes/ServerHero.h"

bool Resting::Has(const ServerHero& hero) {
    constexpr int32_t MostInjuries = 3;
    return hero.Injuries == MostInjuries;
}

std::shared_ptr<ServerHero> Resting::Last(const ServerDeck& deck) {
    std::shared_ptr<ServerHero> last;
    for (const auto& [slot, hero] : deck.GetDisplayVersion().Heroes)
        if (Has(*hero) && (!last || hero->InjuryTime() > last->InjuryTime())) last = hero;
    return last;
}

bool Resting::Stops(const ServerDeck* deck) {
    const auto hero = deck ? Last(*deck) : nullptr;
    if (!hero || hero->InjuryTime() <= 0) return false;
    MessageBox::Instance->Show(
        "A hero must rest",
        hero->Name + " has three wounds and needs " +
            Util::SecondsToString(hero->InjuryTime(), 2, " ", Util::TimeStringUnit::Short) +
            " of rest. Take another party, or somebody else into this one.",
        true);
    return true;
}
