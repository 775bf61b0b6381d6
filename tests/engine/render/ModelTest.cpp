/*
 * Builds a small glTF file in memory and checks what Model::Decode makes of it, both intact and
 * damaged. ModelFile assembles the tinygltf structures in its constructor, File lets a test spoil
 * them, and Bytes then writes them out, so changes have to come before Bytes. The conversion turns
 * the z axis round, which affects positions, the winding of triangles, rotations and tracks alike.
 * Damaged input has to give no model, whereas Load of an unknown name still gives one with a
 * single node.
 */
#include "engine/core/Transform.h"
#include "engine/render/Mesh.h"
#include "engine/render/Model.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>
#include <tiny_gltf.h>

#include <cstring>
#include <sstream>

namespace {

using namespace engine;

// A body with an arm, and a clip that turns the arm by 90 degrees about y and moves it along z.
class ModelFile {
  public:
    ModelFile() {
        _file.asset.version = "2.0";
        _file.buffers.emplace_back();
        // The third corner is raised to z 0.5, so the normal has a y part. That lets the tests
        // notice a normal that was made with the wrong winding.
        const int positions = Add({0, 0, 0, 1, 0, 0, 0, 1, 0.5f}, TINYGLTF_TYPE_VEC3);
        const int times = Add({0, 1}, TINYGLTF_TYPE_SCALAR);
        // glTF stores quaternions as x, y, z, w. These are no turn at all and 90 degrees about y,
        // whose sine and cosine of the half angle are both 0.7071.
        const int turns = Add({0, 0, 0, 1, 0, 0.70710678f, 0, 0.70710678f}, TINYGLTF_TYPE_VEC4);
        const int moves = Add({0, 0, 0, 0, 0, 2}, TINYGLTF_TYPE_VEC3);
        tinygltf::Primitive part;
        part.attributes["POSITION"] = positions;
        part.mode = TINYGLTF_MODE_TRIANGLES;
        tinygltf::Mesh mesh;
        mesh.primitives = {part};
        _file.meshes = {mesh};
        tinygltf::Node arm, body;
        arm.name = "arm";
        arm.mesh = 0;
        arm.translation = {1, 2, 3};
        body.name = "body";
        body.children = {0};
        // The arm is node 0 and its parent node 1, so the child comes before its parent in the
        // file. The decoder has to reorder them and renumber what refers to them.
        _file.nodes = {arm, body};
        tinygltf::Animation clip;
        clip.name = "attack";
        for (const auto& [output, path] : {std::pair(turns, "rotation"), {moves, "translation"}}) {
            tinygltf::AnimationSampler sampler;
            sampler.input = times;
            sampler.output = output;
            tinygltf::AnimationChannel channel;
            // Taken before the push_back below, the size is the index the new sampler is about to
            // get.
            channel.sampler = static_cast<int>(clip.samplers.size());
            channel.target_node = 0;
            channel.target_path = path;
            clip.samplers.push_back(sampler);
            clip.channels.push_back(channel);
        }
        clip.extras = tinygltf::Value(tinygltf::Value::Object{{"strike", tinygltf::Value(0.5)}});
        _file.animations = {clip};
    }
    std::string Bytes() {
        std::ostringstream stream;
        // The last two arguments turn off pretty printing and choose the binary form, which
        // carries the buffer in the same stream.
        tinygltf::TinyGLTF().WriteGltfSceneToStream(&_file, stream, false, true);
        return stream.str();
    }
    tinygltf::Model& File() { return _file; }

