#include "Prune.h"

#include "Light.h"
#include "Mesh.h"
#include "Rays.h"
#include "Shape.h"

using glm::vec3;

void Prune(Shape& shape) {
    Rays rays;
    rays.Add(Mesh::From(shape), glm::mat4(1));
    rays.Build();
    auto seen = [&](const Shape::Face& f) {
        vec3 a = shape.Points[size_t(f.A)], b = shape.Points[size_t(f.B)], c = shape.Points[size_t(f.C)];
        vec3 normal = glm::cross(b - a, c - a);
        if (glm::length(normal) < 1e-10f) return false;
        normal = glm::normalize(normal);
        vec3 middle = (a + b + c) / 3.0f;
        for (vec3 p : {middle, glm::mix(a, middle, 0.15f), glm::mix(b, middle, 0.15f), glm::mix(c, middle, 0.15f),
                       glm::mix((a + b) * 0.5f, middle, 0.1f), glm::mix((b + c) * 0.5f, middle, 0.1f), glm::mix((c + a) * 0.5f, middle, 0.1f)})
            for (int i = 0; i < 40; i++)
                if (!rays.Nearest(p + normal * 0.0005f, Spread(normal, i, 40, 0)).Face) return true;
        return false;
    };
    std::vector<Shape::Face> kept;
    for (const Shape::Face& face : shape.Faces)
        if (seen(face)) kept.push_back(face);
    shape.Faces = kept;
}
