#include "engine/render/GltfReader.h"

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/JsonRange.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <cstring>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtx/matrix_decompose.hpp>

namespace engine {
namespace {

enum ComponentType { Byte = 5120, UByte, Short, UShort, UInt = 5125, Float };  // as the files number them
constexpr int Triangles = 4;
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
    // A binary glTF file has a header, then its JSON, then its numbers and pictures. Each part follows its
    // length and its kind.
    Reader(std::string_view bytes, const std::string& name) : _name(name) {
        constexpr size_t header = 12, start = header + 8;
        const auto lengthAt = [&](size_t place) {
            uint32_t length = 0;
            if (place + start - header <= bytes.size())
                std::memcpy(&length, bytes.data() + place, sizeof length);
            return size_t{length};
        };
        if (!bytes.starts_with("glTF")) Fail("no binary glTF file");
        const size_t length = lengthAt(header);
        if (length == 0 || length > bytes.size() - start) Fail("the file is cut");
        if (length > MostText) Fail("too much text");
        _file = Json::Parse(std::string(bytes.substr(start, length)));
        for (const auto& [key, list] : _file.Members())
            if (list.Size() > MostEntries) Fail("too many " + std::string(key));
        const size_t end = start + length, data = lengthAt(end);
        if (data > 0) _data = bytes.substr(end + start - header, data);
        _accessors = _file["accessors"];
        _views = _file["bufferViews"];
    }

    std::shared_ptr<Model> Read() {
        _model = std::make_shared<Model>();
        _model->Title = _name;
        ReadTextures();
        ReadMaterials();
        for (const Json& mesh : _file["meshes"].Elements()) ReadMesh(mesh);
        ReadNodes();
        for (const Json& skin : _file["skins"].Elements()) ReadSkin(skin);
        for (const Json& clip : _file["animations"].Elements()) ReadClip(clip);
        return _model;
    }

  private:
    static int Index(const Json& value) { return value ? value.Int() : -1; }
    static size_t Place(const Json& value) {
        return static_cast<size_t>(std::clamp<int64_t>(value.Long(), 0, std::numeric_limits<int32_t>::max()));
    }
    static int PartsOf(std::string_view type) {
        return type == "SCALAR" ? 1
               : type == "VEC2" ? 2
               : type == "VEC3" ? 3
               : type == "VEC4" ? 4
               : type == "MAT4" ? 16
                                : 0;
    }
    static int SizeOf(int type) {
        return type == Float || type == UInt     ? 4
               : type == Short || type == UShort ? 2
               : type == Byte || type == UByte   ? 1
                                                 : 0;
    }

    static Json Entry(const Json& list, int index, const char* what) {
        const Json entry = list[index];
        if (!entry) Fail(std::string("there is no ") + what + " " + std::to_string(index));
        return entry;
    }
    template <class T>
    static const T& At(const std::vector<T>& list, int index, const char* what) {
        if (index < 0 || static_cast<size_t>(index) >= list.size())
            Fail(std::string("there is no ") + what + " " + std::to_string(index));
        return list[static_cast<size_t>(index)];
    }

    std::string_view Bytes(const Json& image) const {
        const Json view = Entry(_views, Index(image["bufferView"]), "buffer view");
        const size_t start = Place(view["byteOffset"]);
        if (start > _data.size()) Fail("a picture beyond the end of the file");
        return _data.substr(start, Place(view["byteLength"]));
    }

    // The elements of an accessor, each with its first four numbers. Converts any type of number, but fails
    // for a sparse accessor.
    std::vector<glm::vec4> Numbers(int index) const {
        const Json accessor = Entry(_accessors, index, "accessor");
        const int parts = std::min(PartsOf(accessor["type"].View()), 4),
                  type = accessor["componentType"].Int();
        const bool normalized = accessor["normalized"].Bool();
        std::vector<glm::vec4> numbers;
        numbers.reserve(std::min(Place(accessor["count"]), MostNumbers));
        ForEach(accessor, [&](const unsigned char* from, int size) {
            glm::vec4 value(0, 0, 0, 1);
            for (int i = 0; i < parts; ++i)
                value[i] = Number(from + static_cast<ptrdiff_t>(i) * size, type, normalized);
            numbers.push_back(value);
        });
        return numbers;
    }

