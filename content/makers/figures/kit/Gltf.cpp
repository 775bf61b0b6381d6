/*
 * Turns a model into the bytes of a binary glTF file. One Writer serves one call: it fills a
 * tinygltf model step by step and serialises it at the end. Parts come first, as nodes with
 * meshes, and a part's index is also its node's index, which the animation channels depend on.
 * Clips are gone through twice, first to learn which parts move, then to write keys. Vertex, index
 * and key data go into one shared buffer through Add.
 */
#include "figures/kit/Gltf.h"

#include "figures/kit/Model.h"

#include <tiny_gltf.h>

#include <cmath>
#include <cstring>
#include <sstream>
#include <stdexcept>

namespace {
// glTF files are right-handed: z and the winding of triangles are flipped here, and flipped back when the
// client reads them.
glm::vec3 ToFile(glm::vec3 v) { return {v.x, v.y, -v.z}; }
// A mirror in z keeps the z part of a rotation axis and negates x and y. The result is in the
// order x, y, z, w that glTF uses for rotations.
glm::vec4 ToFile(glm::quat q) { return {-q.x, -q.y, q.z, q.w}; }

class Writer {
  public:
    explicit Writer(const Model& model) : _model(model) {}

    std::string Write() {
        _file.asset.version = "2.0";
        _file.asset.generator = "Quillvane figures";
        // Normals are stored as bytes, which core glTF does not allow, so the extension is
        // required and not just used.
        _file.extensionsUsed = _file.extensionsRequired = {"KHR_mesh_quantization"};
        _file.buffers.emplace_back();
        // The order matters: AddMesh refers to these materials by number, 0 for matte and 1 for
        // glow.
        for (const char* name : {"matte", "glow"}) {
            tinygltf::Material material;
            material.name = name;
            material.pbrMetallicRoughness.metallicFactor = 0;
            material.pbrMetallicRoughness.roughnessFactor = 0.9;
            if (material.name == "glow") {
                material.extensions["KHR_materials_unlit"] = tinygltf::Value(tinygltf::Value::Object());
                _file.extensionsUsed.push_back("KHR_materials_unlit");
            }
            _file.materials.push_back(material);
        }
        AddParts();
        // The first pass fills _moves and the second writes. With a single pass, a part that first
        // moves in a later clip would get no keys in the earlier ones.
        for (bool looking : {true, false}) {
            _looking = looking;
            for (const Clip& clip : _model.Clips) AddClip(clip);
        }
        tinygltf::TinyGLTF writer;
        std::ostringstream out;
        if (!writer.WriteGltfSceneToStream(&_file, out, false, true))
            throw std::runtime_error("cannot write " + _model.Name);
        return out.str();
    }

  private:
    // Appends the values to the shared buffer with a view and an accessor of their own, and
    // returns the accessor's number. Callers that need a stride or normalised values change the
    // last view or accessor right after the call, before another Add.
    template <class T>
    int Add(const std::vector<T>& values, int component, int type, int target, std::vector<double> low = {},
            std::vector<double> high = {}) {
        std::vector<unsigned char>& data = _file.buffers[0].data;
        // Pads to a multiple of 4, as glTF wants data aligned to its component size: after 10
        // bytes the next view starts at 12.
        data.resize((data.size() + 3) / 4 * 4);
        tinygltf::BufferView view;
        view.buffer = 0;
        view.byteOffset = data.size();
        view.byteLength = values.size() * sizeof(T);
        view.target = target;
        data.resize(data.size() + view.byteLength);
        std::memcpy(data.data() + view.byteOffset, static_cast<const void*>(values.data()), view.byteLength);
        _file.bufferViews.push_back(view);
        tinygltf::Accessor accessor;
        accessor.bufferView = int(_file.bufferViews.size()) - 1;
        accessor.componentType = component;
        accessor.type = type;
        accessor.count = values.size();
        accessor.minValues = std::move(low);
        accessor.maxValues = std::move(high);
        _file.accessors.push_back(accessor);
        return int(_file.accessors.size()) - 1;
    }

