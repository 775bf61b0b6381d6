/*
 * Checks how variances pick the looks of a model from a hash, and how the server's options, the
 * JSON upload and an animator depend on them. Most tests load a model from XML, let
 * Variance::SelectAll or a group's Process choose, and then compare a short text that describes
 * what is visible. Where a group takes part, Process runs before SelectAll. The rune stones add
 * state shared between models, which has to be cleared before and settled after the selection.
 */
#include "battle/figures/LooksTest.h"
#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/looks/ColorVariance.h"
#include "battle/figures/looks/MaterialVariance.h"
#include "battle/figures/looks/MeshVariance.h"
#include "battle/figures/looks/MeshVarianceGroup.h"
#include "battle/figures/looks/RenderMeshVariance.h"
#include "battle/figures/looks/TextureVariance.h"
#include "battle/figures/units/GameHero.h"
#include "engine/data/JsonWriter.h"
#include "engine/render/Texture.h"
#include "engine/scene/SkinnedMeshRenderer.h"
#include "foundation/records/HashFunction.h"
#include "support/ExpectedLog.h"

#include <fmt/format.h>

namespace {

// Builds the model with many looks and turns a model into text, so that a whole selection can be
// compared with one string.
class VarianceTest : public LooksTest {
  protected:
    // A model in which every part has several looks.
    static engine::Object& Tree() {
        // The differing offsets let each variance draw its own number from the same hash. The
        // trunk has no offset because it takes the index drawn by the crown.
        engine::Object& tree = Load(R"xml(
            <object name="tree"><ScaleVariance Offset="1" ScaleDelta="0.2"/>
                <object name="crown"><MeshRenderer/><MaterialVariance Offset="2"/></object>
                <object name="trunk"><MeshRenderer/><MaterialVariance InheritSelectIndexFrom="../crown"/></object>
                <object name="bark"><MeshRenderer/><TextureVariance Offset="3"/><ColorVariance Offset="4"
                    Colors="#FF0000; #00FF00; #0000FF"/></object>
                <object name="vine"><SkinnedMeshRenderer/><RenderMeshVariance Offset="5" Renderer="."/></object>
                <object name="nest"><SizeVariance Offset="6" Sizes="0.5; 1; 1.25" SizeTransform="."/></object>
                <object name="fruit"><MeshVariance Offset="9" Meshes="apple; pear; "/>
                    <object name="apple"/><object name="pear"/></object>
            </object>)xml");
        // Crown and trunk get their materials in the same order, so an inherited index leads to
        // the same name on both, as in "brown brown".
        for (auto* variance : tree.GetAllBelow<MaterialVariance>())
            for (const char* name : {"green", "brown", "red"}) {
                variance->Materials.push_back(std::make_shared<engine::Material>());
                variance->Materials.back()->SetName(name);
            }
        tree.GetBelow<TextureVariance>()->Textures = {Picture("rough"), Picture("smooth")};
        // Texture and color are both read from the bark's material later, so it needs one before
        // anything is selected.
        tree.Find("bark")->Get<engine::MeshRenderer>()->SetMaterial(std::make_shared<engine::Material>());
        for (const char* name : {"long", "short"}) {
            auto& meshes = tree.GetBelow<RenderMeshVariance>()->Meshes;
            meshes.push_back(std::make_shared<engine::Mesh>());
            meshes.back()->Name = name;
        }
        return tree;
    }
    static std::shared_ptr<engine::Texture> Picture(const char* name) {
        auto picture = std::make_shared<engine::Texture>(engine::Bitmap(1, 1));
        picture->SetName(name);
        return picture;
    }