    template <class Visit>
    void ForEach(const Json& accessor, Visit&& visit) const {
        const Json view = Entry(_views, Index(accessor["bufferView"]), "buffer view");
        const int size = SizeOf(accessor["componentType"].Int());
        const size_t item = static_cast<size_t>(size * PartsOf(accessor["type"].View()));
        const size_t stride = view["byteStride"] ? Place(view["byteStride"]) : item;
        if (item == 0 || stride == 0 || accessor["sparse"]) Fail("numbers of an unknown kind");
        const size_t start = Place(view["byteOffset"]) + Place(accessor["byteOffset"]);
        const size_t room = _data.size() - std::min(start, _data.size()), count = Place(accessor["count"]);
        if (count > 0 && (room < item || (room - item) / stride < count - 1))
            Fail("numbers beyond the end of the file");
        Count(count);
        const auto* data = reinterpret_cast<const unsigned char*>(_data.data());
        for (size_t i = 0; i < count; ++i) visit(data + start + i * stride, size);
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
            case Byte:
                return Read<int8_t>(from, normalized);
            case UByte:
                return Read<uint8_t>(from, normalized);
            case Short:
                return Read<int16_t>(from, normalized);
            case UShort:
                return Read<uint16_t>(from, normalized);
            case UInt:
                return Read<uint32_t>(from, false);
            default:
                return Read<float>(from, false);
        }
    }

    void ReadTextures() {
        size_t pixels = 0;
        const Json images = _file["images"];
        for (const Json& texture : _file["textures"].Elements()) {
            const Json image = Entry(images, Index(texture["source"]), "picture");
            auto read = Texture::Decode(Bytes(image), _name + "/" + image["name"].TextOr(""));
            read->SetWrap(TextureWrap::Repeat);
            pixels += static_cast<size_t>(read->Size().x * read->Size().y);
            if (pixels > MostPixels) Fail("too many pixels");
            _textures.push_back(std::move(read));
        }
    }

    void ReadMaterials() {
        for (const Json& from : _file["materials"].Elements()) {
            const bool glows = from["extensions"].Has("KHR_materials_unlit");
            auto material = std::make_shared<Material>(glows ? "unlit" : "lit");
            material->SetName(from["name"].TextOr(""));
            const Json base = from["pbrMetallicRoughness"], color = base["baseColorFactor"];
            if (color.Size() == 4)
                material->Set(Material::MainColor,
                              Color{color[0].Float(), color[1].Float(), color[2].Float(), color[3].Float()});
            if (const Json texture = base["baseColorTexture"])
                material->SetTexture(Material::MainTexture, At(_textures, texture["index"].Int(), "texture"));
            material->SetTransparent(from["alphaMode"].View() == "BLEND");
            _materials.push_back(std::move(material));
        }
        _materials.push_back(std::make_shared<Material>("lit"));  // for parts that name no material
    }

    void ReadMesh(const Json& from) {
        auto mesh = std::make_shared<Mesh>();
        mesh->Name = from["name"].TextOr("");
        std::vector<std::shared_ptr<Material>> materials;
        for (const Json& part : from["primitives"].Elements()) {
            if (part["mode"] && part["mode"].Int() != Triangles) continue;
            AddPart(*mesh, part);
            materials.push_back(part["material"] ? At(_materials, part["material"].Int(), "material")
                                                 : _materials.back());
        }
        mesh->Changed();
        _meshes.emplace_back(std::move(mesh), std::move(materials));
    }