    int AddMesh(const Model::Part& part) {
        std::vector<glm::vec3> at;
        std::vector<glm::i8vec4> normals;  // three bytes, and a fourth that keeps them aligned
        std::vector<glm::u8vec4> tints;
        // Starts inside out, so that the first vertex sets both bounds. glTF demands them for
        // positions, and AddParts calls this only for parts with vertices.
        glm::vec3 low(1e9f), high(-1e9f);
        for (const Mesh::Vertex& v : part.Skin.Vertices) {
            at.push_back(ToFile(v.At));
            normals.emplace_back(glm::round(ToFile(v.Normal) * 127.0f), 0);
            // Clamped before scaling, since a channel above 1 would not fit into a byte.
            tints.emplace_back(glm::round(v.Tint.Clamped().Parts() * 255.0f), 255);
            low = glm::min(low, at.back());
            high = glm::max(high, at.back());
        }
        constexpr int number = TINYGLTF_COMPONENT_TYPE_FLOAT, vertexData = TINYGLTF_TARGET_ARRAY_BUFFER;
        std::map<std::string, int> attributes;
        attributes["POSITION"] =
            Add(at, number, TINYGLTF_TYPE_VEC3, vertexData, {low.x, low.y, low.z}, {high.x, high.y, high.z});
        attributes["NORMAL"] = Add(normals, TINYGLTF_COMPONENT_TYPE_BYTE, TINYGLTF_TYPE_VEC3, vertexData);
        // The accessor reads three bytes per normal, but each takes up four; without the stride a
        // reader would take them as tightly packed and drift by one byte per vertex.
        _file.bufferViews.back().byteStride = sizeof(glm::i8vec4);
        _file.accessors.back().normalized = true;
        attributes["COLOR_0"] =
            Add(tints, TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE, TINYGLTF_TYPE_VEC4, vertexData);
        _file.accessors.back().normalized = true;
        tinygltf::Mesh mesh;
        mesh.name = part.Name;
        for (int material : {0, 1}) {
            const std::vector<uint32_t>& corners = material ? part.Skin.Glow : part.Skin.Solid;
            if (corners.empty()) continue;
            tinygltf::Primitive primitive;
            primitive.attributes = attributes;
            primitive.material = material;
            primitive.mode = TINYGLTF_MODE_TRIANGLES;
            std::vector<uint32_t> turned = corners;
            // Flipping z turns a triangle inside out, so two corners change places: 0, 1, 2
            // becomes 0, 2, 1.
            for (size_t i = 0; i + 2 < turned.size(); i += 3) std::swap(turned[i + 1], turned[i + 2]);
            // With 65535 vertices the highest index is 65534, which fits 16 bits and stays clear
            // of 65535, the value glTF reserves.
            if (part.Skin.Vertices.size() < 65536)
                primitive.indices = Add(std::vector<uint16_t>(turned.begin(), turned.end()),
                                        TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT, TINYGLTF_TYPE_SCALAR,
                                        TINYGLTF_TARGET_ELEMENT_ARRAY_BUFFER);
            else
                primitive.indices = Add(turned, TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT, TINYGLTF_TYPE_SCALAR,
                                        TINYGLTF_TARGET_ELEMENT_ARRAY_BUFFER);
            mesh.primitives.push_back(primitive);
        }
        _file.meshes.push_back(mesh);
        return int(_file.meshes.size()) - 1;
    }

    void AddParts() {
        tinygltf::Scene scene;
        scene.name = _model.Name;
        for (size_t i = 0; i < _model.Parts.size(); ++i) {
            const Model::Part& part = _model.Parts[i];
            tinygltf::Node node;
            node.name = part.Name;
            glm::vec3 at = ToFile(part.Rest.At);
            glm::vec4 turn = ToFile(part.Rest.Turn);
            node.translation = {at.x, at.y, at.z};
            node.rotation = {turn.x, turn.y, turn.z, turn.w};
            node.scale = {part.Rest.Size.x, part.Rest.Size.y, part.Rest.Size.z};
            if (!part.Skin.Vertices.empty()) node.mesh = AddMesh(part);
            _file.nodes.push_back(node);
            // Parents must stand before their children in Parts, because the parent's node has to
            // exist here already.
            if (part.Parent < 0)
                scene.nodes.push_back(int(i));
            else
                _file.nodes[size_t(part.Parent)].children.push_back(int(i));
        }
        _file.scenes.push_back(scene);
        _file.defaultScene = 0;
    }

