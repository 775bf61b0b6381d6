#include "engine/render/GltfReader.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"

#include <tiny_gltf.h>

#include <algorithm>
#include <cstring>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtx/matrix_decompose.hpp>

namespace engine {
namespace {

constexpr float BakedRate = 30;                             // keys a second that replace a curve with slopes
constexpr int MostLevels = 64;                              // deepest nesting of nodes
constexpr size_t MostText = 2 << 20, MostEntries = 10'000;  // bytes of JSON; entries of a top-level list
// Limits for a whole file: elements of accessors (a position or a matrix is one element), and pixels. Both
// count as often as they are read, since many parts of a file may use the same bytes.
constexpr size_t MostNumbers = 2'000'000, MostPixels = 4096 * 4096;

// Files are right-handed, so z is mirrored. That turns triangles inside out, and the left-handed camera turns
// them back: corners keep their order.
glm::vec3 ToOurs(glm::vec3 v) { return {v.x, v.y, -v.z}; }
glm::vec4 TurnToOurs(glm::vec4 xyzw) { return {-xyzw.x, -xyzw.y, xyzw.z, xyzw.w}; }
glm::mat4 ToOurs(glm::mat4 m) {
    const glm::mat4 mirror = glm::scale(glm::mat4(1), {1, 1, -1});
    return mirror * m * mirror;
}

class Reader {
  public:
    Reader(std::string_view bytes, const std::string& name) : _name(name) {
        CheckText(bytes);
        tinygltf::TinyGLTF loader;
        // Pictures are decoded below, and a file from a server must not read the disk.
        loader.SetImageLoader(&KeepImage, nullptr);
        loader.SetFsCallbacks(
            {[](const std::string&, void*) { return false; },
             [](const std::string& path, void*) { return path; },
             [](std::vector<unsigned char>*, std::string*, const std::string&, void*) { return false; },
             [](std::string*, const std::string&, const std::vector<unsigned char>&, void*) { return false; },
             nullptr});
        std::string error, warning;
        const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
        if (!loader.LoadBinaryFromMemory(&_file, &error, &warning, data, static_cast<unsigned>(bytes.size())))
            Fail(error.empty() ? "unreadable" : error.substr(0, error.find('\n')));
    }

    std::shared_ptr<Model> Read() {
        _model = std::make_shared<Model>();
        _model->Title = _name;
        ReadTextures();
        ReadMaterials();
        for (const tinygltf::Mesh& mesh : _file.meshes) ReadMesh(mesh);
        ReadNodes();
        for (const tinygltf::Skin& skin : _file.skins) ReadSkin(skin);
        for (const tinygltf::Animation& clip : _file.animations) ReadClip(clip);
        return _model;
    }

  private:
    // Our own parser checks the JSON before the library reads it: deep nesting could overflow the library's
    // stack, and many small entries could fill the memory.
    static void CheckText(std::string_view bytes) {
        constexpr size_t lengthAt = 12, start = 20;
        uint32_t length = 0;
        if (bytes.size() > start) std::memcpy(&length, bytes.data() + lengthAt, sizeof length);
        if (length == 0 || length > bytes.size() - start) Fail("the file is cut");
        if (length > MostText) Fail("too much text");
        const Json file = Json::Parse(std::string(bytes.substr(start, length)));
        for (const auto& [key, list] : file.Members())
            if (list.Size() > MostEntries) Fail("too many " + std::string(key));
    }

    // Keeps only pictures that are written into the JSON. For those in a buffer, the library does not check
    // where their bytes end: Bytes() checks that and reads them.
    static bool KeepImage(tinygltf::Image* image, const int, std::string*, std::string*, int, int,
                          const unsigned char* bytes, int size, void*) {
        if (image->bufferView < 0) image->image.assign(bytes, bytes + size);
        return true;
    }

    template <class List>
    const auto& Entry(const List& list, int index, const char* what) const {
        if (index < 0 || static_cast<size_t>(index) >= list.size())
            Fail(std::string("there is no ") + what + " " + std::to_string(index));
        return list[static_cast<size_t>(index)];
    }