    void AddPart(Mesh& mesh, const Json& part) const {
        const Json attributes = part["attributes"];
        const auto read = [&](const char* name) {
            const Json numbers = attributes[name];
            return numbers ? Numbers(numbers.Int()) : std::vector<glm::vec4>{};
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
        if (part["indices"]) {
            ForEach(Entry(_accessors, part["indices"].Int(), "accessor"),
                    [&](const unsigned char* from, int size) {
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
        _nodes = _file["nodes"];
        _places.assign(_nodes.Size(), -1);
        std::vector<bool> isChild(_nodes.Size());
        for (const Json& node : _nodes.Elements())
            for (const Json& child : node["children"].Elements())
                if (const size_t place = Place(child); place < isChild.size()) isChild[place] = true;
        for (size_t i = 0; i < isChild.size(); ++i)
            if (!isChild[i]) AddNode(static_cast<int>(i), -1, 1);
        // The loop above starts at nodes without a parent, so it never reaches nodes that are each other's
        // children.
        if (_model->Nodes.size() < _places.size()) Fail("nodes form a ring");
    }

    void AddNode(int index, int parent, int level) {
        if (level > MostLevels) Fail("its nodes hang too deep");
        const Json from = Entry(_nodes, index, "node");
        int& place = _places[static_cast<size_t>(index)];
        if (place >= 0) Fail("a node hangs in two places");
        place = static_cast<int>(_model->Nodes.size());
        ModelNode node;
        node.Name = from["name"].TextOr("");
        node.Parent = parent;
        const auto three = [](const Json& v) { return glm::vec3(v[0].Float(), v[1].Float(), v[2].Float()); };
        if (const Json numbers = from["matrix"]; numbers.Size() == 16) {
            glm::mat4 matrix(1);
            for (int i = 0; i < 16; ++i) matrix[i / 4][i % 4] = numbers[i].Float();
            glm::vec3 skew;
            glm::vec4 perspective;
            glm::decompose(ToOurs(matrix), node.Scale, node.Rotation, node.Position, skew, perspective);
        } else {
            if (const Json place = from["translation"]) node.Position = ToOurs(three(place));
            if (const Json scale = from["scale"]) node.Scale = three(scale);
            if (const Json rotation = from["rotation"]) {
                const glm::vec4 turn = TurnToOurs(glm::vec4(three(rotation), rotation[3].Float()));
                node.Rotation = {turn.w, turn.x, turn.y, turn.z};
            }
        }
        if (from["mesh"]) {
            const auto& [mesh, materials] = At(_meshes, from["mesh"].Int(), "mesh");
            node.Mesh = mesh;
            node.Materials = materials;
        }
        const int skin = Index(from["skin"]);
        node.Skin = skin < static_cast<int>(_file["skins"].Size()) ? skin : -1;
        const int own = place;
        _model->Nodes.push_back(std::move(node));
        for (const Json& child : from["children"].Elements()) AddNode(child.Int(), own, level + 1);
    }

    void ReadSkin(const Json& from) {
        ModelSkin skin;
        for (const Json& joint : from["joints"].Elements())
            skin.Joints.push_back(At(_places, joint.Int(), "joint"));
        skin.Inverse.assign(skin.Joints.size(), glm::mat4(1));
        if (from["inverseBindMatrices"]) {
            const Json matrices = Entry(_accessors, from["inverseBindMatrices"].Int(), "accessor");
            if (matrices["type"].View() != "MAT4" || matrices["componentType"].Int() != Float)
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

    void ReadClip(const Json& from) {
        ModelClip clip;
        clip.Name = from["name"].TextOr("");
        const Json samplers = from["samplers"];
        for (const Json& channel : from["channels"].Elements()) {
            const Json sampler = Entry(samplers, Index(channel["sampler"]), "track"),
                       target = channel["target"];
            const std::string_view path = target["path"].View(), way = sampler["interpolation"].View();
            ModelTrack track;
            if (path == "rotation")
                track.Kind = TrackKind::Rotation;
            else if (path == "scale")
                track.Kind = TrackKind::Scale;
            else if (path != "translation")
                continue;
            track.Node = At(_places, Index(target["node"]), "node");
            track.Steps = way == "STEP";
            for (const glm::vec4& time : Numbers(Index(sampler["input"]))) track.Times.push_back(time.x);
            track.Values = Numbers(Index(sampler["output"]));
            if (way == "CUBICSPLINE") Bake(track);
            if (track.Times.empty() || track.Values.size() < track.Times.size())
                Fail("clip " + clip.Name + " lacks keys");
            for (glm::vec4& value : track.Values) {
                if (track.Kind == TrackKind::Rotation) value = TurnToOurs(value);
                if (track.Kind == TrackKind::Position) value.z = -value.z;
            }
            clip.Length = std::max(clip.Length, track.Times.back());
            clip.Tracks.push_back(std::move(track));
        }
        for (const auto& [key, note] : from["extras"].Members())
            clip.Notes[std::string(key)] = note.View() == "true" ? 1.f : note.Float();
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
    Json _file{}, _accessors{}, _views{}, _nodes{};
    std::string_view _data{};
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
