/*
 * Checks which folders the makers may write to and which files they may delete there. Open refuses
 * a folder that holds the project, the home folder or files of another origin, and says why in the
 * log. Begin then removes the output of the previous run, and Write adds the new files. Relative
 * names are taken from the data folder, where the tests set up their files.
 */
#include "devtools/makers/OutputFolder.h"
#include "engine/data/Files.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <fstream>

namespace {

namespace fs = std::filesystem;

class OutputFolderTest : public testing::Test {
  protected:
    static fs::path Place(const std::string& name) { return engine::DataFolder().Path() / name; }
    static void Put(const fs::path& file) {
        fs::create_directories(file.parent_path());
        std::ofstream(file) << "mine";
    }
    // Gives bare file names in a set, so the order in which the directory is read does not matter.
    static std::set<std::string> FilesIn(const std::string& name) {
        std::set<std::string> files;
        for (const auto& file : fs::directory_iterator(Place(name))) files.insert(file.path().filename());
        return files;
    }
};

TEST_F(OutputFolderTest, RefusesFoldersWithOtherFilesAndDeletesNothing) {
    // The value is copied because setenv may overwrite what getenv points to, and getenv gives
    // null if HOME is not set.
    const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    const fs::path someHome = Place("home/ann");
    Put(someHome / "letter");
    ::setenv("HOME", someHome.c_str(), 1);
    Put(Place("pictures/holiday.png"));
    Put(Place("nested/year/holiday.png"));
    fs::create_directory(Place("linked"));
    // The name "linked/faces" shows nothing of the home folder behind it, so Open has to follow
    // links before it judges.
    fs::create_symlink(someHome, Place("linked/faces"));

    // A folder is refused for what lies below it too: "/" contains the project and "home" contains
    // the home folder. The path ending in "x/.." leads back to the project itself.
    const std::pair<std::string, const char*> cases[] = {{"", "is named"},
                                                         {"/", "holds this project"},
                                                         {fs::current_path(), "holds this project"},
                                                         {fs::current_path() / "x/..", "holds this project"},
                                                         {someHome, "holds the home folder"},
                                                         {Place("home"), "holds the home folder"},
                                                         {"linked/faces", "holds the home folder"},
                                                         {"pictures", "holiday.png is not from this tool"},
                                                         {"nested", "year is not from this tool"}};
    for (const auto& [name, reason] : cases) {
        // Without this, a reason logged for an earlier case could satisfy a later one.
        ExpectedLog::Lines().clear();
        EXPECT_FALSE(OutputFolder::Open(name)) << name;
        EXPECT_TRUE(ExpectedLog::Has("NOT DONE: ") && ExpectedLog::Has(reason)) << name;
    }
    EXPECT_TRUE(fs::exists(someHome / "letter") && fs::exists(Place("pictures/holiday.png")));
    ::setenv("HOME", home.c_str(), 1);
}

TEST_F(OutputFolderTest, ReplacesWhatItHasMadeAndNothingElse) {
    auto folder = OutputFolder::Open("faces");
    ASSERT_TRUE(folder && folder->Begin({"old.png", "both.png"}));
    EXPECT_TRUE(folder->Write("old.png", "1") && folder->Write("both.png", "1"));

    folder = OutputFolder::Open("faces");
    ASSERT_TRUE(folder) << "what is there is its own";
    // made.txt is written along with the files and does not count as foreign when the folder is
    // opened again.
    EXPECT_EQ(FilesIn("faces"), (std::set<std::string>{"old.png", "both.png", "made.txt"}));
    ASSERT_TRUE(folder->Begin({"both.png", "new.png"}));
    EXPECT_TRUE(folder->Write("new.png", "2"));
    // Begin also removed both.png, although the new run names it, and this run has not written it
    // again.
    EXPECT_EQ(FilesIn("faces"), (std::set<std::string>{"new.png", "made.txt"}));

    // One foreign file is enough to refuse even a folder that the tool has filled itself.
    Put(Place("faces/holiday.png"));
    EXPECT_FALSE(OutputFolder::Open("faces"));
}

// Dots and slashes are dropped and a space becomes an underscore. Letters beyond ASCII, digits,
// hyphens and underscores stay, so "a.png" ends as "apng" and the caller has to add the extension
// afterwards.
TEST_F(OutputFolderTest, NamesFromOutsideContainNoPath) {
    for (const auto& [text, name] : {std::pair("../../run", "run"),
                                     {"Guard Chest", "Guard_Chest"},
                                     {"/etc/passwd", "etcpasswd"},
                                     {"Kr\xC3\xA4he-7_a.png", "Kr\xC3\xA4he-7_apng"}})
        EXPECT_EQ(OutputFolder::SafeName(text), name);
}

}  // namespace
