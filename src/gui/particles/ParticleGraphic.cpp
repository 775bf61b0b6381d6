/*
 * Gathers the corners of the particles on the same object in OnLateFrame, flattened for the
 * canvas, and keeps them for Build to draw and Reach to measure.
 */
#include "gui/particles/ParticleGraphic.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleQuads.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/ui/QuadMesh.h"

#include <glm/glm.hpp>

AUTHORED(ParticleGraphic, Graphic);

void ParticleGraphic::OnCreated() {
    _player = Host().Get<engine::ParticlePlayer>();
    engine::Check(_player != nullptr, "There are no particles on " + Host().Path());
    _player->OnWidget = true;
}

void ParticleGraphic::OnLateFrame() {
    const bool before = !_corners.empty();
    _corners.clear();
    const engine::ParticleSystem& particles = _player->System();
    // Drops the depth. Circles lie in x and z, so they are set upright.
    glm::mat4 place(1);
    // Column 2 says where z goes: to nothing, or for a circle to y, so that (3, 0, 5) becomes (3,
    // 5, 0).
    place[2] = {0, particles.Settings.Shape == engine::EmitShape::Circle ? 1 : 0, 0, 0};
    // Multiplied on the right, the inverse acts first: world points become local before the depth
    // is dropped.
    if (particles.Settings.InWorld) place *= glm::inverse(Host().Transform().Matrix());
    engine::AddParticles(_corners, particles, place, {1, 0, 0}, {0, 1, 0});
    // The frame in which the last particle vanishes must still mark a change, or its quad would
    // stay.
    if (before || !_corners.empty()) MarkDirty();
}

void ParticleGraphic::OnDisabled() {
    Graphic::OnDisabled();
    _corners.clear();
    MarkDirty();
}

void ParticleGraphic::Build(engine::QuadMesh& mesh) {
    const std::shared_ptr<engine::Material> look = _player->Look();
    mesh.Add({look->TextureOf(engine::Material::MainTexture), look}, _corners);
}

engine::Rect ParticleGraphic::Reach() const {
    // Starting from 0 keeps the origin inside the rectangle: corners from (2, 2) to (5, 4) give a
    // place of (0, 0) and a size of (5, 4).
    glm::vec2 min(0), max(0);
    for (const engine::QuadVertex& corner : _corners) {
        min = glm::min(min, glm::vec2(corner.Position));
        max = glm::max(max, glm::vec2(corner.Position));
    }
    return {min, max - min};
}
