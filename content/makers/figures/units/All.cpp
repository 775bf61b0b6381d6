#include "figures/units/Figure.h"

std::vector<std::function<Figure()>> AllFigures() {
    return {MakeFighter, MakeArcher, MakeMage, MakePriest, MakeRogue,  MakeGoblin,
            MakeOgre,    MakeWraith, MakeWolf, MakeChest,  MakeBanner, MakeStranger};
}
