#include "battle/scene/level/GameObstacle.h"

#include "battle/scene/level/ReadTile.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Json.h"
#include "engine/data/JsonWriter.h"
#include "engine/scene/MeshRenderer.h"
#include "foundation/text/Util.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <utility>

AUTHORED(GameObstacle, Component, Name, Size, BlockLOS, RotateObject);

namespace {

constexpr size_t FieldCount = 6;
constexpr float SeenThrough = 0.4F, FadeSpeed = 3;
constexpr float LongestShade = 10;  // units: an obstacle hides nothing that is farther from it

}  // namespace

std::string_view GameObstacle::ModelOf(std::string_view record) {
    const auto fields = Util::Split(record, '|');
    return fields.size() > 1 ? fields[1] : std::string_view();
}

bool GameObstacle::Init(const engine::Json& record) {
    const auto fields = Util::Split(record.View(), '|');
    if (fields.size() < FieldCount) return false;
    const auto pos = ReadTile(fields[0]), size = ReadTile(fields[2]);
    const auto rotation = fields[5].empty() ? 0 : ReadTileNumber(fields[5]);
    if (!pos || !size || !rotation) return false;
    Pos = *pos;
    Size = {size->X, size->Y};
    BlockLOS = fields[3] == "1";
    Invert = fields[4] == "1";
    if (RotateObject) RotateObject->Transform().SetLocalAngles({0, static_cast<float>(*rotation), 0});
    Positions.clear();
    for (int32_t i = 0; i < size->Y; ++i)
        for (int32_t j = 0; j < size->X; ++j) Positions.push_back(Pos + Coordinate(j, i));
    return true;
}

void GameObstacle::AdjustPosition() {
    if (!Invert) return;
    engine::Transform& place = Host().Transform();
    place.SetRotation(engine::FromAngles({0, 90, 0}) * place.Rotation());
    place.SetPosition(place.Position() + glm::vec3(0, 0, (Size.y - 1) * 2));
}

// ---- units behind the obstacle ----------------------------------------------------------------------------

bool GameObstacle::HidesAny(const std::vector<glm::vec3>& places, glm::vec3 eye) const {
    const auto meshes = Host().GetAllBelow<engine::MeshRenderer>();
    const glm::vec3 middle = Host().Transform().Position();
    return std::ranges::any_of(places, [&](glm::vec3 place) {
        if (glm::distance(place, middle) > LongestShade) return false;
        const glm::vec3 way = place - eye;
        return std::ranges::any_of(meshes, [&](engine::MeshRenderer* mesh) {
            const auto hit = mesh->Cast({eye, glm::normalize(way)});
            return hit && *hit < glm::length(way);
        });
    });
}

void GameObstacle::SeeThrough(bool on) {
    const float opacity =
        std::clamp(_opacity + (on ? -1.F : 1.F) * FadeSpeed * engine::Clock::Delta(), SeenThrough, 1.F);
    if (opacity == std::exchange(_opacity, opacity)) return;
    for (engine::MeshRenderer* mesh : Host().GetAllBelow<engine::MeshRenderer>(engine::Parts::All))
        mesh->Color.A = opacity;
}

void GameObstacle::ToJSON(engine::JsonWriter& into) const {
    into.BeginObject()
        .Member("filename", Host().Name())
        .Member("sizex", static_cast<int32_t>(Size.x))
        .Member("sizey", static_cast<int32_t>(Size.y))
        .Member("name", Name)
        .Member("blocklos", BlockLOS ? 1 : 0)
        .EndObject();
}
