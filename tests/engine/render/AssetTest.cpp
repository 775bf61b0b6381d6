/*
 * Checks how assets are found, cached and forgotten, and how pictures and materials are decoded.
 * The tests add a source, a function from path to bytes, load through it, and hand the returned
 * number to RemoveAssetSource. Sources are shared by the whole program, so a test has to remove
 * its own before the data its function refers to goes out of scope. Whoever holds a shared pointer
 * keeps the asset after its source is gone, while the next load makes a new one.
 */
#include "engine/core/AssetCache.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <map>

namespace {

using namespace engine;

TEST(AssetTest, AMissingPictureIsFoundOnceASourceHasIt) {
    // Loading before the source exists checks that the failure is not remembered: the same name
    // has to succeed at the second Load.
    const auto missing = Sprite::Load("late/panel");
    EXPECT_TRUE(ExpectedLog::Has("There is no picture late/panel"));
    // The transparent comparison std::less<> lets find take the string_view of a path without
    // making a string of it.
    const std::map<std::string, std::string, std::less<>> files{
        {"late/panel.png", Bitmap(40, 30, {1, 0, 0, 1}).EncodePng()},
        {"late/parts.xml",
         R"(<parts><part name="panel" left="4" top="5" right="6" bottom="7" pivot="0 1"/></parts>)"}};
    const int source = AddAssetSource([&files](std::string_view path) -> std::optional<std::string> {
        const auto found = files.find(path);
        return found == files.end() ? std::nullopt : std::optional(found->second);
    });
    const auto panel = Sprite::Load("late/panel");
    EXPECT_EQ(Sprite::Load("late/panel"), panel) << "and is kept";
    RemoveAssetSource(source);
    EXPECT_EQ(panel->Size(), glm::vec2(40, 30));
    // Border is ordered left, bottom, right, top, so the attributes 4, 5, 6, 7 of the file (left,
    // top, right, bottom) arrive as 4, 7, 6, 5.
    EXPECT_EQ(panel->Border, glm::vec4(4, 7, 6, 5));
    EXPECT_EQ(panel->Pivot, glm::vec2(0, 1));
    EXPECT_NE(Sprite::Load("late/panel"), panel) << "as long as its place is there";
}

TEST(AssetTest, ANewSourceReplacesThePicturesOfARemovedOne) {
    const auto add = [](int width) {
        // The function owns its bytes by the init capture, because it is called long after add has
        // returned.
        return AddAssetSource([bytes = Bitmap(width, 8).EncodePng()](std::string_view path) {
            return path == "faces/knight.png" ? std::optional(bytes) : std::nullopt;
        });
    };
    const int old = add(8);
    const auto before = Sprite::Load("faces/knight");
    RemoveAssetSource(old);
    const int updated = add(16);
    EXPECT_EQ(Sprite::Load("faces/knight")->Size().x, 16);
    EXPECT_EQ(before->Size().x, 8) << "whoever holds the old one keeps it";
    RemoveAssetSource(updated);
}

TEST(AssetTest, APartIsForgottenWithItsModel) {
    const int bundle = AddAssetSource([](std::string_view path) {
        return path == "knight" ? std::optional<std::string>("arm") : std::nullopt;
    });
    AssetCache<std::string> models, parts;
    const auto none = [] { return std::make_shared<std::string>(); };
    const auto model = [&] {
        return models.Get(
            "knight",
            [] {
                const auto bytes = ReadAsset("knight");
                return bytes ? std::make_shared<std::string>(*bytes) : nullptr;
            },
            none);
    };
    model();
    ASSERT_TRUE(ReadAsset("shaders/lit.glsl"));
    // The model is already cached when the part is made from it, so making the part need not read
    // "knight" again. The part must still be tied to the source the model came from, whatever was
    // read in between.
    const auto part = [&] { return *parts.Get("arm", model, none); };
    EXPECT_EQ(part(), "arm");
    RemoveAssetSource(bundle);
    // With the bundle gone the part is made anew: the model finds no bytes and returns null, so
    // its fallback supplies the empty string.
    EXPECT_EQ(part(), "");
}

TEST(AssetTest, UnusedAssetsAreForgottenWithTheirParts) {
    int reads = 0;
    // The counter goes into the content, so a part's text tells which read produced it: "1" for
    // the first, "2" after it was forgotten.
    const int bundle = AddAssetSource([&](std::string_view) { return std::to_string(++reads); });
    static AssetCache<std::string> parts(Forget::WhenUnused);
    static AssetCache<std::vector<std::shared_ptr<std::string>>> wholes(Forget::WhenUnused);
    const auto part = [&] {
        return parts.Get(
            "arm", [] { return std::make_shared<std::string>(*ReadAsset("bundle/arm")); },
            [] { return std::make_shared<std::string>(); });
    };
    const auto whole = [&] {
        using Parts = std::vector<std::shared_ptr<std::string>>;
        return wholes.Get(
            "knight", [&] { return std::make_shared<Parts>(Parts{part()}); },
            [] { return std::make_shared<Parts>(); });
    };
    auto used = whole();
    // Nothing may go here: used holds the whole, and the whole holds the part.
    ForgetUnusedAssets();
    EXPECT_EQ(*whole()->front(), "1");
    const std::weak_ptr<std::string> arm = part();
    used.reset();
    // One call has to drop both. The part is free only once the cache has let go of the whole that
    // contains it.
    ForgetUnusedAssets();
    EXPECT_TRUE(arm.expired()) << "it was used by what nobody used";
    EXPECT_EQ(*part(), "2");
    RemoveAssetSource(bundle);
}

TEST(AssetTest, PathsStayInsideTheFolders) {
    EXPECT_FALSE(ReadAsset("../CMakeLists.txt"));
    // This path enters a folder first and then climbs out of it, so looking at the beginning alone
    // would not catch it.
    EXPECT_FALSE(ReadAsset("shaders/../../CMakeLists.txt"));
    EXPECT_FALSE(ReadAsset("/etc/hostname"));
}

TEST(AssetTest, PicturesKeepTheirColoursWhenTheyAreScaled) {
    Bitmap picture(4, 4, {0, 0, 0, 0});
    for (int y = 0; y < 4; ++y) picture.Set(0, y, {1, 0, 0, 1}), picture.Set(1, y, {1, 0, 0, 1});
    // The left two columns are red and the right two clear. Halving merges blocks of 2 x 2 that
    // are wholly red or wholly clear. The single pixel covers both halves: its alpha is 0.5, but
    // its red stays 1 because colours are weighted by alpha. A plain average would give 0.5.
    const Bitmap half = picture.Scaled(2, 2), one = picture.Scaled(1, 1);
    EXPECT_EQ(half.At(0, 0), (Color{1, 0, 0, 1}));
    EXPECT_EQ(half.At(1, 1).A, 0);
    EXPECT_EQ(one.At(0, 0).R, 1) << "clear pixels add no colour";
    EXPECT_NEAR(one.At(0, 0).A, 0.5f, 0.01f);
    EXPECT_EQ(picture.Scaled(8, 8).At(1, 5), (Color{1, 0, 0, 1}));
    EXPECT_FALSE(Bitmap::Decode("no picture at all"));
}

TEST(AssetTest, AMaterialIsReadFromItsFile) {
    const int source = AddAssetSource([](std::string_view path) -> std::optional<std::string> {
        if (path != "materials/late/lava.xml") return {};
        return R"(<material shader="picture" _Additive="1" _Color="#ff0000" _Flow="1 2">
            <texture name="_MainTex" picture="late/lava" scale="2 3" offset="0.5 0" repeat="true"/></material>)";
    });
    const auto lava = Material::Load("late/lava");
    RemoveAssetSource(source);
    EXPECT_TRUE(lava->IsTransparent());
    EXPECT_EQ(lava->Number("_Additive"), 1);
    EXPECT_EQ(lava->ColorOf("_Color"), (Color{1, 0, 0, 1}));
    // Numbers that the text leaves out are filled with 0, so "1 2" becomes 1, 2, 0, 0.
    EXPECT_EQ(*lava->Value(ValueNumber("_Flow")), glm::vec4(1, 2, 0, 0));
    EXPECT_EQ(lava->Scale("_MainTex"), glm::vec2(2, 3));
    EXPECT_EQ(lava->Offset("_MainTex"), glm::vec2(0.5f, 0));
    EXPECT_EQ(lava->TextureOf("_MainTex")->Wrap(), TextureWrap::Repeat);
}

}  // namespace
