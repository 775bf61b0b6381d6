/*
 * Exercises file access below a root folder: private reads and writes, refusal of names that leave
 * the root, the lock one client holds, the search path for assets and the download cache. The
 * tests work on real files under DataFolder() and check the result through the same calls or
 * directly through the file system. The exact listings need a data folder without leftovers from
 * elsewhere. Several failures are forced with paths below /dev/null or below a regular file, where
 * no folder can be created.
 */
#include "engine/core/AssetFiles.h"
#include "engine/data/DownloadCache.h"
#include "engine/data/Files.h"
#include "engine/data/FolderLock.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <cstdlib>
#include <fstream>

using engine::DataFolder;
using engine::DownloadCache;
using engine::Hash128;

namespace {

// Returns just the permission bits, or 0 if stat fails, which equals none of the modes expected
// below.
int Mode(const std::filesystem::path& path) {
    struct stat state {};
    return ::stat(path.c_str(), &state) == 0 ? state.st_mode & 0777 : 0;
}

TEST(Folder, KeepsFilesForTheirOwnerAlone) {
    const engine::Folder& folder = DataFolder();
    EXPECT_EQ(folder.Read("faces/a.png"), std::nullopt);
    EXPECT_TRUE(folder.Write("faces/b.png", std::string_view("\0\xFF", 2)));
    EXPECT_TRUE(folder.Write("faces/a.png", "old"));
    // Writing nothing still replaces "old" and leaves an empty file, which reads as "" and not as
    // nullopt.
    EXPECT_TRUE(folder.Write("faces/a.png", ""));
    EXPECT_EQ(folder.Read("faces/a.png"), "");
    EXPECT_EQ(folder.Read("faces/b.png"), std::string("\0\xFF", 2));
    EXPECT_EQ(folder.List("faces"), (std::vector<std::string>{"a.png", "b.png"}));
    // The top level holds just the folder "faces" by now, so an empty result shows that folders
    // are not listed.
    EXPECT_TRUE(folder.List().empty());
    EXPECT_EQ(Mode(folder.Path()), 0700);
    EXPECT_EQ(Mode(folder.Path() / "faces/a.png"), 0600);
    EXPECT_TRUE(folder.Delete("faces/a.png"));
    // Deleting a file that is already gone also counts as success.
    EXPECT_TRUE(folder.Delete("faces/a.png"));
    EXPECT_FALSE(folder.Has("faces/a.png"));
}

TEST(Folder, RefusesNamesThatLeaveIt) {
    // The inner folder lies directly below the data folder, so "../secret" names a file that
    // exists. A missing check would therefore return "x" instead of failing merely because nothing
    // is there.
    const engine::Folder inner(DataFolder().Path() / "inner");
    ASSERT_TRUE(DataFolder().Write("secret", "x") && inner.Write("a", "b"));
    for (const std::string_view name :
         {std::string_view("../secret"), std::string_view("a/../../secret"), std::string_view("/etc/passwd"),
          std::string_view(""), std::string_view("."), std::string_view("a/"), std::string_view("a\0b", 3)}) {
        EXPECT_EQ(inner.Read(name), std::nullopt) << name;
        EXPECT_FALSE(inner.Write(name, "y") || inner.Delete(name) || inner.Has(name)) << name;
    }
    EXPECT_EQ(DataFolder().Read("secret"), "x");
    EXPECT_TRUE(ExpectedLog::Has("refused the file name"));
}

TEST(Folder, FailedWritesAndRenamesReturnFalse) {
    ASSERT_TRUE(DataFolder().Write("file", "x"));
    // "file" is a regular file, so no folder of that name can be made for "below".
    EXPECT_FALSE(DataFolder().Write("file/below", "y"));
    EXPECT_FALSE(DataFolder().Rename("absent", "b"));
    EXPECT_EQ(DataFolder().Read("file"), "x");
}

TEST(Folder, BelongsToOneClientWhichClearsTheDrafts) {
    // The name ends in ".part" but is no draft, so the clearing below has to spare it.
    ASSERT_TRUE(DataFolder().Write("film.part", "the player's own"));
    const auto draft = DataFolder().Path() / ".new-a1B2c3";
    {
        const engine::FolderLock first(DataFolder());
        EXPECT_FALSE(first.IsTaken());
        std::ofstream(draft) << "half";
        // This second lock is refused while the first one is held, and a refused lock must not
        // delete drafts.
        EXPECT_TRUE(engine::FolderLock(DataFolder()).IsTaken());
        EXPECT_TRUE(std::filesystem::exists(draft)) << "the first client is still writing it";
    }
    // The first lock ended with its block, so this one succeeds and removes the abandoned draft.
    EXPECT_FALSE(engine::FolderLock(DataFolder()).IsTaken());
    EXPECT_FALSE(std::filesystem::exists(draft));
    EXPECT_TRUE(DataFolder().Has("film.part"));
    EXPECT_FALSE(engine::FolderLock(engine::Folder("/dev/null/x")).IsTaken()) << "full disks refuse locks";
}

TEST(ShippedFiles, ComeFromTheFirstFolderThatHasThem) {
    const std::string root = DataFolder().Path();
    for (const char* name : {"a/both", "b/both", "b/made", "secret"})
        ASSERT_TRUE(DataFolder().Write(name, name));
    const char* before = std::getenv("QUILLVANE_ASSETS");
    // The value is copied because setenv may invalidate the pointer that getenv returned.
    const std::string kept = before ? before : "";
    // Folder a is searched before b, so "both" comes from a, while "made" exists in b alone.
    setenv("QUILLVANE_ASSETS", (root + "/a:" + root + "/b").c_str(), 1);
    EXPECT_EQ(engine::ReadAsset("both"), "a/both");
    EXPECT_EQ(engine::ReadAsset("made"), "b/made");
    // "../secret" and the absolute path both lead to a file that exists, so nullopt here means the
    // name was refused.
    for (const std::string& name :
         {std::string("../secret"), root + "/secret", std::string("none"), std::string()})
        EXPECT_EQ(engine::ReadAsset(name), std::nullopt) << name;
    if (before)
        setenv("QUILLVANE_ASSETS", kept.c_str(), 1);
    else
        unsetenv("QUILLVANE_ASSETS");
}

struct Downloads : testing::Test {
    DownloadCache Cache{DataFolder().Path() / "downloads"};
    Hash128 Old = *Hash128::Parse("00000000000000000000000000000001");
    Hash128 New = *Hash128::Parse("ABCDEF00000000000000000000000001");

