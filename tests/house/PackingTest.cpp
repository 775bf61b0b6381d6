// If packing the content fails, as on a full disk, the next run still makes all files.
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <random>
#include <string>

namespace {

namespace fs = std::filesystem;

// Packs made-up source files with the real pack_content program, first without a limit to get a
// reference, then under limits on the file size that must make it fail, and after each failure
// once more without a limit. That last run starts from whatever the failed one has left in the
// folder, and its files must equal the reference byte for byte.
class Packing : public testing::Test {
  protected:
    void SetUp() override {
        // The fixed seed gives the same bytes at each run. Random bytes hardly shrink when
        // compressed, so the packed content stays too large for the limits below.
        std::mt19937 chance(1);
        for (const char* file : {"authored/text/names", "authored/music/song", "shipped/ui/button"}) {
            fs::create_directories((Folder / file).parent_path());
            std::ofstream out(Folder / file, std::ios::binary);
            for (int i = 0; i < 100000; ++i) out.put(static_cast<char>(chance()));
        }
    }

    // `blocks`: the most that may be written to a file, in blocks of 512 bytes.
    bool Pack(const std::string& blocks) const {
        // The limit holds for the shell and, through exec, for the program that takes its place.
        // Any result but exit status 0 counts as a failure.
        const std::string at = Folder.string();
        return std::system(("ulimit -f " + blocks + "; exec " +
                            (fs::path(CLIENT).parent_path() / "content/pack_content").string() + " " + at +
                            "/shipped " + at + "/authored " + at + "/packed >/dev/null 2>&1")
                               .c_str()) == 0;
    }
    std::map<std::string, std::string> Packed() const {
        std::map<std::string, std::string> files;
        for (const auto& file : fs::directory_iterator(Folder / "packed")) {
            std::ifstream in(file.path(), std::ios::binary);
            // Files ending in .part are left out, so such remains of a failed run make no
            // difference to the comparison.
            if (file.path().extension() != ".part")
                files[file.path().filename()] = {std::istreambuf_iterator<char>(in), {}};
        }
        return files;
    }

    const OwnFolder Folder{};
};

TEST_F(Packing, AfterAFailureMakesTheSameFilesAgain) {
    ASSERT_TRUE(Pack("unlimited"));
    const auto whole = Packed();
    // In bytes these limits are 0, 512, 20480 and 76800, all below the 100000 of a single source
    // file.
    for (const char* blocks : {"0", "1", "40", "150"}) {
        // Without the earlier result the limited run has to write files again, and so meets its
        // limit.
        fs::remove_all(Folder / "packed");
        fs::remove(Folder / "shipped.size");
        EXPECT_FALSE(Pack(blocks));
        EXPECT_TRUE(Pack("unlimited")) << blocks;
        // Compared inside EXPECT_TRUE, because EXPECT_EQ would print the whole binary content on a
        // failure.
        EXPECT_TRUE(Packed() == whole) << blocks;
    }
}

}  // namespace
