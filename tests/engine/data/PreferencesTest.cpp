/*
 * Checks a typed key-value store that is kept in a JSON file beside an older copy. Values live in
 * memory until Save, and a new Preferences on the same path reads them back. A damaged main file
 * is set aside and replaced from the older copy, whereas a file that cannot be read at all raises
 * Fault and stays untouched. The store shared by the device follows the current data folder.
 */
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "support/ExpectedLog.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

using engine::DataFolder;
using engine::Preferences;

namespace {

struct Store : testing::Test {
    std::filesystem::path File = DataFolder().Path() / "preferences.json";
};

TEST_F(Store, KeepsValuesWithTheirType) {
    Preferences written(File);
    EXPECT_TRUE(written.Save());
    EXPECT_FALSE(DataFolder().Has("preferences.json"));  // nothing to save yet
    written.SetInt("n", -5);
    written.SetFloat("f", 0.1f);
    written.SetFloat("whole", 2);
    written.SetString("s", "a=1;\"Zoë\"\n");
    written.SetString("empty", "");
    written.SetInt("gone", 1);
    written.Delete("gone");
    EXPECT_TRUE(written.Save());

    const Preferences read(File);
    EXPECT_EQ(read.GetInt("n"), -5);
    EXPECT_EQ(read.GetFloat("f"), 0.1f);
    EXPECT_EQ(read.GetFloat("whole"), 2);
    EXPECT_EQ(read.GetString("s"), "a=1;\"Zoë\"\n");
    EXPECT_EQ(read.GetString("empty", "x"), "");
    EXPECT_FALSE(read.Has("gone"));
    // A value read as another type gives the fallback: 2 was stored as a float, so GetInt does not
    // return it.
    EXPECT_EQ(read.GetInt("whole", 7), 7);
    EXPECT_EQ(read.GetString("n", "x"), "x");
    EXPECT_EQ(read.GetFloat("none", 1.5f), 1.5f);
    EXPECT_EQ(std::filesystem::status(File).permissions(), std::filesystem::perms(0600));
}

TEST_F(Store, ADamagedFileIsReplacedByTheLastGoodOne) {
    Preferences first(File);
    first.SetString("login", "d1;5ec");
    ASSERT_TRUE(first.Save());
    const std::string whole = *DataFolder().Read("preferences.json");
    std::vector<std::string> damaged{"[]", "{}", "null", "\xFF", std::string(whole.size(), '\0')};
    // Adds the file cut off after every tenth byte, starting with an empty one.
    for (size_t size = 0; size < whole.size(); size += 10) damaged.push_back(whole.substr(0, size));
    for (const std::string& damage : damaged) {
        ASSERT_TRUE(DataFolder().Write("preferences.json", damage));
        // Merely loading repairs the file: the damaged content moves to ".damaged" and the good
        // copy is put back, which the next lines check.
        EXPECT_EQ(Preferences(File).GetString("login"), "d1;5ec") << damage;
        EXPECT_EQ(DataFolder().Read("preferences.json.damaged"), damage);
        EXPECT_EQ(DataFolder().Read("preferences.json"), whole) << damage;
    }
    EXPECT_EQ(ExpectedLog::Count("the preferences are damaged"), static_cast<int>(damaged.size()));

    // Damage to the older copy alone does no harm while the main file is good. Loading does not
    // renew that copy, so damaging the main file as well loses the login.
    ASSERT_TRUE(DataFolder().Write("preferences.old.json", "[]"));
    EXPECT_EQ(Preferences(File).GetString("login"), "d1;5ec");
    ASSERT_TRUE(DataFolder().Write("preferences.json", "[]"));
    EXPECT_FALSE(Preferences(File).Has("login")) << "nothing is left to read";
}

TEST_F(Store, AFileThatCannotBeReadIsLeftAsItIs) {
    // A folder in place of the file makes reading fail, which must not be treated like damaged
    // content and replaced.
    std::filesystem::create_directories(File / "inside");
    EXPECT_THROW(Preferences{File}, engine::Fault);
    EXPECT_TRUE(std::filesystem::exists(File / "inside"));
}

TEST_F(Store, AKillLeavesTheOldOrTheNewContent) {
    Preferences first(File);
    first.SetString("text", std::string(300000, 'a'));
    ASSERT_TRUE(first.Save());
    for (int i = 0; i < 20; ++i) {
        // The child saves in an endless loop and never returns to the test framework; only the
        // kill ends it.
        const pid_t child = fork();
        if (child == 0) {
            Preferences preferences(File);
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1)) {
                preferences.SetString("text", std::string(300000, letter));
                preferences.Save();
            }
        }
        // The delay grows from 3 to about 35 milliseconds, so the kills hit different moments of a
        // save.
        usleep(3000 + i * 1700);
        kill(child, SIGKILL);
        // Waiting makes sure the child is gone before its file is read.
        waitpid(child, nullptr, 0);
        const std::string text = Preferences(File).GetString("text");
        // The text must be 300000 equal letters, so a cut or mixed file fails; the '?' makes empty
        // text fail too.
        ASSERT_EQ(text, std::string(300000, text.empty() ? '?' : text[0]));
    }
}

TEST_F(Store, FollowsTheDataFolder) {
    engine::DevicePreferences().SetInt("player", 1);
    EXPECT_TRUE(engine::DevicePreferences().Save());
    const auto first = DataFolder().Path();
    engine::SetDataFolder(first / "second");
    // The new folder has no preferences yet, so a value still held from the first folder would
    // show up here.
    EXPECT_FALSE(engine::DevicePreferences().Has("player"));
    engine::SetDataFolder(first);
    EXPECT_EQ(engine::DevicePreferences().GetInt("player"), 1);
}

}  // namespace
