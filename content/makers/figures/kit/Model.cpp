/*
 * Takes a model from shapes to lit meshes, and turns the placements of its parts into matrices in
 * model space. Parts are a flat list linked by parent index. Complete prunes the shapes, builds
 * the skins, bakes the light and then sets the rest pose. Digest sums up the input of that work,
 * so its value may differ once Complete has changed the shapes and rests.
 */
#include "figures/kit/Model.h"

#include "figures/kit/Light.h"
#include "figures/kit/Prune.h"

#include <glm/gtc/matrix_transform.hpp>

namespace {
// A 64-bit FNV-1a hash: the order of the Add calls counts, as each byte is mixed into the value so
// far.
struct Print {
    void Add(const void* data, size_t size) {
        const auto* bytes = static_cast<const unsigned char*>(data);
        for (size_t i = 0; i < size; ++i) Value = (Value ^ bytes[i]) * 1099511628211u;
    }
    template <class T>
    void Add(const std::vector<T>& list) {
        Add(list.data(), list.size() * sizeof(T));
    }

    uint64_t Value = 14695981039346656037u;
};
}  // namespace

glm::mat4 Placement::Matrix() const {
    // Applied from right to left: scale, then turn, then move, so Size acts along the part's own
    // axes.
    return glm::translate(glm::mat4(1), At) * glm::mat4_cast(Turn) * glm::scale(glm::mat4(1), Size);
}

int Model::Add(std::string name, int parent, glm::vec3 at, Shape solid) {
    Placement rest;
    rest.At = at;
    Parts.push_back({std::move(name), parent, rest, std::move(solid), {}, true});
    return int(Parts.size()) - 1;
}

int Model::Find(const std::string& name) const {
    for (size_t i = 0; i < Parts.size(); ++i)
        if (Parts[i].Name == name) return int(i);
    return -1;
}

Pose Model::RestPose() const {
    Pose pose;
    for (const Part& part : Parts) pose.push_back(part.Rest);
    return pose;
}

std::vector<glm::mat4> Model::Places(const Pose& pose) const {
    std::vector<glm::mat4> places;
    for (size_t i = 0; i < Parts.size(); ++i) {
        glm::mat4 own = pose[i].Matrix();
        // The parent's matrix must be in the list by now, so a part may not stand before its
        // parent.
        places.push_back(Parts[i].Parent < 0 ? own : places[size_t(Parts[i].Parent)] * own);
    }
    return places;
}

size_t Model::TriangleCount() const {
    size_t count = 0;
    for (const Part& part : Parts) count += part.Skin.TriangleCount();
    return count;
}

const Clip* Model::FindClip(const std::string& name) const {
    for (const Clip& clip : Clips)
        if (clip.Name == name) return &clip;
    return nullptr;
}

void Model::Complete(const BakedLight& light) {
    if (Still) {
        std::vector<Shape*> shapes;
        for (Part& part : Parts)
            if (part.Casts) shapes.push_back(&part.Solid);
        PruneFromAbove(shapes);
    }
    for (Part& part : Parts) {
        // Parts that cast in a still model have been pruned together above; the others are pruned
        // one at a time.
        if (!Still || !part.Casts) Prune(part.Solid);
        part.Skin = Mesh::From(part.Solid);
    }
    // Must come before the rest pose changes below, since Bake places the parts by it.
    Bake(*this, light);
    if (Clips.empty()) return;
    // The model then rests in the first pose of its first clip, which needs a placement for each
    // part.
    for (size_t i = 0; i < Parts.size(); ++i) Parts[i].Rest = Clips.front().Poses.front()[i];
}

std::string Model::Digest(const BakedLight& light) const {
    Print print;
    for (const Part& part : Parts) {
        print.Add(part.Name.data(), part.Name.size());
        print.Add(&part.Parent, sizeof part.Parent);
        print.Add(&part.Rest, sizeof part.Rest);
        print.Add(&part.Casts, sizeof part.Casts);
        print.Add(part.Solid.Points);
        print.Add(part.Solid.Tints);
        for (const Shape::Face& f : part.Solid.Faces) {
            // Copied into floats, so that padding bytes inside a Face can't change the hash.
            float numbers[] = {float(f.A), float(f.B), float(f.C), f.Crease, float(f.Glow)};
            print.Add(numbers, sizeof numbers);
        }
    }
    for (const Clip& clip : Clips) {
        float notes[] = {clip.Strike, clip.Stride, float(clip.Loops)};
        print.Add(clip.Name.data(), clip.Name.size());
        print.Add(notes, sizeof notes);
        for (const Pose& pose : clip.Poses) print.Add(pose);
    }
    print.Add(&Still, sizeof Still);
    // A new field of BakedLight must be added here by hand, or a change to it would leave the
    // digest as it was.
    const float lit[] = {light.Reach,     light.Strength,      light.Dark.Red,      light.Dark.Green,
                         light.Dark.Blue, light.Sun.x,         light.Sun.y,         light.Sun.z,
                         light.SunShade,  light.Tone.Red,      light.Tone.Green,    light.Tone.Blue,
                         light.Haze,      float(light.Ground), float(light.Samples)};
    print.Add(lit, sizeof lit);
    print.Add(light.Lamps);
    return Name + " " + std::to_string(print.Value);
}
