/*
 * Runs AssetBundleManager against a scripted TestServer, from the version list to the finished
 * templates, texts and pictures. The fixture builds small bundles in memory, publishes them with
 * List and then drives the manager through Load, which waits for READY or FAILED. LookForNews
 * instead lets world time pass, so that the manager checks the list by itself while the game runs.
 * Many tests load twice, since what they check is what the cache, the list and the error fields
 * carry from one attempt to the next.
 */
#include "content/AssetBundleManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/render/Bitmap.h"
#include "foundation/look/EffectConfig.h"
#include "packer/Zip.h"
#include "support/ExpectedLog.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {

using engine::World;
using Status = AssetBundleManager::StatusOption;

struct Monster : engine::Component {
    int Life = 0;
};
AUTHORED(Monster, Component, Life);

// The index entry holds the path of the content file on a line of its own, so each bundle made
// here has two zip entries and one usable file.
std::string Bundle(const std::string& path, const std::string& content) {
    Zip zip;
    zip.Add("index", path + "\n");
    zip.Add(path, content);
    return zip.Finish();
}

class ContentTest : public testing::Test {
  protected:
    void SetUp() override {
        // OverrideAddress is static and outlives the fixture, which is why TearDown clears it
        // again.
        AssetBundleManager::OverrideAddress = Server.Url("");
        Units = Bundle("Heroes/orc.tmpl", R"(<template><object><Monster Life="9"/></object></template>)");
        Texts = Bundle("terms.json", "{}");
        List({{"units.kelb", &Units}, {"text.kelb", &Texts}});
        Make();
    }
    void TearDown() override {
        World::Instance().Reset();
        AssetBundleManager::OverrideAddress.clear();
    }
    void Make() {
        auto& object = engine::Object::Create("Content");
        Manager = &object.Add<AssetBundleManager>();
        Manager->LocationHeroes = "Heroes";
        // Each status is added with a trailing space, so Story shows their order and any
        // repetition as one string.
        Manager->OnStatusChanged.Add([this] { Story += engine::EnumName(Manager->Status()) + " "; });
    }
    void Answer(const std::string& file, ScriptedReply reply) {
        Server.Answer("/live/android/" + file, std::move(reply));
    }
    // Publishes the files and the list that names them. The version letter is repeated 32 times to
    // form hash128, so 'a' and 'b' stand for two versions of the same file while the field
    // "version" stays 1. The size is the true length of the bytes, even if a test later scripts a
    // shorter body. Each call replaces versions.json as a whole.
    void List(const std::vector<std::pair<std::string, std::string*>>& files, char version = 'a') {
        std::string entries;
        for (const auto& [name, bytes] : files) {
            Answer(name, {.Body = *bytes});
            entries += (entries.empty() ? "" : ",") + std::string(R"({"name":")") + name +
                       R"(","hash128":")" + std::string(32, version) + R"(","version":1,"size":)" +
                       std::to_string(bytes->size()) + "}";
        }
        Answer("versions.json", {.Body = "{\"assets\":[" + entries + "]}"});
    }
    // A second Load in one test relies on RefreshBundles leaving the previous READY or FAILED at
    // once; otherwise Wait would return the old result.
    Status Load() {
        Manager->RefreshBundles();
        return Wait();
    }
    Status Wait() {
        ::Until([&] { return Manager->Status() == Status::READY || Manager->Status() == Status::FAILED; });
        return Manager->Status();
    }
    // The single step of 121 is long enough to make the periodic version check due, without a call
    // to RefreshBundles.
    static void LookForNews() {
        World::Instance().Frame(121);
        Live(1);
    }
    // Counts over the whole test, not since the last Load, so a file fetched again raises the
    // count from 1 to 2.
    size_t Asked(const std::string& file) {
        size_t count = 0;
        for (const ServedRequest& request : Server.Requests())
            count += request.Target == "/live/android/" + file;
        return count;
    }

    TestServer Server{};
    std::string Units{}, Texts{}, Story{};
    // Not owned: the object made in Make holds the component, and TearDown resets the world.
    AssetBundleManager* Manager = nullptr;
};

