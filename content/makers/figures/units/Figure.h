#pragma once

#include "figures/kit/Model.h"
#include "figures/picture/Studio.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// What the portraits of a figure show: a pose, a place to look from, and a scene behind.
struct Portrait {
    enum class Scene { Plain, Rays, Arches, Forest, Moon, Embers, Crystals };

    std::string Clip = "idle";
    float Time = 0;
    glm::vec3 From{-0.5f, 1.75f, 2.2f};
    glm::vec3 At{0, 1.62f, 0};
    float View = 22;
    Scene Behind = Scene::Rays;
    Colour Near = palette::Brass;
    Colour Far = palette::Slate;

    // The portrait of a hero in <name>.png: a wider view, and a plain background instead of the scene.
    Portrait Plain() const {
        Portrait plain = *this;
        plain.View *= 1.25f;
        plain.At.y -= 0.06f;
        plain.Behind = Scene::Plain;
        return plain;
    }
};

struct Figure {
    Model Solid;
    Portrait Face;                  // makes <name>_pts.png, and for a hero also <name>.png
    Portrait Bust;                  // makes <name>_crd.png
    std::vector<Colour> Shades{};   // one of them tints the whole figure, so that equal figures differ
    std::optional<Colour> Rival{};  // the colour of a hero's clothes when another player leads him
};

Figure MakeFighter();
Figure MakeArcher();
Figure MakeMage();
Figure MakePriest();
Figure MakeRogue();
Figure MakeGoblin();
Figure MakeOgre();
Figure MakeWolf();
Figure MakeWraith();
Figure MakeBandit();
Figure MakeSkeleton();
Figure MakeSlinger();
Figure MakeWitch();
Figure MakeThresher();
Figure MakeSnipe();
Figure MakeTallow();
Figure MakeSexton();
Figure MakeBrannoc();
Figure MakeMarl();
Figure MakeOrla();
Figure MakeFerryman();
Figure MakeCopyist();
Figure MakeFighterCopy();
Figure MakeArcherCopy();
Figure MakeMageCopy();
Figure MakePriestCopy();
Figure MakeRogueCopy();
Figure MakeSlime();
Figure MakeSpider();
Figure MakeMimic();
Figure MakeArm();
Figure MakeTreant();
Figure MakeLord();
Figure MakeChampion();
Figure MakeMapmaker();
Figure MakeChest();
Figure MakeBanner();
Figure MakeStranger();  // stands in for a figure that a bundle lacks

std::vector<std::function<Figure()>> AllFigures();
