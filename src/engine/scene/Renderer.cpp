/*
 * Holds what all renderers share: their materials, their sorting order and the tests for
 * visibility. Draw checks that the renderer is alive and its layer shown, then leaves the drawing
 * to Show in the subclass. Materials are copied only on writing: OwnMaterial marks the copy with
 * this renderer's number, and later writes find that mark and go to the same copy.
 */
#include "engine/scene/Renderer.h"

#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/render/Shader.h"

#include <algorithm>
#include <glm/glm.hpp>
#include <map>

namespace engine {
namespace {

// The distance between two sorting layers. "Effects" with Order 5 sorts as 10005 and "Background"
// with Order 5 as -9995. Orders nearer to zero than 5000 cannot cross into another layer.
constexpr int OrdersALayer = 10000;

int NumberOfSortingLayer(const std::string& name) {
    static const std::map<std::string, int> layers{
        {"Background", -1}, {"", 0}, {"Default", 0}, {"Effects", 1}};
    const auto found = layers.find(name);
    if (found == layers.end()) LogWarning("There is no sorting layer " + name);
    return found == layers.end() ? 0 : found->second;
}

}  // namespace

const Material* Renderer::SharedMaterial(int part) const {
    // A negative part turns into a huge index and so gives null like any other missing part.
    // MeshRenderer relies on this when it has no materials.
    const auto index = static_cast<size_t>(part);
    return index < Materials.size() ? Materials[index].get() : nullptr;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material, int part) {
    Check(part >= 0, "There is no part " + std::to_string(part));
    // Slots skipped by the growth stay null: setting part 2 on an empty list leaves parts 0 and 1
    // without a material.
    if (Materials.size() <= static_cast<size_t>(part)) Materials.resize(static_cast<size_t>(part) + 1);
    Materials[static_cast<size_t>(part)] = std::move(material);
}

Material& Renderer::OwnMaterial(int part) {
    if (!SharedMaterial(part)) SetMaterial(std::make_shared<Material>(), part);
    std::shared_ptr<Material>& material = Materials[static_cast<size_t>(part)];
    // Holds for a shared material and also for one owned by another renderer, so a write never
    // shows up elsewhere.
    if (material->Owner != Number()) {
        material = material->Copied();
        material->Owner = Number();
    }
    return *material;
}

void Renderer::SetValue(std::string_view name, glm::vec4 value) {
    // The shader is asked first, so materials that do not know the value stay shared.
    for (size_t i = 0; i < Materials.size(); ++i)
        if (Materials[i] && Materials[i]->Shader().Has(name))
            OwnMaterial(static_cast<int>(i)).Set(name, value);
}

void Renderer::OnFieldsWritten() {
    // If this renderer is a copy, it gets its own copies of the materials that its source has written to.
    for (size_t i = 0; i < Materials.size(); ++i)
        if (Materials[i] && Materials[i]->Owner != 0) OwnMaterial(static_cast<int>(i));
}

void Renderer::Draw(DrawList& list) {
    // A renderer that was destroyed in this frame has not left the stage yet.
    if (IsAlive() && list.Camera.Shows(Host().Layer())) Show(list);
}

int Renderer::SortingOrder() const {
    // The name is looked up again only when it changes, which also keeps the warning about an
    // unknown layer from coming every frame. The starting values, "" and 0, already match the
    // default layer.
    if (_sortedAs != SortingLayer) {
        _sortedAs = SortingLayer;
        _sorting = NumberOfSortingLayer(SortingLayer) * OrdersALayer;
    }
    return _sorting + Order;
}

Bounds Renderer::BoundsAt(const engine::Bounds& local, const glm::mat4& place) {
    const glm::vec3 center = place * glm::vec4(local.Center(), 1), half = local.Size() / 2.f;
    // Each axis of the box adds its full extent, whatever its sign, so the result encloses the
    // turned box. A cube with half size 1, turned by 45 degrees about y, reaches 0.707 + 0.707 =
    // 1.414 along x.
    const glm::vec3 reach = glm::abs(glm::vec3(place[0])) * half.x + glm::abs(glm::vec3(place[1])) * half.y +
                            glm::abs(glm::vec3(place[2])) * half.z;
    return {center - reach, center + reach};
}

// Tests a sphere around the box, which holds however the object is turned. Its radius is half the
// diagonal times the largest scale: size (2, 4, 4) has a diagonal of 6, so at scale 2 the radius
// is 3 * 2 = 6.
bool Renderer::MaySee(const DrawList& list, const engine::Bounds& local, const glm::mat4& place) {
    const auto squared = [&place](int axis) {
        return glm::dot(glm::vec3(place[axis]), glm::vec3(place[axis]));
    };
    const float scale = std::sqrt(std::max({squared(0), squared(1), squared(2)}));
    return list.MaySee(place * glm::vec4(local.Center(), 1), glm::length(local.Size()) / 2 * scale);
}

AUTHORED(Renderer, Component, Materials, Order, SortingLayer);

}  // namespace engine
