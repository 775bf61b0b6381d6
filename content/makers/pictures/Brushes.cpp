/*
 * Picks the paint function for an element of a picture's description by looking up its name in a
 * table that is built on the first call. A brush can be reached from a description once it has a
 * row here; PaintPerson and PaintFootShadow have none.
 */
#include "pictures/Brushes.h"

#include <map>
#include <stdexcept>

void PaintElement(Stage& stage, const std::string& name, const Words& words) {
    static const std::map<std::string, void (*)(Stage&, const Words&)> brushes = {
        {"sky", PaintSky},     {"sun", PaintSun},       {"stars", PaintStars},   {"clouds", PaintClouds},
        {"rays", PaintRays},   {"mist", PaintMist},     {"sparks", PaintSparks}, {"ridge", PaintRidge},
        {"wood", PaintWood},   {"ground", PaintGround}, {"water", PaintWater},   {"wall", PaintWall},
        {"chart", PaintChart}, {"blur", PaintBlur},     {"bolt", PaintBolt},     {"flames", PaintFlames},
        {"swirl", PaintSwirl}, {"figure", PaintFigure},
    };
    const auto found = brushes.find(name);
    if (found == brushes.end()) throw std::runtime_error("no brush <" + name + ">");
    found->second(stage, words);
}
