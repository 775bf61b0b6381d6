#pragma once

#include <string>

struct Stage;
class Words;
namespace art {
class Plane;
}

// One brush for each kind of element in a picture's description. Elements are painted from back to front.

// Air and light.
void PaintSky(Stage& stage, const Words& words);
void PaintSun(Stage& stage, const Words& words);
void PaintStars(Stage& stage, const Words& words);
void PaintClouds(Stage& stage, const Words& words);
void PaintRays(Stage& stage, const Words& words);
void PaintMist(Stage& stage, const Words& words);
void PaintSparks(Stage& stage, const Words& words);
// Blurs what has been painted so far.
void PaintBlur(Stage& stage, const Words& words);

// Land, water and walls.
void PaintRidge(Stage& stage, const Words& words);
void PaintWood(Stage& stage, const Words& words);
void PaintGround(Stage& stage, const Words& words);
void PaintWater(Stage& stage, const Words& words);
void PaintWall(Stage& stage, const Words& words);
void PaintChart(Stage& stage, const Words& words);

// Lightning, fire and magic.
void PaintBolt(Stage& stage, const Words& words);
void PaintFlames(Stage& stage, const Words& words);
void PaintSwirl(Stage& stage, const Words& words);

// Paints a silhouette with volume, lit from the side of the light; with the attribute `model`, a figure of
// the game in the same light.
void PaintFigure(Stage& stage, const Words& words);
void PaintPerson(Stage& stage, const Words& words);
// The dark spot where a thing touches the ground.
void PaintFootShadow(Stage& stage, const art::Plane& body);

// Adds brush strokes, bloom, vignette and grain, which give all pictures one style.
void FinishPicture(Stage& stage);

// Paints by the element's name; an unknown one throws.
void PaintElement(Stage& stage, const std::string& name, const Words& words);