    std::string_view Bytes(const tinygltf::Image& image) const {
        const auto text = [](const std::vector<unsigned char>& bytes) {
            return std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        };
        if (image.bufferView < 0) return text(image.image);
        const tinygltf::BufferView& view = Entry(_file.bufferViews, image.bufferView, "buffer view");
        const std::string_view all = text(Entry(_file.buffers, view.buffer, "buffer").data);
        if (view.byteOffset > all.size()) Fail("a picture beyond the end of the file");
        return all.substr(view.byteOffset, view.byteLength);
    }

    // The elements of an accessor, each with its first four numbers. Converts any type of number, but fails
    // for a sparse accessor.
    std::vector<glm::vec4> Numbers(int index) const {
        const tinygltf::Accessor& accessor = Entry(_file.accessors, index, "accessor");
        const int parts = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type));
        std::vector<glm::vec4> numbers;
        numbers.reserve(std::min(accessor.count, MostNumbers));
        ForEach(accessor, [&](const unsigned char* from, int size) {
            glm::vec4 value(0, 0, 0, 1);
            for (int i = 0; i < std::min(parts, 4); ++i)
                value[i] = Number(from + static_cast<ptrdiff_t>(i) * size, accessor.componentType,
                                  accessor.normalized);
            numbers.push_back(value);
        });
        return numbers;
    }

