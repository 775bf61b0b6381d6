#include "battle/scene/camera/LevelCamera.h"
#include "engine/core/Layers.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Shader.h"
#include "engine/scene/Camera.h"
#include "engine/scene/MeshRenderer.h"

#include <string>

// Shows a developer why the camera moves: the part of the screen that counts as free, where the line from its
// middle to the point leaves that part, and where both places are on the ground.

namespace {

constexpr float CrossingSize = 20;  // pixels

engine::Object& MakeMark(std::string name, glm::vec3 place, glm::vec3 size, float alpha) {
    engine::Object& mark = engine::Object::Create(std::move(name));
    mark.Transform().SetPosition(place);
    mark.Transform().SetLocalScale(size);
    auto& renderer = mark.Add<engine::MeshRenderer>();
    renderer.Mesh = engine::Mesh::Box();
    engine::Material& material = renderer.OwnMaterial();
    material.SetShader(engine::Shader::Load("unlit"));
    material.Set(engine::Material::MainColor, engine::Color(1, 0, 0, alpha));
    material.SetTransparent(alpha < 1);
    return mark;
}

}  // namespace

void LevelCamera::MarkBorderBox(const engine::Rect& box, glm::vec2 crossing, glm::vec3 from, glm::vec3 to) {
    for (const auto& mark : _debugObjects)
        if (mark) engine::Destroy(*mark);
    _debugObjects.clear();
    if (DebugBorderBoxCube) DebugBorderBoxCube->SetActive(DebugBorderBox);
    if (!DebugBorderBox) return;
    if (DebugBorderBoxCube) DebugBorderBoxCube->Transform().SetPosition(to);

    const glm::vec3 rig = Host().Transform().Position();
    const std::pair<const char*, glm::vec3> cubes[]{
        {"CUBE0", from}, {"CUBE1", to}, {"CUBE2", rig + 1.4F * (from - to)}, {"CUBE2a", rig + from - to}};
    for (const auto& [name, place] : cubes)
        _debugObjects.emplace_back(MakeMark(name, place, glm::vec3(1), 1));
    // On the screen's layer a unit is a pixel.
    for (engine::Object* mark : {&MakeMark("BOX", {box.Center(), 0}, {box.Size, 0.1F}, 0.3F),
                                 &MakeMark("CROSSING", {crossing, 0}, {glm::vec2(CrossingSize), 0.1F}, 1)}) {
        mark->SetLayer(engine::Layers::Screen);
        _debugObjects.emplace_back(mark);
    }
}
