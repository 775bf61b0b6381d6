/*
 * Removes faces whose rays all end on some triangle. Drop puts all the given shapes into one ray
 * tree, then tests each face from seven points with up to 40 directions each, and keeps it at the
 * first ray that gets away. The tree is built before any face goes, so the order of the shapes
 * doesn't change the result.
 */
#include "figures/kit/Prune.h"

#include "figures/kit/Light.h"
#include "figures/kit/Mesh.h"
#include "figures/kit/Parallel.h"
#include "figures/kit/Rays.h"
#include "figures/kit/Shape.h"

using glm::vec3;

namespace {
void Drop(const std::vector<Shape*>& shapes, float rise) {
    Rays rays;
    for (const Shape* shape : shapes) rays.Add(Mesh::From(*shape), glm::mat4(1));
    rays.Build();
    auto seen = [&](const Shape& shape, const Shape::Face& f) {
        vec3 a = shape.Points[size_t(f.A)], b = shape.Points[size_t(f.B)], c = shape.Points[size_t(f.C)];
        vec3 normal = glm::cross(b - a, c - a);
        // A face without an area has no direction to look in, so it is dropped.
        if (glm::length(normal) < 1e-10f) return false;
        normal = glm::normalize(normal);
        vec3 middle = (a + b + c) / 3.0f;
        for (const vec3& p : {middle, glm::mix(a, middle, 0.15f), glm::mix(b, middle, 0.15f),
                              glm::mix(c, middle, 0.15f), glm::mix((a + b) * 0.5f, middle, 0.1f),
                              glm::mix((b + c) * 0.5f, middle, 0.1f), glm::mix((c + a) * 0.5f, middle, 0.1f)})
            for (int i = 0; i < 40; ++i) {
                vec3 along = Spread(normal, i, 40, 0);
                // The small step off the face keeps the ray from meeting the face it leaves.
                if (along.y > rise && rays.Free(p + normal * 0.0005f, along)) return true;
            }
        return false;
    };
    for (Shape* shape : shapes) {
        // Chars, since threads write neighbouring entries at once and a vector<bool> would pack
        // these into shared bytes.
        std::vector<char> visible(shape->Faces.size());
        constexpr int blockSize = 64;
        InParallel(int((visible.size() + blockSize - 1) / blockSize), [&](int block) {
            for (size_t i = size_t(block) * blockSize;
                 i < std::min(visible.size(), size_t(block + 1) * blockSize); i++)
                visible[i] = seen(*shape, shape->Faces[i]) ? 1 : 0;
        });
        std::vector<Shape::Face> kept;
        for (size_t i = 0; i < visible.size(); ++i)
            if (visible[i]) kept.push_back(shape->Faces[i]);
        shape->Faces = kept;
    }
}
}  // namespace

// A unit vector's y is at least -1, so -2 rules out no direction.
void Prune(Shape& shape) { Drop({&shape}, -2); }
void PruneFromAbove(const std::vector<Shape*>& shapes) { Drop(shapes, 0.2f); }
