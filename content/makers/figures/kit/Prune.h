#pragma once

#include <vector>

class Shape;

// Drops the faces of a solid that nobody can ever see because the rest of the same solid covers them.
void Prune(Shape& shape);
// The same for solids that stand together for good and are only seen from above.
void PruneFromAbove(const std::vector<Shape*>& shapes);