    // Writes only the keys that a straight line between their neighbours would miss.
    template <class T>
    void AddChannel(tinygltf::Animation& animation, int node, const char* path, int type,
                    const std::vector<T>& values, T rest, float tolerance) {
        // If one clip moves a part, all clips get keys for it: otherwise it would stay where that clip has
        // left it.
        bool& moves = _moves[{node, path}];
        for (const T& value : values) moves |= glm::length(value - rest) > tolerance;
        if (_looking || !moves) return;
        // Stretches a line from the last kept key for as long as the values between stay within
        // the tolerance, then keeps the value before the end that broke it. For 0, 1, 2, 2, 2 the
        // line from index 0 to 3 misses index 1, so index 2 is kept; with both ends that makes
        // keys 0, 2 and 4.
        std::vector<size_t> kept = {0};
        for (size_t end = 2; end < values.size(); ++end) {
            size_t start = kept.back();
            bool straight = true;
            for (size_t i = start + 1; i < end; ++i) {
                T line =
                    values[start] + (values[end] - values[start]) * (float(i - start) / float(end - start));
                straight &= glm::length(values[i] - line) <= tolerance;
            }
            if (!straight) kept.push_back(end - 1);
        }
        kept.push_back(values.size() - 1);
        std::vector<float> times;
        std::vector<T> keys;
        for (size_t i : kept) {
            times.push_back(float(i) / Clip::Rate);
            keys.push_back(values[i]);
        }
        tinygltf::AnimationSampler sampler;
        sampler.interpolation = "LINEAR";
        constexpr int number = TINYGLTF_COMPONENT_TYPE_FLOAT;
        // glTF demands the range of key times, and the times rise, so the first and last are the
        // bounds.
        sampler.input = Add(times, number, TINYGLTF_TYPE_SCALAR, 0, {times.front()}, {times.back()});
        sampler.output = Add(keys, number, type, 0);
        animation.samplers.push_back(sampler);
        tinygltf::AnimationChannel channel;
        channel.sampler = int(animation.samplers.size()) - 1;
        channel.target_node = node;
        channel.target_path = path;
        animation.channels.push_back(channel);
    }

    void AddClip(const Clip& clip) {
        tinygltf::Animation animation;
        animation.name = clip.Name;
        for (size_t part = 0; part < _model.Parts.size(); ++part) {
            std::vector<glm::vec3> at, size;
            std::vector<glm::vec4> turn;
            for (const Pose& pose : clip.Poses) {
                at.push_back(ToFile(pose[part].At));
                size.push_back(pose[part].Size);
                glm::vec4 next = ToFile(pose[part].Turn);
                // q and -q are the same turn: the one nearer to the last key gives the shorter way.
                if (!turn.empty() && glm::dot(turn.back(), next) < 0) next = -next;
                turn.push_back(next);
            }
            int node = int(part);
            const Placement& rest = _model.Parts[part].Rest;
            AddChannel(animation, node, "translation", TINYGLTF_TYPE_VEC3, at, ToFile(rest.At), 0.0015f);
            // Two unit quaternions differ by about half the angle between their turns, so 0.0025
            // allows an error of about 0.005 radians, or 0.3 degrees.
            AddChannel(animation, node, "rotation", TINYGLTF_TYPE_VEC4, turn, ToFile(rest.Turn), 0.0025f);
            AddChannel(animation, node, "scale", TINYGLTF_TYPE_VEC3, size, rest.Size, 0.004f);
        }
        // The looking pass ends here: its result is the update of _moves, and its animation is
        // dropped.
        if (_looking) return;
        tinygltf::Value::Object notes;
        notes["length"] = tinygltf::Value(double(clip.Length()));
        if (clip.Strike > 0) notes["strike"] = tinygltf::Value(double(clip.Strike));
        if (clip.Stride > 0) notes["stride"] = tinygltf::Value(double(clip.Stride));
        if (clip.Loops) notes["loops"] = tinygltf::Value(true);
        animation.extras = tinygltf::Value(notes);
        _file.animations.push_back(animation);
    }

    const Model& _model;
    tinygltf::Model _file;
    std::map<std::pair<int, std::string>, bool> _moves;
    bool _looking = false;
};
}  // namespace

std::string ToGltf(const Model& model) { return Writer(model).Write(); }
