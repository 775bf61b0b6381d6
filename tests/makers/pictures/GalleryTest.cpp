/*
 * Checks the list of pictures against the list of cards, first for the project's real content and
 * then for small lists with one fault each. Gallery reads the pictures from an XML file, and
 * Folders matches them with the cards and gives the folder for each picture. A mismatch is thrown
 * as an exception, which Fault turns into text to compare.
 */
#include "common/Canvas.h"
#include "pictures/Gallery.h"
#include "support/OwnFolder.h"

#include <gtest/gtest.h>

namespace {

// SOURCE_DIR comes from the build, so the real files are found from any working folder.
const std::filesystem::path Project = SOURCE_DIR;

class GalleryTest : public testing::Test {
  public:
    // Adds the scene "night" to each list, so that pictures can refer to it.
    Gallery Hang(const std::string& pictures) {
        art::WriteIfChanged(File, "<pictures><scene name=\"night\"/>" + pictures + "</pictures>");
        return Gallery(File, Colours);
    }
    // What is wrong with the pictures of these cards, or nothing.
    std::string Fault(const std::string& pictures, const std::vector<ListedCard>& cards) {
        try {
            // Both reading the list and matching it may throw, so both stand inside the try.
            Hang(pictures).Folders(cards);
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "";
    }

    const Palette Colours{Project / "assets/styles/palette.xml"};
    const OwnFolder Folder{};
    // Built from Folder, so it must be declared after it.
    const std::filesystem::path File = Folder / "pictures.xml";
    const ListedCard Bolt{.Name = "Bolt", .Image = "bolt", .Folder = "CardImages"};
    // Shares the image of Bolt on purpose, to give two cards one picture.
    const ListedCard Spark{.Name = "Spark", .Image = "bolt", .Folder = "CardImages"};
};

}  // namespace

TEST_F(GalleryTest, EveryCardOfTheGameHasItsPicture) {
    const Gallery gallery(Project / "content/pictures/cards.xml", Colours);
    // Throws if a card lacks its picture or a picture lacks its card, so this line checks the
    // whole list; the lines below only sample the folders.
    const auto folders = gallery.Folders(ReadCardList(Project / "content/cards/cards.json"));
    EXPECT_EQ(folders.at("heavy_welcome"), "CardImages");
    EXPECT_EQ(folders.at("marrow_tonic"), "CardEquipmentImages");
    EXPECT_EQ(folders.at("banner_unpaid_debts"), "CardEquipmentImages");
    EXPECT_EQ(folders.at("brannoc"), "CardAllyImages");
    EXPECT_EQ(folders.at("leaning_bell"), "CardLandmarkImages");
    EXPECT_EQ(folders.at("undercroft"), "CardLevelImages");
    // Pictures that the client shows without a card that names them.
    EXPECT_EQ(folders.at("default"), "CardImages");
    EXPECT_EQ(folders.at("random"), "CardEquipmentImages");
    EXPECT_EQ(folders.at("randomGem"), "CardEquipmentImages");
}

TEST_F(GalleryTest, MissingSharedAndForgottenPicturesAreFaults) {
    const std::string bolt = "<picture name=\"bolt\" scene=\"night\"/>";
    EXPECT_EQ(Fault(bolt, {Bolt}), "");
    EXPECT_EQ(Fault("", {Bolt}), "no picture \"bolt\" for the card Bolt");
    EXPECT_EQ(Fault(bolt, {Bolt, Spark}), "two cards show the picture \"bolt\"");
    EXPECT_EQ(Fault(bolt, {}), "nothing uses the picture \"bolt\"");
    // The one card has its picture, so the double name is the sole fault here.
    EXPECT_EQ(Fault(bolt + bolt, {Bolt}), "two pictures are named bolt");
}
