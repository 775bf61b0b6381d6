#include "Model.h"

#include <glm/gtc/matrix_transform.hpp>

glm::mat4 Placement::Matrix() const {
    return glm::translate(glm::mat4(1), At) * glm::mat4_cast(Turn) * glm::scale(glm::mat4(1), Size);
}

int Model::Add(std::string name, int parent, glm::vec3 at, Shape solid) {
    Placement rest;
    rest.At = at;
    Parts.push_back({std::move(name), parent, rest, std::move(solid), {}});
    return int(Parts.size()) - 1;
}

int Model::Find(const std::string& name) const {
    for (size_t i = 0; i < Parts.size(); i++)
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
    for (size_t i = 0; i < Parts.size(); i++) {
        glm::mat4 own = pose[i].Matrix();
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