  private:
    // Appends the numbers to the one buffer, describes them by a view and an accessor of their
    // own, and returns the accessor's index. The length of numbers must be a multiple of the
    // components of type: 9 floats as VEC3 give a count of 3, 8 floats as VEC4 a count of 2.
    int Add(const std::vector<float>& numbers, int type) {
        auto& data = _file.buffers[0].data;
        tinygltf::BufferView view;
        view.buffer = 0;
        // The offset has to be read before the buffer grows, since the new bytes start at the old
        // end.
        view.byteOffset = data.size();
        view.byteLength = numbers.size() * sizeof(float);
        data.resize(data.size() + view.byteLength);
        std::memcpy(data.data() + view.byteOffset, numbers.data(), view.byteLength);
        _file.bufferViews.push_back(view);
        tinygltf::Accessor accessor;
        accessor.bufferView = static_cast<int>(_file.bufferViews.size()) - 1;
        accessor.componentType = TINYGLTF_COMPONENT_TYPE_FLOAT;
        accessor.type = type;
        accessor.count = numbers.size() /
                         static_cast<size_t>(tinygltf::GetNumComponentsInType(static_cast<uint32_t>(type)));
        _file.accessors.push_back(accessor);
        return static_cast<int>(_file.accessors.size()) - 1;
    }
    tinygltf::Model _file{};
};

TEST(ModelTest, FilesAreConvertedToOurCoordinates) {
    const auto model = Model::Decode(ModelFile().Bytes(), "unit");
    ASSERT_TRUE(model);
    ASSERT_EQ(model->Nodes.size(), 2u);
    EXPECT_EQ(model->Nodes[0].Name, "body") << "parents come first";
    const ModelNode& arm = model->Nodes[1];
    EXPECT_EQ(arm.Parent, 0);
    EXPECT_EQ(arm.Position, glm::vec3(1, 2, -3));
    ASSERT_TRUE(arm.Mesh);
    EXPECT_EQ(arm.Mesh->Vertices[2].Position, glm::vec3(0, 1, -0.5f));
    // In the file the normal points along (0, -0.5, 1), which becomes (0, -0.5, -1) when z is
    // turned round. Turning only the positions and keeping the order of the corners would give (0,
    // 0.5, 1), wrong in both signs tested here.
    EXPECT_LT(arm.Mesh->Vertices[0].Normal.y, -0.1f) << "normals are made where the file has none";
    EXPECT_LT(arm.Mesh->Vertices[0].Normal.z, 0) << "and point to where the front is seen from";

    const ModelClip* clip = model->FindClip("attack");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->Length, 1);
    EXPECT_EQ(clip->Note("strike"), 0.5f);
    ASSERT_EQ(clip->Tracks.size(), 2u);
    // The channel names node 0 of the file, which is node 1 after the reordering.
    EXPECT_EQ(clip->Tracks[0].Node, 1);
    // The clip in the file turns the arm by +90 degrees about y. Our z axis points the other way, which makes
    // it -90 degrees.
    const glm::vec4 turn = clip->Tracks[0].At(1);
    // The track gives x, y, z, w, but the constructor of glm::quat takes w first.
    const glm::vec3 forward = glm::quat(turn.w, turn.x, turn.y, turn.z) * glm::vec3(0, 0, 1);
    EXPECT_NEAR(forward.x, -1, 1e-5);
    // Halfway through the clip the arm has moved by 1 of its 2 units, and the sign changes with
    // the axis.
    EXPECT_NEAR(clip->Tracks[1].At(0.5f).z, -1, 1e-5);
}

TEST(ModelTest, DamagedFilesAreRefused) {
    const std::string good = ModelFile().Bytes();
    // Cuts the file at steps of 97 bytes, beginning with an empty one, so that the cuts fall into
    // the header, the JSON and the data.
    for (size_t length = 0; length < good.size(); length += 97)
        EXPECT_FALSE(Model::Decode(std::string_view(good).substr(0, length), "cut"));
    const std::vector<std::pair<const char*, std::function<void(tinygltf::Model&)>>> faults{
        {"more numbers than bytes", [](auto& file) { file.accessors[0].count = 1000; }},
        {"a huge count", [](auto& file) { file.accessors[0].count = size_t(1) << 62; }},
        {"an offset beyond the end", [](auto& file) { file.accessors[0].byteOffset = 100000; }},
        {"a ring of nodes",
         [](auto& file) {
             file.nodes[0].children = {1};
             // The arm and the body are now each other's children, so neither is a root. The copy
             // of the body has no parent and leads a walk from the roots into the ring.
             file.nodes.push_back(file.nodes[1]);
         }},
        {"a mesh that is missing", [](auto& file) { file.nodes[0].mesh = 7; }},
        {"a track of a missing node", [](auto& file) { file.animations[0].channels[0].target_node = 9; }},
    };
    for (const auto& [what, spoil] : faults) {
        // A fresh file for each fault keeps one from hiding another.
        ModelFile file;
        spoil(file.File());
        EXPECT_FALSE(Model::Decode(file.Bytes(), "spoilt")) << what;
    }
    EXPECT_TRUE(ExpectedLog::Has("Model spoilt: "));
    EXPECT_EQ(Model::Load("no/such/model")->Nodes.size(), 1u);
    EXPECT_TRUE(ExpectedLog::Has("There is no model no/such/model"));
}

}  // namespace
