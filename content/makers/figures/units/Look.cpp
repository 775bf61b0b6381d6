/*
 * Adds a part to a figure that may already have clips, or an alternative look made of one part.
 */
#include "figures/units/Figure.h"

void Figure::Wear(const std::string& name, const std::string& parent, const Shape& solid) {
    const int part = Solid.Add(name, Solid.Find(parent), {0, 0, 0}, solid);
    // Each pose needs an entry for the new part.
    for (Clip& clip : Solid.Clips)
        for (Pose& pose : clip.Poses) pose.push_back(Solid.Parts[size_t(part)].Rest);
}

void Figure::Or(const std::string& part, const std::string& name, const Shape& solid) {
    Look look{part, {}};
    look.Solid.Name = name;
    look.Solid.Add(name, -1, {0, 0, 0}, solid);
    Looks.push_back(std::move(look));
}
