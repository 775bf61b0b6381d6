#include "battle/figures/units/HeroHud.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"

AUTHORED(HeroHud, Component);

void HeroHud::Init(GameHero& hero) {
    _gh = hero;
    DoInit();
}
