/*
 * Lays out small project folders and checks which missing names are reported, and with which
 * places that use them. Put writes the files, Collect gathers what exists, and Wishes takes the
 * names that cards, scenes and levels ask for; Missing then returns the difference as sorted
 * lines. The tests compare the whole list, so a needless complaint fails them as much as a
 * forgotten one. Files must be put down before Collect is called.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "names/Wishes.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

namespace {

class NamesTest : public testing::Test {
  public:
    // Makes the folders that Collect and the tests name, so that a test need only add the files it
    // is about.
    void SetUp() override {
        for (const char* folder : {"bundles", "authored", "shipped/ui", "world/levels", "scenes"})
            fs::create_directories(Folder / folder);
    }

    void Put(const fs::path& file, const std::string& text = "") {
        // Some files lie deeper than the folders of SetUp, and writing needs the parent to exist.
        fs::create_directories((Folder / file).parent_path());
        WriteFile(Folder / file, text);
    }
    // Looks at the folders anew on each call, so a test can add a file and collect again.
    Things Collect() const { return Things(Folder / "bundles", Folder / "authored", Folder / "shipped"); }

    const OwnFolder Folder{};
};

using Lines = std::vector<std::string>;

}  // namespace

TEST_F(NamesTest, MissingFilesAreListedWithThePlacesThatNameThem) {
    Put("bundles/images/CardImages/debt.png");
    Put("shipped/ui/panel.png");
    // The first image names a file that exists, and its Target is no wish although it looks like a
    // path. Only the misspelt sprite is reported, with its line.
    Put("scenes/menu.xml", R"(<Image Sprite="ui/panel" Target="Other/Place"/><Image Sprite="ui/panle"/>)");
    const Things things = Collect();
    Wishes wishes(things);
    // An empty effect asks for nothing. Reeds shares the picture that exists, and the two cards
    // that want the arrow are joined in one line, by name and not in the order given here.
    wishes.AddCards(Json::Parse(R"({"cards": [{"name": "A Debt", "image": "debt", "effect": ""},
        {"name": "Thornshot", "image": "thorns", "effect": "arrow"}, {"name": "Reeds", "image": "debt", "effect": "arrow"}]})"));
    wishes.AddFiles(Folder / "scenes", "");
    EXPECT_EQ(wishes.Missing(),
              (Lines{"no effect arrow, which is named by the card Reeds, the card Thornshot",
                     "no file ui/panle, which is named by menu.xml:1",
                     "no picture thorns, which is named by the card Thornshot"}));
}

TEST_F(NamesTest, MissingBoardsFiguresAndObstaclesOfLevelsAreListed) {
    // Nothing that this level names exists. The unit has both "is" and "figure", and the figure
    // wins: spider is reported and wolf is not. Each figure also needs two portraits, which gives
    // six lines for two figures.
    Put("world/levels/1.1.json", R"({"board": "moor", "options": "pond", "os": ["1,3|salt|1,1|0|0|0"],
        "units": {"a": {"is": "wolf", "figure": "spider"}}, "waves": [[{"figure": "arm"}]]})");
    const Things things = Collect();
    Wishes wishes(things);
    wishes.AddWorld(Folder / "world", Json::Object());
    EXPECT_EQ(wishes.Missing(), (Lines{"no board moor, which is named by level 1.1",
                                       "no figure arm, which is named by level 1.1",
                                       "no figure spider, which is named by level 1.1",
                                       "no obstacle salt, which is named by level 1.1",
                                       "no option pond of the board moor, which is named by level 1.1",
                                       "no portrait arm_crd, which is named by level 1.1",
                                       "no portrait arm_pts, which is named by level 1.1",
                                       "no portrait spider_crd, which is named by level 1.1",
                                       "no portrait spider_pts, which is named by level 1.1"}));
}

TEST_F(NamesTest, MovesThatTheBoardOfALevelLacksAreListed) {
    // With this file the board itself is known, so only its moves can be missing.
    Put("bundles/levels/Gameboards/green.tmpl");
    // Moves are named in three places: the keys of "lmd", the lists of a scene's steps, and steps
    // nested inside an option. "barn" and "barn:collapse" are in the board's list below, which
    // leaves well, barn:fall and bell, one from each place.
    Put("world/levels/2.2.json",
        R"({"board": "green", "lmd": {"barn": "0", "well": "1"}, "scenes": [{"when": "wave 2",
        "do": [{"t": "na", "a": ["barn:collapse", "barn:fall"]}, {"t": "nd", "opt": [{"do": [{"t": "nlm", "key": "bell"}]}]}]}]})");
    const Things things = Collect();
    Wishes wishes(things);
    wishes.AddWorld(Folder / "world",
                    Json::Parse(R"({"boards": [{"name": "green", "moves": ["barn", "barn:collapse"]}]})"));
    EXPECT_EQ(wishes.Missing(), (Lines{"nothing on the board moves by barn:fall, which is named by level 2.2",
                                       "nothing on the board moves by bell, which is named by level 2.2",
                                       "nothing on the board moves by well, which is named by level 2.2"}));
}

TEST_F(NamesTest, LevelsLargerThanTheirBoardAreListed) {
    Put("bundles/levels/Gameboards/green.tmpl");
    // The box ends with its last tile, counted from 0. A board of 12 by 10 has tiles up to 11,9,
    // so this level just fits and the next one is a row too large.
    Put("world/levels/2.2.json", R"({"board": "green", "box": [0, 0, 11, 9]})");
    Put("world/levels/2.3.json", R"({"board": "green", "box": [0, 0, 11, 10]})");
    const Things things = Collect();
    Wishes wishes(things);
    wishes.AddWorld(Folder / "world",
                    Json::Parse(R"({"boards": [{"name": "green", "sizeX": 12, "sizeY": 10}]})"));
    EXPECT_EQ(wishes.Missing(), (Lines{"no tile 11,10 on the board green, which is named by level 2.3"}));
}

TEST_F(NamesTest, MapIconsAndMusicWithTheSameNameAreListed) {
    Put("bundles/mapicons/MapIcons/tower.png");
    Put("bundles/images/CardImages/tower.png");
    // A card picture may share its name with a map icon. The music file added next may not, which
    // makes one pair.
    EXPECT_TRUE(Collect().Twins().empty());
    Put("bundles/music/tower.ogg");
    EXPECT_EQ(Collect().Twins().size(), 1u);
}