    // Describes the visible look.
    static std::string Look(const engine::Object& tree) {
        // Asking for the base class Renderer works for each part, whatever kind of renderer it
        // has.
        const auto cover = [&](const char* part) {
            return tree.Find(part)->Get<engine::Renderer>()->SharedMaterial();
        };
        const auto* bark = cover("bark");
        const engine::Color color = bark->ColorOf(engine::Material::MainColor);
        const glm::vec3 scale = tree.Transform().LocalScale();
        // The color is printed as three digits without gaps: "smooth 001" is the smooth texture in
        // pure blue.
        std::string look =
            fmt::format("{:.3f} {:.3f} {:.3f}, {} {}, {} {}{}{}, {}, {}", scale.x, scale.y, scale.z,
                        cover("crown")->Name(), cover("trunk")->Name(),
                        bark->TextureOf(engine::Material::MainTexture)->Name(), color.R, color.G, color.B,
                        tree.Find("vine")->Get<engine::SkinnedMeshRenderer>()->Mesh->Name,
                        tree.Find("nest")->Transform().LocalScale().x);
        // The fruit's list ends with an empty entry. When that is drawn no name is added, which is
        // why the look of battle -5 ends with the nest's size.
        for (const engine::Object* fruit : tree.Find("fruit")->Children())
            if (fruit->IsActive()) look += ", " + fruit->Name();
        return look;
    }
    // The names of the visible parts below an object.
    static std::string Shown(const engine::Object& model) {
        // Goes down through active parts only, and each name is followed by brackets around what
        // shows below it: a cap with its wool gives "cap(wool())". A hidden part hides its whole
        // branch from the text.
        std::string names;
        for (const engine::Object* part : model.Children())
            if (part->IsActive()) names += part->Name() + "(" + Shown(*part) + ")";
        return names;
    }
};

// The expected looks are fixed: a battle must look the same after a reload, on another device and in a later
// version.
TEST_F(VarianceTest, ABattleAlwaysHasTheSameLook) {
    struct Case {
        int32_t Battle;
        const char* Look;
    };
    // The scale factors stay within 0.2 of 1, as ScaleDelta demands. A negative battle number is a
    // valid seed too.
    for (const Case& is : {Case{4711, "1.161 1.030 0.890, brown brown, smooth 001, short, 0.5, apple"},
                           Case{4712, "1.100 1.012 0.807, brown brown, rough 100, long, 1, apple"},
                           Case{-5, "0.900 0.900 1.170, red red, smooth 010, short, 1"}})
        for (int load = 0; load < 2; ++load) {
            // The second pass starts from a freshly built tree, so nothing left over from the
            // first selection can make the looks agree.
            engine::Object& tree = Tree();
            Variance::SelectAll(tree, XXHash(is.Battle));
            EXPECT_EQ(Look(tree), is.Look) << is.Battle;
        }
}

TEST_F(VarianceTest, PartsThatNoStoneShowsAppearOnEmptyStones) {
    struct Case {
        std::vector<int32_t> Drawn;
        const char* Shown;
    };
    // Index 2 is the empty entry. With 0, 0, 2 nobody shows B, so the empty third stone gets it.
    // With 0, 0, 0 there is no empty stone to use and B stays away. With 0, 1, 2 both are there
    // already and the third stone stays empty.
    for (const Case& is : {Case{{0, 0, 2}, "A A B "}, Case{{0, 0, 0}, "A A A "}, Case{{0, 1, 2}, "A B - "},
                           Case{{2, 2, 2}, ""}}) {
        // The stones register in state that outlives a model, so those of the previous case must
        // be dropped first.
        MeshVariance::ForgetOnePerLevel();
        std::vector<engine::Object*> stones;
        const XXHash hash(7);
        for (const int32_t drawn : is.Drawn) {
            stones.push_back(
                &Load(R"(<object><MeshVariance ShortID="rune" RequireOnePerLevel="true" Meshes="A; B; "/>
                <object name="A"/><object name="B"/></object>)"));
            // The draw depends on hash and offset, so raising the offset until the wanted index
            // comes up forces the result that Select gives next.
            auto* variance = stones.back()->Get<MeshVariance>();
            while (hash.RangeInt(0, 3, variance->Offset) != drawn) ++variance->Offset;
            variance->Select(hash);
        }
        // Runs after the last Select, because only then is it known which runes are missing and
        // which stones are empty.
        MeshVariance::FinalizeOnePerLevel(hash);
        std::string shown;
        // Shown gives "A()" for a stone with rune A; its first letter is enough here.
        for (const auto* stone : stones)
            shown += (Shown(*stone).empty() ? "-" : Shown(*stone).substr(0, 1)) + " ";
        if (*is.Shown) {
            EXPECT_EQ(shown, is.Shown);
        } else {  // all three were empty: which two now show A and B is random
            EXPECT_NE(shown.find('A'), std::string::npos) << shown;
            EXPECT_NE(shown.find('B'), std::string::npos) << shown;
            EXPECT_NE(shown.find('-'), std::string::npos) << shown;
        }
    }
}

// Each child covers one case: cap is the default, helm has two variances with the same ID, crown
// is kept out of the upload, bald has no meshes to offer, and plume has no variance at all.
constexpr const char* Helmet = R"xml(
    <object><MeshVarianceGroup ShortID="7" GroupName="helmet" DefaultOption="cap"/>
        <object name="cap"><MeshVariance ShortID="a" Meshes="wool"/><object name="wool"/></object>
        <object name="helm"><MeshVariance ShortID="b" Meshes="plain; horned; "/><SizeVariance ShortID="b" Sizes="1.5"/>
            <object name="plain"/><object name="horned"/></object>
        <object name="crown"><MeshVariance ShortID="c" IgnoreInAdmin="true" Meshes="gold"/><object name="gold"/></object>
        <object name="bald"><MeshVariance ShortID="d"/><ColorVariance ShortID="e"/></object>
        <object name="plume"/>
    </object>)xml";

TEST_F(VarianceTest, TheServerChoosesPartsAndLooksByName) {
    struct Case {
        MeshVarianceGroup::Options Options;
        const char* Shown;
    };
    // Without an option for "helmet" the default cap appears. A plain name picks the part, and a
    // name after an underscore picks a look, so "_horned" leads to the helm that has it. The other
    // values match nothing and leave no part active, not even the default: an active but empty
    // part would still give its name and brackets.
    for (const Case& is :
         {Case{{}, "cap(wool())"}, Case{{{"boots", "crown"}}, "cap(wool())"},
          Case{{{"helmet", "crown"}}, "crown(gold())"}, Case{{{"helmet", "_horned"}}, "helm(horned())"},
          Case{{{"helmet", "_"}}, ""}, Case{{{"helmet", "_feather"}}, ""}, Case{{{"helmet", "plume"}}, ""},
          Case{{{"helmet", ""}}, ""}}) {
        engine::Object& head = Load(Helmet);
        // The group decides which parts take part before SelectAll chooses the looks within them.
        head.Get<MeshVarianceGroup>()->Process(is.Options, XXHash(3));
        Variance::SelectAll(head, XXHash(3));
        EXPECT_EQ(Shown(head), is.Shown);
    }
    // A list such as "cap,crown" leaves the choice to the hash. Over 30 battles both must turn up,
    // and nothing else may.
    std::set<std::string> seen;
    for (int32_t battle = 0; battle < 30; ++battle) {
        engine::Object& head = Load(Helmet);
        head.Get<MeshVarianceGroup>()->Process({{"helmet", "cap,crown"}}, XXHash(battle));
        Variance::SelectAll(head, XXHash(battle));
        seen.insert(Shown(head));
    }
    EXPECT_EQ(seen, (std::set<std::string>{"cap(wool())", "crown(gold())"}));
}

TEST_F(VarianceTest, PaintedPartsStillShareTheirMaterial) {
    // Both colors are the same red, so the outcome doesn't depend on which one is drawn.
    engine::Object& unit = Load(R"xml(
        <object><ColorVariance Colors="#FF0000; #FF0000" Renderers="head; chest; sword"/>
            <object name="head"><MeshRenderer/></object><object name="chest"><MeshRenderer/></object>
            <object name="sword"><MeshRenderer/></object></object>)xml");
    const auto part = [&](const char* name) { return unit.Find(name)->Get<engine::MeshRenderer>(); };
    // Two parts share skin and one wears iron. After painting, head and chest must point to one
    // common material again, not to a copy each, while skin itself keeps its color.
    const auto skin = std::make_shared<engine::Material>(), iron = std::make_shared<engine::Material>();
    part("head")->SetMaterial(skin);
    part("chest")->SetMaterial(skin);
    part("sword")->SetMaterial(iron);
    Variance::SelectAll(unit, XXHash(1));
    EXPECT_EQ(part("head")->SharedMaterial(), part("chest")->SharedMaterial());
    EXPECT_NE(part("head")->SharedMaterial(), part("sword")->SharedMaterial());
    EXPECT_EQ(part("head")->SharedMaterial()->ColorOf("_Color"), *engine::Color::Parse("#FF0000"));
    EXPECT_EQ(skin->ColorOf("_Color"), engine::Color()) << "others wear it too";
}

TEST_F(VarianceTest, TheUploadListsThePartsThatTheServerMayChoose) {
    engine::JsonWriter json;
    json.BeginObject();
    Load(Helmet).Get<MeshVarianceGroup>()->AddToJSON(json, "knight");
    // Crown is missing because of IgnoreInAdmin, and plume because it has no variance. The helm's
    // two variances share the ID b, so their looks are joined in one list, with the empty mesh as
    // "" and the size as "1.5".
    EXPECT_EQ(json.EndObject().Text(),
              R"({"helmet":{"id":"7","always":"1","options":{"cap":{"id":"a","soptions":["wool"]},)"
              R"("helm":{"id":"b","soptions":["plain","horned","","1.5"]},)"
              R"("bald":{"id":"d","soptions":[]}},"default":"cap"}})");
    engine::DeliverLog();
    EXPECT_EQ(ExpectedLog::Count("Duplicate variance option ID: knight - helmet - b"), 1);
}

TEST_F(VarianceTest, AWeaponSetsTheClipsOfItsBearer) {
    // The variances sit on the bow but change the animator of the unit above it. What they don't
    // name stays as it was, here the idle clip.
    engine::Object& unit = Load(R"xml(
        <object><GameHero/><SimpleAnimator AttackAnimations="slash" AttackHitTime="0.1"/>
            <object name="bow"><AnimatorVariance AttackAnimations="shoot; aim" AttackHitTime="0.5" RangeOrigin="tip"/>
                <SimpleAnimatorVariance DeathAnimation="death_2"/><object name="tip"/></object></object>)xml");
    Variance::SelectAll(unit, XXHash(1));
    const auto& clips = *unit.Get<SimpleAnimator>();
    EXPECT_EQ(clips.AttackAnimations, (std::vector<std::string>{"shoot", "aim"}));
    EXPECT_EQ(clips.AttackHitTime, 0.5f);
    EXPECT_EQ(clips.DeathAnimation, "death_2");
    EXPECT_EQ(clips.IdleAnimation, "idle");
    // The path "tip" is resolved from the bow, not from the unit.
    EXPECT_EQ(unit.Get<GameHero>()->RangeOrigin, unit.Find("bow/tip"));

    // With neither an animator nor a hero above them, the variances must do nothing; the test
    // passes if the call returns.
    Variance::SelectAll(Load("<object><AnimatorVariance/><SimpleAnimatorVariance/></object>"), XXHash(1));
}

}  // namespace