TEST_F(ContentTest, BundlesAreDownloadedOnceAndGiveTheirTemplatesAndTexts) {
    ASSERT_EQ(Load(), Status::READY);
    EXPECT_EQ(Story, "LOAD_VERSIONS LOAD_BUNDLES READY ");
    EXPECT_EQ(Manager->LoadFilesDone, 2);
    EXPECT_EQ(Manager->TotalProgress(), 1);
    ASSERT_TRUE(AssetBundleManager::GetGameHero<Monster>("orc"));
    EXPECT_EQ(AssetBundleManager::GetGameHero<Monster>("orc")->Life, 9);
    // The reference turns false once ForgetUnused drops the template. The next call has to build a
    // new one from the bundle, which needs no further download.
    const engine::Ref before(*AssetBundleManager::GetGameHero<Monster>("orc"));
    AssetBundleManager::ForgetUnused();
    EXPECT_FALSE(before);
    EXPECT_TRUE(AssetBundleManager::GetGameHero<Monster>("orc")) << "made anew";
    EXPECT_EQ(AssetBundleManager::GetGameHero<Monster>("../orc"), nullptr);
    // The path tried is the bundle's folder, the name and ".tmpl" joined as they stand. It equals
    // no entry of the zip, so the result is null and the log shows what was looked for.
    EXPECT_TRUE(ExpectedLog::Has("ASSET LoadAsset ../orc: FAIL\nunits.kelb : Heroes/../orc.tmpl"));
    EXPECT_EQ(AssetBundleManager::GetMusic("x"), "");
    EXPECT_TRUE(ExpectedLog::Has("BUNDLE MISSING: music.kelb"));
    ASSERT_EQ(Load(), Status::READY);
    // The list still gives the same hash, so the second Load takes the bundle from the cache.
    EXPECT_EQ(Asked("units.kelb"), 1u);
}

TEST_F(ContentTest, EffectsAndPicturesAreFoundByNameOrReplaced) {
    std::string effects =
        Bundle("Attack/slash.tmpl", R"(<template><object><Monster Life="3"/></object></template>)");
    std::string images = Bundle("CardImages/default.png", engine::Bitmap(4, 4).EncodePng());
    List({{"effects.kelb", &effects}, {"images.kelb", &images}});
    Manager->LocationEffectsAttack = "Attack";
    ASSERT_EQ(Load(), Status::READY);
    auto& config = engine::Object::Create("Configuration").Add<EffectConfig>();
    // With its own host as Default, the fallback can be recognised by its address below.
    config.Default = config.Host();
    ASSERT_TRUE(config.GetAttackEffect("slash"));
    EXPECT_EQ(config.GetAttackEffect("slash")->Get<Monster>()->Life, 3);
    // An unknown attack effect gives Default, while an unknown play effect gives null and a log
    // line. Callers of the two must handle a miss differently.
    EXPECT_EQ(config.GetAttackEffect("poke"), &config.Host());
    EXPECT_EQ(config.GetPlayEffect("flare"), nullptr);
    EXPECT_TRUE(ExpectedLog::Has("EFFECT NOT FOUND: flare"));
    EXPECT_TRUE(EffectConfig::GetLevelSprite("nowhere"));
    // An unknown level falls back to the picture CardImages/default.png, the same one that the
    // card name "default" gives.
    EXPECT_EQ(EffectConfig::GetLevelSprite("nowhere"), EffectConfig::GetCardSprite("default"));
}

TEST_F(ContentTest, FailuresHaveTheirCodeAndTheNextAttemptSucceeds) {
    // An HTTP error gives its status as the code. A reply that arrives but is no JSON fails with
    // an empty code, which also shows that the 404 before it was cleared.
    for (const auto& [reply, code] : {std::pair(ScriptedReply{.Status = 404, .Reason = "Gone"}, "404"),
                                      {ScriptedReply{.Body = "<html>"}, ""}}) {
        Answer("versions.json", reply);
        EXPECT_EQ(Load(), Status::FAILED);
        EXPECT_EQ(Manager->ErrorCode, code);
    }
    AssetBundleManager::OverrideAddress = "http://127.0.0.1:1";  // no server listens there
    EXPECT_EQ(Load(), Status::FAILED);
    // Joining the two strings checks with one comparison that both are empty.
    EXPECT_EQ(Manager->ErrorCode + Manager->ErrorMessage, "") << "the reason of an earlier failure";
    AssetBundleManager::OverrideAddress = Server.Url("");
    List({{"units.kelb", &Units}, {"text.kelb", &Texts}});
    // The list still promises the full size, so a body of 40 bytes counts as incomplete. The units
    // bundle is already done by then, hence one finished file.
    Answer("text.kelb", {.Body = Texts.substr(0, 40)});
    EXPECT_EQ(Load(), Status::FAILED);
    EXPECT_EQ(Manager->ErrorCode, "A01");
    EXPECT_EQ(Manager->LoadFilesDone, 1);
    Answer("text.kelb", {.Body = Texts});
    EXPECT_EQ(Load(), Status::READY);
}

