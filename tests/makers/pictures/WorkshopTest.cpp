/*
 * Checks that files are made again only when needed and that files no longer wanted are removed.
 * Each Build opens a new Workshop on the same ledger, so what is known of earlier builds comes
 * from the disk. It adds a job for each file, runs them, sweeps old files and returns the names
 * that were made.
 */
#include "common/Canvas.h"
#include "common/Workshop.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <mutex>

namespace {

class WorkshopTest : public testing::Test {
  public:
    // Builds a file for each name, from its recipe. Returns the names of the files that were made anew.
    std::string Build(const std::map<std::string, std::string>& recipes, const std::string& all = "maker") {
        art::Workshop workshop(Folder / "ledger", all);
        std::string made;
        for (const auto& [name, recipe] : recipes)
            workshop.Add(Folder / name, recipe, [&made, name = name, recipe = recipe] {
                if (recipe == "broken") throw std::runtime_error("no paint left");
                static std::mutex mutex;
                // Jobs may run at the same time and all add to one string. Their order is then
                // open, which is why the names are sorted before they are returned.
                const std::lock_guard lock(mutex);
                made += name;
                return recipe;
            });
        try {
            workshop.Run();
        } catch (const std::runtime_error& error) {
            // Kept until another build fails; a good build does not clear it.
            Failure = error.what();
        }
        workshop.SweepOld();
        std::sort(made.begin(), made.end());
        return made;
    }

    const OwnFolder Own{};
    const std::filesystem::path Folder = Own / "made";
    std::string Failure{};
};

}  // namespace

TEST_F(WorkshopTest, OnlyWhatChangedIsMadeAgain) {
    EXPECT_EQ(Build({{"a", "1"}, {"b", "1"}}), "ab");
    EXPECT_EQ(Build({{"a", "1"}, {"b", "1"}}), "");
    EXPECT_EQ(Build({{"a", "1"}, {"b", "2"}}), "b");
    // The recipe is unchanged, but a file that is gone must still be made again.
    std::filesystem::remove(Folder / "a");
    EXPECT_EQ(Build({{"a", "1"}, {"b", "2"}}), "a");
    // The second text counts for every file, so changing it makes them all anew.
    EXPECT_EQ(Build({{"a", "1"}, {"b", "2"}}, "another maker"), "ab");
    EXPECT_EQ(Build({{"b", "2"}}, "another maker"), "");
    EXPECT_FALSE(std::filesystem::exists(Folder / "a")) << "nobody wants it any more";
}

TEST_F(WorkshopTest, AFailedFileIsReportedAndMadeAgainNextTime) {
    // The failure of b does not stop a, and the next build shows that a was recorded: only b is
    // made.
    EXPECT_EQ(Build({{"a", "1"}, {"b", "broken"}}), "a");
    EXPECT_NE(Failure.find("b: no paint left"), std::string::npos) << Failure;
    EXPECT_EQ(Build({{"a", "1"}, {"b", "2"}}), "b");
}

TEST_F(WorkshopTest, AFolderKeepsItsFilesWhenAnotherPathLeadsToIt) {
    EXPECT_EQ(Build({{"a", "1"}}), "a");
    const std::filesystem::path moved = Own / "moved";
    std::filesystem::rename(Folder, moved);
    // The old path now leads to the same files by a link, so a sweep that compared whole paths
    // could take a wanted file for an old one.
    std::filesystem::create_directory_symlink(moved, Folder);
    EXPECT_EQ(Build({{"a", "1"}}), "");

    // Old ledgers held whole paths: such a line must not delete the file.
    std::ofstream(moved / "ledger") << "0000000000000001 " << (moved / "a").string() << "\n";
    EXPECT_EQ(Build({{"a", "1"}}), "a");
    EXPECT_TRUE(std::filesystem::exists(moved / "a"));
}
