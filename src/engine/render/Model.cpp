/*
 * Loads models through one shared cache and answers questions about them. Load() reads the asset
 * and hands its bytes to Decode(), which turns a reader's exception into a log line and null; the
 * cache then falls back on Placeholder(). ModelTrack::At() samples the keys of a clip's track at a
 * given time.
 */
#include "engine/render/Model.h"

#include "engine/core/AssetCache.h"
#include "engine/core/Log.h"
#include "engine/render/GltfReader.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

#include <algorithm>

namespace engine {
namespace {

AssetCache<Model>& Known() {
    static AssetCache<Model> known(Forget::WhenUnused);
    return known;
}

std::shared_ptr<Model> Placeholder(std::string_view name) {
    auto model = std::make_shared<Model>();
    model->Title = std::string(name);
    ModelNode node;
    // Lookups of the nodes a caller expects normally give -1 here, so callers must cope with that.
    node.Name = "missing";
    node.Mesh = Mesh::Box();
    auto material = std::make_shared<Material>("lit");
    material->Set(Material::MainColor, Color{1, 0, 0.8f, 1});
    node.Materials = {material};
    model->Nodes.push_back(std::move(node));
    return model;
}

}  // namespace

glm::vec4 ModelTrack::At(float time) const {
    if (Times.empty()) return {0, 0, 0, 1};
    // Finds the first key later than `time`, so the times must be in ascending order, with a value
    // for each. For times 0, 1, 3 and time 2, i is 2 and t is (2 - 1) / (3 - 1) = 0.5. Outside the
    // keys the nearest end value holds.
    const auto next = std::upper_bound(Times.begin(), Times.end(), time);
    if (next == Times.begin()) return Values.front();
    const auto i = static_cast<size_t>(next - Times.begin());
    if (next == Times.end() || Steps) return Values[i - 1];
    const float t = (time - Times[i - 1]) / (Times[i] - Times[i - 1]);
    const glm::vec4 a = Values[i - 1];
    glm::vec4 b = Values[i];
    if (Kind != TrackKind::Rotation) return a + (b - a) * t;
    if (glm::dot(a, b) < 0) b = -b;  // turns the shorter way round
    // A straight blend of two unit quaternions is shorter than 1, so it is brought back to unit
    // length.
    return glm::normalize(a + (b - a) * t);
}

float ModelClip::Note(std::string_view name, float otherwise) const {
    const auto found = Notes.find(name);
    return found == Notes.end() ? otherwise : found->second;
}

std::shared_ptr<Model> Model::Decode(std::string_view bytes, std::string_view name) {
    std::shared_ptr<Model> model;
    try {
        model = ReadGltf(bytes, std::string(name));
    } catch (const std::exception& fault) {
        LogError("Model " + std::string(name) + ": " + fault.what());
    }
    return model;
}

std::shared_ptr<Model> Model::Load(std::string_view name) {
    return Known().Get(
        name,
        [name] {
            const auto bytes = ReadAsset(std::string(name) + ".glb");
            // Only the missing file is logged here, because Decode() logs a damaged one itself.
            if (!bytes) LogError("There is no model " + std::string(name));
            const int source = LastAssetSource();
            auto model = bytes ? Decode(*bytes, name) : nullptr;
            // Decode may have read a shader from another source. The cache has to note the model's source.
            NoteAssetSource(source);
            return model;
        },
        [name] { return Placeholder(name); });
}

void Model::Name(std::string_view name, std::shared_ptr<Model> model) { Known().Set(name, std::move(model)); }

// With duplicate names the first node wins.
int Model::Find(std::string_view node) const {
    for (size_t i = 0; i < Nodes.size(); ++i)
        if (Nodes[i].Name == node) return static_cast<int>(i);
    return -1;
}

// The pointer leads into Clips, so it holds only while the model lives and that list is unchanged.
const ModelClip* Model::FindClip(std::string_view name) const {
    for (const ModelClip& clip : Clips)
        if (clip.Name == name) return &clip;
    return nullptr;
}

}  // namespace engine
