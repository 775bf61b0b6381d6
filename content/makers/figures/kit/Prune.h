#pragma once

class Shape;

// Drops the faces of a solid that nobody can ever see because the rest of the same solid covers them.
void Prune(Shape& shape);
