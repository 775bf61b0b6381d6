#pragma once

#include <vector>

class Shape;

// Drops the faces of a solid that can never be seen, since the rest of the same solid covers them.
void Prune(Shape& shape);
// Drops the hidden faces of solids that never move against each other and are only seen from above.
void PruneFromAbove(const std::vector<Shape*>& shapes);
