/*
 * Packs a small and a large text into a zip file with cmake, then checks reading, listing,
 * independence from the file on disk, and refusal of damaged files.
 */
#include "engine/data/Archive.h"
#include "engine/data/Files.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <cstdlib>

using engine::Archive;
using engine::DataFolder;

namespace {

struct Bundle : testing::Test {
    std::string Large = std::string(1000000, 'x');
    std::filesystem::path File = DataFolder().Path() / "cards.kelb";

    // Packing runs inside the source folder so that the names in the archive begin with "faces/".
    // A failed ASSERT leaves only this function, not the calling test.
    void Pack(std::string_view text) {
        DataFolder().Write("source/faces/bolt.txt", text);
        DataFolder().Write("source/faces/more/large.txt", Large);
        const std::string pack = "cmake -E tar cf '" + File.string() + "' --format=zip faces";
        ASSERT_EQ(std::system(("cd '" + (DataFolder().Path() / "source").string() + "' && " + pack).c_str()),
                  0);
    }
};

TEST_F(Bundle, FilesAreListedAndRead) {
    Pack("bolt");
    const auto archive = Archive::Open(File);
    ASSERT_TRUE(archive);
    EXPECT_EQ(archive->Read("faces/bolt.txt"), "bolt");
    EXPECT_EQ(archive->Read("faces/more/large.txt"), Large);
    // Listing covers just the files directly in a folder: large.txt lies one level deeper, and the
    // top level holds nothing but a folder.
    EXPECT_EQ(archive->List("faces"), std::vector<std::string>{"bolt.txt"});
    EXPECT_TRUE(archive->List().empty());
    for (const char* name : {"faces", "faces/none", "", "../cards.kelb", "faces/../../1/faces/bolt.txt"})
        EXPECT_EQ(archive->Read(name), std::nullopt) << name;
}

TEST_F(Bundle, AnOpenArchiveOutlivesItsFile) {
    Pack("old");
    const auto old = Archive::Open(File);
    auto twin = Archive::Open(File);
    std::filesystem::remove(File);
    Pack("new");
    const auto fresh = Archive::Open(File);
    ASSERT_TRUE(old && twin && fresh);
    // Closing one of two archives opened from the same file must not take the data from the other.
    twin.reset();
    EXPECT_EQ(old->Read("faces/bolt.txt"), "old");
    EXPECT_EQ(fresh->Read("faces/bolt.txt"), "new");
}

TEST_F(Bundle, DamagedArchivesAreRefused) {
    Pack("bolt");
    const std::string whole = *DataFolder().Read("cards.kelb");
    // A zip file has its directory at the end, so the first half lacks it.
    for (const std::string& bytes : {std::string(), std::string("PK"), whole.substr(0, whole.size() / 2)}) {
        DataFolder().Write("cut.kelb", bytes);
        EXPECT_FALSE(Archive::Open(DataFolder().Path() / "cut.kelb"));
    }
    EXPECT_FALSE(Archive::Open("none.kelb"));
    // Three damaged files and one that does not exist.
    EXPECT_EQ(ExpectedLog::Count("cannot read the archive"), 4);
}

}  // namespace