    void Download(std::string_view name, const Hash128& version, std::string_view bytes) {
        // The temporary stream closes at the end of this statement, so the bytes are on disk
        // before Store takes the file over.
        std::ofstream(*Cache.PathForDownload(name)) << bytes;
        EXPECT_TRUE(Cache.Store(name, version));
    }
};

TEST_F(Downloads, OneVersionOfEachNameIsKept) {
    Download("cards.kelb", Old, "old");
    Download("s.kelb", Old, "short name");
    EXPECT_TRUE(Cache.IsCached("cards.kelb", Old));
    EXPECT_FALSE(Cache.IsCached("cards.kelb", New));
    // Storing a second version drops the first one of that name and leaves other names alone.
    Download("cards.kelb", New, "new");
    EXPECT_FALSE(Cache.IsCached("cards.kelb", Old));
    EXPECT_TRUE(Cache.IsCached("s.kelb", Old));
    std::string content;
    std::ifstream(*Cache.Find("cards.kelb", New)) >> content;
    EXPECT_EQ(content, "new");
    EXPECT_TRUE(Cache.Remove("s.kelb"));
    EXPECT_FALSE(Cache.IsCached("s.kelb", Old));
    EXPECT_TRUE(Cache.Clear());
    EXPECT_FALSE(Cache.IsCached("cards.kelb", New));
}

TEST_F(Downloads, UnfinishedFilesAndBadNamesOrHashesAreRefused) {
    // Nothing was written to the download path, so there is no file to store.
    EXPECT_FALSE(Cache.Store("cards.kelb", New));
    EXPECT_FALSE(Cache.PathForDownload("../cards.kelb"));
    EXPECT_TRUE(DownloadCache("/dev/null/cache").PathForDownload("cards.kelb")) << "the name is no fault";
    EXPECT_FALSE(Cache.IsCached("../x", Old));
    // A hash needs exactly 32 hexadecimal digits; the last two texts have the right length but
    // contain a "g" or a sign.
    for (const char* text :
         {"", "12", "0000000000000000000000000000000g", "-0000000000000000000000000000001"})
        EXPECT_FALSE(Hash128::Parse(text)) << text;
    // Parse took capital letters, but the text form is lower case.
    EXPECT_EQ(New.ToString(), "abcdef00000000000000000000000001");
}

}  // namespace
