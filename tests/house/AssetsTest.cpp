#include "battle/figures/effects/BaseEffectAttack.h"
#include "battle/figures/effects/BaseEffectOngoing.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/level/GameMapObject.h"
#include "battle/scene/level/GameObstacle.h"
#include "battle/scene/level/LevelTemplate.h"
#include "content/AssetBundleManager.h"
#include "engine/animation/Animator.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/authored/Operations.h"
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/Prototype.h"
#include "engine/data/Pattern.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/sound/AudioMixer.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "foundation/config/GlobalSettingsZQ.h"
#include "gui/elements/IGUIModalScreen.h"
#include "gui/screens/GUIElementHidden.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace {

namespace fs = std::filesystem;

std::vector<std::string> Files(const std::string& folder) {
    std::vector<std::string> names;
    const fs::path top = fs::path(SOURCE_DIR) / "assets" / folder;
    if (!fs::exists(top)) return names;
    for (const auto& entry : fs::recursive_directory_iterator(top))
        if (entry.path().extension() == ".xml")
            names.push_back(fs::relative(entry.path(), top).replace_extension().string());
    return names;
}

// Reads all authored assets as the client does: their names, types, targets and operations have to exist.
class Assets : public testing::Test {
  protected:
    static void SetUpTestSuite() { engine::StartEngine(); }
    void TearDown() override { engine::ResetEngine(); }
    static void Read(const std::string& name, const std::function<void()>& read) {
        ExpectedLog::Lines().clear();
        try {
            read();
        } catch (const std::exception& error) {
            ADD_FAILURE() << name << "\n" << error.what();
        }
        // An asset that is missing, such as a picture or a sound, is only logged.
        for (const engine::LogLine& line : ExpectedLog::Lines())
            if (line.Kind == engine::LogKind::Error) ADD_FAILURE() << name << "\n" << line.Text;
    }
    // Checks that the parts which an object's clips move and the operations which they call exist, also in
    // states that no test enters. The called component may be missing in a template: the object that uses it
    // may add it.
    static void ExpectWholeClips(engine::Object& object, bool isTemplate) {
        const auto* animator = object.Get<engine::Animator>();
        if (animator && animator->Controller())
            for (const auto& clip : animator->Controller()->Clips) {
                engine::ClipBinding(*clip, object);
                for (const engine::ClipCall& call : clip->Calls)
                    EXPECT_TRUE(isTemplate || Takes(object, call)) << call.Where << ": " << object.Path();
            }
        for (engine::Object* child : object.Children()) ExpectWholeClips(*child, isTemplate);
    }
    static bool Takes(const engine::Object& object, const engine::ClipCall& call) {
        const auto found = engine::FindOperations(object, call.Operation);
        if (found.size() != 1) return false;
        const engine::Operation& operation = *found[0].Call;
        return operation.Accepts ? operation.Accepts(call.Constant) : !call.HasConstant;
    }
};

TEST_F(Assets, EveryTemplateAndSceneIsRead) {
    for (const std::string& name : Files("templates"))
        Read(name, [&] { ExpectWholeClips(engine::Template(name), true); });
    for (const std::string& name : Files("scenes"))
        Read(name, [&] {
            for (const auto& object : engine::Build(engine::ReadNode("scenes/" + name + ".xml")))
                ExpectWholeClips(*object, false);
        });
}

// The names that an expression finds in all files of this kind.
std::set<std::string> Named(const char* folder, const char* extension, const char* expression) {
    const engine::Pattern pattern(expression, engine::Pattern::Of::Bytes);
    std::set<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(fs::path(SOURCE_DIR) / folder)) {
        if (entry.path().extension() != extension) continue;
        std::ostringstream text;
        text << std::ifstream(entry.path()).rdbuf();
        for (const auto& match : pattern.FindAll(text.view())) names.emplace(match[1]);
    }
    return names;
}

// A component is in use if an asset or a maker of assets names it, if code adds it to an object, or if
// another one that is in use is derived from it.
TEST_F(Assets, TheCommentOfAComponentSaysWhetherNoAssetUsesIt) {
    constexpr const char *element = R"(<(\w+))", *text = R"([<"](\w+))", *add = R"(\bAdd<(?:\w+::)*(\w+)>)";
    std::set<std::string> used;
    for (const auto& names : {Named("assets", ".xml", element), Named("content", ".xml", element),
                              Named("content", ".tmpl", element), Named("content", ".cpp", text),
                              Named("src", ".cpp", add), Named("src", ".h", add)})
        for (const std::string& name : names)
            for (const engine::Type* type = engine::Type::Find(name); type; type = type->Base())
                used.insert(type->Name());
    const auto unused = Named("src", ".h", R"(// No asset uses it yet\.\nclass (\w+))");
    for (const engine::Type* type : engine::Type::All())
        EXPECT_NE(unused.contains(type->Name()), used.contains(type->Name())) << type->Name();
}

