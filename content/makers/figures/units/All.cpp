#include "figures/units/Figure.h"

std::vector<std::function<Figure()>> AllFigures() {
    return {MakeFighter,     MakeArcher,     MakeMage,     MakePriest,     MakeRogue,     MakeGoblin,
            MakeOgre,        MakeWraith,     MakeWolf,     MakeBandit,     MakeSkeleton,  MakeSlinger,
            MakeWitch,       MakeChest,      MakeBanner,   MakeStranger,   MakeSnipe,     MakeTallow,
            MakeSexton,      MakeBrannoc,    MakeMarl,     MakeOrla,       MakeFerryman,  MakeCopyist,
            MakeFighterCopy, MakeArcherCopy, MakeMageCopy, MakePriestCopy, MakeRogueCopy, MakeSlime,
            MakeSpider,      MakeMimic,      MakeArm,      MakeTreant,     MakeLord,      MakeChampion,
            MakeMapmaker,    MakeThresher};
}