// The game goes on with all other files, and the next start downloads the bundle again.
TEST_F(ContentTest, ABundleWithADamagedFileLeavesTheCache) {
    ASSERT_EQ(Load(), Status::READY);
    const engine::Folder cache(engine::DataFolder().Path() / "content");
    for (const std::string& name : cache.List()) {
        std::string bytes = cache.Read(name).value();
        // "PK\1\2" starts the zip's central directory, so the search backwards from there finds
        // the stored "{}" of terms.json. Changing it to "[}" keeps the length, so the size alone
        // cannot reveal the damage. In the units bundle the search may find nothing, but place is
        // used for text.kelb alone.
        const size_t place = bytes.rfind("{}", bytes.find("PK\1\2"));
        if (name.ends_with("text.kelb")) bytes[place] = '[';
        cache.Write(name, bytes);
    }
    ASSERT_EQ(Load(), Status::READY);
    // Still one request: the damage goes unnoticed until a file is read from the bundle.
    EXPECT_EQ(Asked("text.kelb"), 1u);
    EXPECT_EQ(AssetBundleManager::GetText("terms"), std::nullopt);
    EXPECT_EQ(AssetBundleManager::GetText("terms"), std::nullopt);
    // Two reads of the damaged text give one log line, so the report is not repeated for each
    // access.
    EXPECT_EQ(ExpectedLog::Count("A file of text.kelb is damaged"), 1);
    EXPECT_TRUE(AssetBundleManager::GetGameHero<Monster>("orc"));
    LookForNews();
    EXPECT_FALSE(ExpectedLog::Has("NEW VERSIONS")) << "it is no news";
    ASSERT_EQ(Load(), Status::READY);
    // Only the damaged bundle is fetched again; the intact one stays at one request.
    EXPECT_EQ(Asked("text.kelb"), 2u);
    EXPECT_EQ(Asked("units.kelb"), 1u);
    EXPECT_EQ(AssetBundleManager::GetText("terms"), "{}");
}

TEST_F(ContentTest, TheListEndsAtAnEntryWhoseNameIsAPath) {
    Answer("versions.json", {.Body = R"({"assets":[{"name":"text.kelb","hash128":")" + std::string(32, 'a') +
                                     R"("},{"name":"../x.kelb","hash128":")" + std::string(32, 'a') +
                                     R"("},{"name":"units.kelb"}]})"});
    // The path in the second name must not reach the cache folder or the server. What is left is
    // one good entry, and the load still succeeds.
    EXPECT_EQ(Load(), Status::READY);
    EXPECT_EQ(Manager->LoadFilesTotal, 1);
    // A list without "assets" is a valid empty list, unlike the "<html>" reply in the failure
    // test.
    Answer("versions.json", {.Body = "{}"});
    EXPECT_EQ(Load(), Status::READY);
}

TEST_F(ContentTest, ABundleThatReturnsToTheListCountsAsNew) {
    ASSERT_EQ(Load(), Status::READY);
    const std::string entry = R"({"assets":[{"name":"text.kelb","hash128":)";
    // A null hash takes the bundle out of use: its text can no longer be read, although the file
    // was downloaded before.
    Answer("versions.json", {.Body = entry + "null}]}"});
    ASSERT_EQ(Load(), Status::READY);
    EXPECT_EQ(AssetBundleManager::GetText("terms"), std::nullopt);
    // This is the same hash as in the first list. News is therefore judged by what the last load
    // used and not by what the cache holds.
    Answer("versions.json", {.Body = entry + '"' + std::string(32, 'a') + "\"}]}"});
    ExpectedLog::AllowExceptions(1);  // the boot scene is not there for this test
    LookForNews();
    EXPECT_TRUE(ExpectedLog::Has("NEW VERSIONS")) << "though it lies in the cache";
    World::Instance().Frame(0.01);
}

TEST_F(ContentTest, NewContentLoadsTheBootScene) {
    ASSERT_EQ(Load(), Status::READY);
    // A failed check during play must not change the status, unlike the same replies during Load,
    // which end in FAILED.
    for (const ScriptedReply& failure : {ScriptedReply{.Status = 503}, ScriptedReply{.Body = "<html>"}}) {
        Answer("versions.json", failure);
        LookForNews();
        EXPECT_EQ(Manager->Status(), Status::READY) << "he plays on";
    }
    ExpectedLog::AllowExceptions(1);  // the boot scene is not there for this test
    // The hash of units.kelb changes from 32 times 'a' to 32 times 'b', which is enough to count
    // as new although its bytes are the same.
    List({{"units.kelb", &Units}}, 'b');
    LookForNews();
    EXPECT_TRUE(ExpectedLog::Has("PERIODIC ASSET BUNDLE VERSION CHECK - NEW VERSIONS"));
    World::Instance().Frame(0.01);
}

}  // namespace
