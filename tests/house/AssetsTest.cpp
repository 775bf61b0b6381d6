#include "engine/animation/Controller.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Object.h"
#include "engine/render/Material.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

namespace fs = std::filesystem;

// Everything that is authored, read by the client that will use it: names, types, targets, operations.
std::vector<std::string> Files(const std::string& folder) {
    std::vector<std::string> names;
    const fs::path top = fs::path(SOURCE_DIR) / "assets" / folder;
    if (!fs::exists(top)) return names;
    for (const auto& entry : fs::recursive_directory_iterator(top))
        if (entry.path().extension() == ".xml")
            names.push_back(fs::relative(entry.path(), top).replace_extension().string());
    return names;
}

class Assets : public testing::Test {
  protected:
    static void SetUpTestSuite() { engine::StartEngine(); }
    void TearDown() override { engine::ResetEngine(); }
    static void Read(const std::string& name, const std::function<void()>& read) {
        try {
            read();
        } catch (const std::exception& error) {
            ADD_FAILURE() << name << "\n" << error.what();
        }
    }
};

TEST_F(Assets, EveryTemplateAndSceneIsRead) {
    for (const std::string& name : Files("templates")) Read(name, [&] { engine::Template(name); });
    for (const std::string& name : Files("scenes"))
        Read(name, [&] { engine::Build(engine::ReadNode("scenes/" + name + ".xml")); });
}

TEST_F(Assets, EveryAnimationIsRead) {
    for (const std::string& name : Files("animation"))
        Read(name, [&] { engine::Controller::Read(engine::ReadNode("animation/" + name + ".xml")); });
}

TEST_F(Assets, EveryMaterialIsRead) {
    // A mistake is logged as an exception, which fails the test.
    for (const std::string& name : Files("materials")) engine::Material::Load(name);
}

}  // namespace