    template <class Visit>
    void ForEach(const tinygltf::Accessor& accessor, Visit&& visit) const {
        const tinygltf::BufferView& view = Entry(_file.bufferViews, accessor.bufferView, "buffer view");
        const tinygltf::Buffer& buffer = Entry(_file.buffers, view.buffer, "buffer");
        const int size = tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(accessor.componentType));
        const int parts = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type));
        const int stride = accessor.ByteStride(view);
        if (size <= 0 || parts <= 0 || stride <= 0 || accessor.sparse.isSparse)
            Fail("numbers of an unknown kind");
        const size_t start = view.byteOffset + accessor.byteOffset, item = static_cast<size_t>(size) * parts;
        const size_t room = start < buffer.data.size() ? buffer.data.size() - start : 0;
        if (accessor.count > 0 &&
            (room < item || (room - item) / static_cast<size_t>(stride) < accessor.count - 1))
            Fail("numbers beyond the end of the file");
        Count(accessor.count);
        for (size_t i = 0; i < accessor.count; ++i) visit(buffer.data.data() + start + i * stride, size);
    }

    void Count(size_t numbers) const {
        _numbers += numbers;
        if (_numbers > MostNumbers) Fail("too many numbers");
    }

    template <class T>
    static float Read(const unsigned char* from, bool normalized) {
        T value{};
        std::memcpy(&value, from, sizeof value);
        const float number = static_cast<float>(value);
        return normalized ? std::max(number / static_cast<float>(std::numeric_limits<T>::max()), -1.f)
                          : number;
    }

    static float Number(const unsigned char* from, int type, bool normalized) {
        switch (type) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return Read<int8_t>(from, normalized);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return Read<uint8_t>(from, normalized);
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return Read<int16_t>(from, normalized);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return Read<uint16_t>(from, normalized);
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                return Read<uint32_t>(from, false);
            default:
                return Read<float>(from, false);
        }
    }

    void ReadTextures() {
        size_t pixels = 0;
        for (const tinygltf::Texture& texture : _file.textures) {
            const tinygltf::Image& image = Entry(_file.images, texture.source, "picture");
            auto read = Texture::Decode(Bytes(image), _name + "/" + image.name);
            read->SetWrap(TextureWrap::Repeat);
            pixels += static_cast<size_t>(read->Size().x * read->Size().y);
            if (pixels > MostPixels) Fail("too many pixels");
            _textures.push_back(std::move(read));
        }
    }

    void ReadMaterials() {
        for (const tinygltf::Material& from : _file.materials) {
            const bool glows = from.extensions.contains("KHR_materials_unlit");
            auto material = std::make_shared<Material>(glows ? "unlit" : "lit");
            material->SetName(from.name);
            const auto& base = from.pbrMetallicRoughness;
            if (base.baseColorFactor.size() == 4) {
                const auto part = [&base](size_t i) { return static_cast<float>(base.baseColorFactor[i]); };
                material->Set(Material::MainColor, Color{part(0), part(1), part(2), part(3)});
            }
            if (base.baseColorTexture.index >= 0)
                material->SetTexture(Material::MainTexture,
                                     Entry(_textures, base.baseColorTexture.index, "texture"));
            material->SetTransparent(from.alphaMode == "BLEND");
            _materials.push_back(std::move(material));
        }
        _materials.push_back(std::make_shared<Material>("lit"));  // for parts that name no material
    }

    void ReadMesh(const tinygltf::Mesh& from) {
        auto mesh = std::make_shared<Mesh>();
        mesh->Name = from.name;
        std::vector<std::shared_ptr<Material>> materials;
        for (const tinygltf::Primitive& part : from.primitives) {
            if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1) continue;
            AddPart(*mesh, part);
            materials.push_back(part.material < 0 ? _materials.back()
                                                  : Entry(_materials, part.material, "material"));
        }
        mesh->Changed();
        _meshes.emplace_back(std::move(mesh), std::move(materials));
    }

    void AddPart(Mesh& mesh, const tinygltf::Primitive& part) const {
        const auto read = [&](const char* name) {
            const auto found = part.attributes.find(name);
            return found == part.attributes.end() ? std::vector<glm::vec4>{} : Numbers(found->second);
        };
        const auto positions = read("POSITION"), normals = read("NORMAL"), uvs = read("TEXCOORD_0");
        const auto tints = read("COLOR_0"), joints = read("JOINTS_0"), weights = read("WEIGHTS_0");
        const size_t count = positions.size();
        const size_t start = mesh.Vertices.size();
        mesh.Vertices.reserve(start + count);
        for (size_t i = 0; i < count; ++i) {
            MeshVertex vertex;
            vertex.Position = ToOurs(glm::vec3(positions[i]));
            if (i < normals.size()) vertex.Normal = ToOurs(glm::vec3(normals[i]));
            if (i < uvs.size()) vertex.Uv = {uvs[i].x, 1 - uvs[i].y};
            if (i < tints.size()) vertex.Tint = Pack({tints[i].x, tints[i].y, tints[i].z, tints[i].w});
            mesh.Vertices.push_back(vertex);
        }
        if (joints.size() >= count && weights.size() >= count && count > 0) {
            mesh.Weights.resize(start);
            for (size_t i = 0; i < count; ++i) {
                MeshWeights moved;
                for (int j = 0; j < 4; ++j) {
                    if (!(joints[i][j] >= 0 && joints[i][j] <= 65535)) Fail("a joint without a number");
                    moved.Joints[static_cast<size_t>(j)] = static_cast<uint16_t>(joints[i][j]);
                }
                moved.Weights = weights[i];
                mesh.Weights.push_back(moved);
            }
        } else if (!mesh.Weights.empty()) {
            mesh.Weights.resize(mesh.Vertices.size());
        }
        const auto first = static_cast<uint32_t>(mesh.Corners.size());
        if (part.indices >= 0) {
            const tinygltf::Accessor& accessor = Entry(_file.accessors, part.indices, "accessor");
            ForEach(accessor, [&](const unsigned char* from, int size) {
                uint32_t corner = 0;
                std::memcpy(&corner, from, static_cast<size_t>(std::min(size, 4)));
                if (corner >= count) Fail("a corner beyond its vertices");
                mesh.Corners.push_back(static_cast<uint32_t>(start) + corner);
            });
        } else {
            for (size_t i = 0; i < count; ++i) mesh.Corners.push_back(static_cast<uint32_t>(start + i));
        }
        const auto corners = static_cast<uint32_t>(mesh.Corners.size()) - first;
        mesh.Parts.push_back({first, corners / 3 * 3});
        if (normals.size() < count) GiveNormals(mesh, first);
    }

    // Computes the normals of a part that lacks them. A vertex gets the normal of its triangle. If several
    // triangles share the vertex, it gets the mean of their normals, in which large triangles count more.
    static void GiveNormals(Mesh& mesh, uint32_t first) {
        for (size_t i = first; i < mesh.Corners.size(); ++i)
            mesh.Vertices[mesh.Corners[i]].Normal = glm::vec3(0);
        for (size_t i = first; i + 2 < mesh.Corners.size(); i += 3) {
            const auto at = [&](size_t corner) -> MeshVertex& {
                return mesh.Vertices[mesh.Corners[i + corner]];
            };
            const glm::vec3 normal =
                glm::cross(at(2).Position - at(0).Position, at(1).Position - at(0).Position);
            for (size_t corner = 0; corner < 3; ++corner) at(corner).Normal += normal;
        }
        for (size_t i = first; i < mesh.Corners.size(); ++i) {
            glm::vec3& normal = mesh.Vertices[mesh.Corners[i]].Normal;
            normal = glm::dot(normal, normal) > 0 ? glm::normalize(normal) : glm::vec3(0, 1, 0);
        }
    }

    void ReadNodes() {
        _places.assign(_file.nodes.size(), -1);
        std::vector<bool> isChild(_file.nodes.size());
        for (const tinygltf::Node& node : _file.nodes)
            for (const int child : node.children)
                if (child >= 0 && static_cast<size_t>(child) < isChild.size())
                    isChild[static_cast<size_t>(child)] = true;
        for (size_t i = 0; i < _file.nodes.size(); ++i)
            if (!isChild[i]) AddNode(static_cast<int>(i), -1, 1);
        // The loop above starts at nodes without a parent, so it never reaches nodes that are each other's
        // children.
        if (_model->Nodes.size() < _file.nodes.size()) Fail("nodes form a ring");
    }

    void AddNode(int index, int parent, int level) {
        if (level > MostLevels) Fail("its nodes hang too deep");
        const tinygltf::Node& from = Entry(_file.nodes, index, "node");
        int& place = _places[static_cast<size_t>(index)];
        if (place >= 0) Fail("a node hangs in two places");
        place = static_cast<int>(_model->Nodes.size());
        ModelNode node;
        node.Name = from.name;
        node.Parent = parent;
        const auto three = [](const std::vector<double>& v) { return glm::vec3(v[0], v[1], v[2]); };
        if (from.matrix.size() == 16) {
            glm::mat4 matrix(1);
            for (int i = 0; i < 16; ++i)
                matrix[i / 4][i % 4] = static_cast<float>(from.matrix[static_cast<size_t>(i)]);
            glm::vec3 skew;
            glm::vec4 perspective;
            glm::decompose(ToOurs(matrix), node.Scale, node.Rotation, node.Position, skew, perspective);
        } else {
            if (from.translation.size() == 3) node.Position = ToOurs(three(from.translation));
            if (from.scale.size() == 3) node.Scale = three(from.scale);
            if (from.rotation.size() == 4) {
                const glm::vec4 turn = TurnToOurs(glm::vec4(three(from.rotation), from.rotation[3]));
                node.Rotation = {turn.w, turn.x, turn.y, turn.z};
            }
        }
        if (from.mesh >= 0) {
            const auto& [mesh, materials] = Entry(_meshes, from.mesh, "mesh");
            node.Mesh = mesh;
            node.Materials = materials;
        }
        node.Skin = from.skin < static_cast<int>(_file.skins.size()) ? from.skin : -1;
        const int own = place;
        _model->Nodes.push_back(std::move(node));
        for (const int child : from.children) AddNode(child, own, level + 1);
    }

    void ReadSkin(const tinygltf::Skin& from) {
        ModelSkin skin;
        for (const int joint : from.joints) skin.Joints.push_back(Entry(_places, joint, "joint"));
        skin.Inverse.assign(skin.Joints.size(), glm::mat4(1));
        if (from.inverseBindMatrices >= 0) {
            const tinygltf::Accessor& matrices = Entry(_file.accessors, from.inverseBindMatrices, "accessor");
            if (matrices.type != TINYGLTF_TYPE_MAT4 ||
                matrices.componentType != TINYGLTF_COMPONENT_TYPE_FLOAT)
                Fail("a skin without matrices");
            size_t next = 0;
            ForEach(matrices, [&](const unsigned char* data, int) {
                if (next >= skin.Inverse.size()) return;
                std::memcpy(&skin.Inverse[next][0][0], data, sizeof(glm::mat4));
                skin.Inverse[next] = ToOurs(skin.Inverse[next]);
                ++next;
            });
        }
        _model->Skins.push_back(std::move(skin));
    }

    void ReadClip(const tinygltf::Animation& from) {
        ModelClip clip;
        clip.Name = from.name;
        for (const tinygltf::AnimationChannel& channel : from.channels) {
            const tinygltf::AnimationSampler& sampler = Entry(from.samplers, channel.sampler, "track");
            ModelTrack track;
            if (channel.target_path == "rotation")
                track.Kind = TrackKind::Rotation;
            else if (channel.target_path == "scale")
                track.Kind = TrackKind::Scale;
            else if (channel.target_path != "translation")
                continue;
            track.Node = Entry(_places, channel.target_node, "node");
            track.Steps = sampler.interpolation == "STEP";
            for (const glm::vec4& time : Numbers(sampler.input)) track.Times.push_back(time.x);
            track.Values = Numbers(sampler.output);
            if (sampler.interpolation == "CUBICSPLINE") Bake(track);
            if (track.Times.empty() || track.Values.size() < track.Times.size())
                Fail("clip " + clip.Name + " lacks keys");
            for (glm::vec4& value : track.Values) {
                if (track.Kind == TrackKind::Rotation) value = TurnToOurs(value);
                if (track.Kind == TrackKind::Position) value.z = -value.z;
            }
            clip.Length = std::max(clip.Length, track.Times.back());
            clip.Tracks.push_back(std::move(track));
        }
        if (from.extras.IsObject())
            for (const std::string& key : from.extras.Keys()) {
                const tinygltf::Value& note = from.extras.Get(key);
                if (note.IsNumber()) clip.Notes[key] = static_cast<float>(note.GetNumberAsDouble());
                if (note.IsBool()) clip.Notes[key] = note.Get<bool>() ? 1.f : 0.f;
            }
        clip.Length = std::max(clip.Length, clip.Note("length"));
        _model->Clips.push_back(std::move(clip));
    }

    // Replaces keys with slopes by many keys without slopes.
    void Bake(ModelTrack& track) const {
        const std::vector<float> times = track.Times;
        const std::vector<glm::vec4> keys = track.Values;
        if (times.empty() || keys.size() < times.size() * 3) return;
        track.Times.clear();
        track.Values.clear();
        for (size_t i = 0; i + 1 < times.size(); ++i) {
            const float span = times[i + 1] - times[i];
            const float wanted = span * BakedRate;
            const int steps = wanted > 1 ? static_cast<int>(std::min(wanted, 1000.f)) : 1;
            Count(static_cast<size_t>(steps));
            for (int step = 0; step < steps; ++step) {
                const float t = static_cast<float>(step) / static_cast<float>(steps), t2 = t * t, t3 = t2 * t;
                track.Times.push_back(times[i] + span * t);
                track.Values.push_back(
                    (2 * t3 - 3 * t2 + 1) * keys[i * 3 + 1] + (t3 - 2 * t2 + t) * span * keys[i * 3 + 2] +
                    (3 * t2 - 2 * t3) * keys[i * 3 + 4] + (t3 - t2) * span * keys[i * 3 + 3]);
            }
        }
        track.Times.push_back(times.back());
        track.Values.push_back(keys[(times.size() - 1) * 3 + 1]);
    }

    std::string _name;
    mutable size_t _numbers = 0;  // elements read so far, at most MostNumbers
    tinygltf::Model _file{};
    std::shared_ptr<Model> _model{};
    std::vector<std::shared_ptr<Texture>> _textures{};
    std::vector<std::shared_ptr<Material>> _materials{};
    std::vector<std::pair<std::shared_ptr<Mesh>, std::vector<std::shared_ptr<Material>>>> _meshes{};
    std::vector<int> _places{};  // for each node of the file its place in the model; -1: not read yet
};

}  // namespace

std::shared_ptr<Model> ReadGltf(std::string_view bytes, const std::string& name) {
    return Reader(bytes, name).Read();
}

}  // namespace engine