// A frame that is stretched as a whole would push its border into the text.
TEST_F(Assets, FramesThatGrowWithTheirTextKeepTheirBorder) {
    int frames = 0;
    for (const std::string& name : Files("templates"))
        for (const auto* fit : engine::Template(name).GetAllBelow<engine::FitSize>(engine::Parts::All)) {
            const auto* frame = fit->Host().Get<engine::Image>();
            if (!frame || !frame->Sprite()) continue;
            const bool hasOwn = frame->Border == glm::vec4(0);
            const glm::vec4 rims = hasOwn ? frame->Sprite()->Border : frame->Border;
            ++frames;
            EXPECT_TRUE(!fit->Height || (rims.y > 0 && rims.w > 0)) << name << ": " << fit->Host().Path();
            EXPECT_TRUE(!fit->Width || (rims.x > 0 && rims.z > 0)) << name << ": " << fit->Host().Path();
        }
    EXPECT_GT(frames, 5);
}

// The box that was opened last comes to the front of its layer. So all boxes have to share one layer, and
// what is no box would be covered there.
TEST_F(Assets, AllBoxesOfTheGameAndNothingElseLieInTheirLayer) {
    const std::set<std::string> others{"ModalChatPanel",  // opened by a button that every box covers
                                       "LoadingBox"};     // covers all boxes until the answer is there
    int boxes = 0;
    for (const auto& top : engine::Build(engine::ReadNode("scenes/maingame.xml"))) {
        for (const IGUIModalScreen* box : top->GetAllBelow<IGUIModalScreen>(engine::Parts::All)) {
            const engine::Object& host = dynamic_cast<const engine::Component&>(*box).Host();
            if (others.contains(host.Name()) || host.Path().find("/Screens/") != std::string::npos) continue;
            EXPECT_EQ(host.Parent()->Name(), "Boxes") << host.Path();
            ++boxes;
        }
        const engine::Object* layer = top->Find("GUIRoot/Boxes");
        if (!layer) continue;
        for (const engine::Object* each : layer->Children())  // the second kind is shown in a ModalCustom
            EXPECT_TRUE(each->Get<IGUIModalScreen>() || each->Get<GUIElementHidden>()) << each->Path();
    }
    EXPECT_GT(boxes, 20);
}

template <class T>
void ExpectAll(const char* bundle, const char* folder, T* (*find)(std::string_view), size_t atLeast) {
    const std::vector<std::string> names = AssetBundleManager::GetNames(bundle, folder);
    EXPECT_GE(names.size(), atLeast) << folder;
    for (const std::string& name : names) EXPECT_TRUE(find(name)) << folder << "/" << name;
}

// The particles of a card's effect, except for those that loop, have to be gone after 1.2 seconds.
void ExpectShort(const engine::Object& effect) {
    for (const auto* light : effect.GetAllBelow<engine::ParticlePlayer>(engine::Parts::All))
        if (!light->Loops) {
            EXPECT_LT(light->Duration + light->Lifetime.Max, 1.21F) << effect.Name();
        }
}

TEST_F(Assets, EveryTemplateOfTheContentIsRead) {
    Read("bundles", [] {
        auto made = engine::Build(engine::ParseNode(
            R"(<scene><object><AssetBundleManager Folder="build/content/packed" LocationHeroes="Heroes"
                LocationObstacles="Obstacles" LocationGameboards="Gameboards" LocationGameMapObjects="GameMapObjects"
                LocationEffectsAttack="EffectsAttack" LocationEffectsPlay="EffectsPlay"
                LocationEffectsOngoing="EffectsOngoing"/></object></scene>)",
            "bundles"));
        engine::Prototype::Enter(std::move(made), nullptr, true);
        using Content = AssetBundleManager;
        ExpectAll("units", "Heroes", &Content::GetGameHero<GameHero>, 11);
        ExpectAll("obst", "Obstacles", &Content::GetGameObstacle<GameObstacle>, 41);
        ExpectAll("levels", "Gameboards", &Content::GetLevelTemplate<LevelTemplate>, 13);
        ExpectAll("levels", "GameMapObjects", &Content::GetMapObject<GameMapObject>, 2);
        ExpectAll("effects", "EffectsAttack", &Content::GetEffectAttack<BaseEffectAttack>, 19);
        ExpectAll("effects", "EffectsPlay", &Content::GetEffectPlay<BaseEffectPlay>, 9);
        ExpectAll("effects", "EffectsOngoing", &Content::GetEffectOngoing<BaseEffectOngoing>, 9);
        for (const std::string& name : Content::GetNames("effects", "EffectsPlay")) {
            const auto* effect = Content::GetEffectPlay<BaseEffectPlay>(name);
            EXPECT_LT(effect->DestroyTime, 1.21F) << name;
            ExpectShort(effect->Host());
        }
        for (const std::string& name : Content::GetNames("effects", "EffectsAttack"))
            ExpectShort(Content::GetEffectAttack<BaseEffectAttack>(name)->Host());
    });
}

TEST_F(Assets, EveryAnimationIsRead) {
    for (const std::string& name : Files("animation"))
        Read(name, [&] { engine::Controller::Read(engine::ReadNode("animation/" + name + ".xml")); });
}

TEST_F(Assets, PaletteStylesMaterialsMixersAndSettingsAreRead) {
    // A mistake is logged as an exception, which fails the test.
    engine::Color::LoadPalette();
    engine::ColorBlock::LoadStandard();
    for (const std::string& name : Files("materials")) Read(name, [&] { engine::Material::Load(name); });
    for (const std::string& name : Files("mixers")) engine::AudioMixer::Load(name);
    for (const std::string& name : Files("settings")) GlobalSettingsZQ::Load(name);
}

}  // namespace
