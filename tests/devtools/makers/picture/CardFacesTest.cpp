/*
 * Runs the card texture generator against a local test server and checks the files it leaves in
 * the data folder. SetUp builds a scene with the screen grabber, adds the generator as Maker and
 * serves a first card list. Run starts a generation and waits for its closing log line, after
 * which In and Picture read the results back. A test that needs another list calls List before the
 * next Run.
 */
#include "cards/face/CardScreenGrabber.h"
#include "devtools/makers/CardTextureCacheGenerator.h"
#include "engine/data/Files.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/PictureTest.h"
#include "support/TestServer.h"
#include "support/UiTest.h"
#include "support/Until.h"

namespace {

using Files = std::set<std::string>;

// A card as in the server's list: none of its copies is upgraded.
std::string Listed(std::map<size_t, std::string> changes = {}) {
    // Written after the caller's entries, so it also wins over a 28 that the caller passed.
    changes[28] = "0";
    return BoltWith(changes);
}

class CardFacesTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene>
            <use template="config/All"/><use template="cards/face/CardScreenGrabber"/>
            <widget name="Small"><Canvas/><widget><Image/></widget><widget active="false"><Image/></widget></widget>
            </scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        Maker = &engine::Object::Create("Maker").Add<CardTextureCacheGenerator>();
        Maker->AssetPath = "faces";
        Maker->ExtraImagePath = "copies";
        Maker->CardListURI = Server.Url("/tools/cards");
        Maker->CardListQueryURI = Server.Url("/tools/card?v=1");
        // Three cards in all: Bolt itself, one with field 0 set to 7, and 112, which comes with
        // the hero. The crate name ../../run must end up as crate_run.png, without its path parts.
        List(R"({"cards":[")" + Listed() + R"(",")" + Listed({{0, "7"}, {2, "Old"}}) + R"("],
            "crates":[{"n":"Guard Chest","i":"crate_iron"},{"n":"../../run","i":"crate_iron"}],
            "heroes":[{"ID":12,"n":"Ysolde","m":"archer","hc":"Archer","lc":[")" +
             Listed({{0, "112"}, {2, "Taught"}}) + R"("]}]})");
    }
    void TearDown() override { engine::ResetEngine(); }

    void List(const std::string& reply) { Server.Answer("/tools/cards", {.Body = reply}); }
    // Runs until the log has DONE or NOT DONE.
    void Run() {
        // Lines of an earlier Run would satisfy the wait below at once. That wait covers both
        // endings because NOT DONE contains DONE, so a test must check which one came.
        ExpectedLog::Lines().clear();
        Maker->GenerateCardCache();
        EXPECT_TRUE(Until([] { return ExpectedLog::Has("DONE"); }));
    }
    static std::set<std::string> In(const std::string& folder) {
        const auto names = engine::Folder(engine::DataFolder().Path() / folder).List();
        return {names.begin(), names.end()};
    }
    // A missing or undecodable file gives an empty bitmap, so the test fails at its size check
    // instead of reading an empty optional.
    static engine::Bitmap Picture(const std::string& file) {
        return engine::Bitmap::Decode(engine::DataFolder().Read(file).value_or(""))
            .value_or(engine::Bitmap());
    }

    TestServer Server{};
    CardTextureCacheGenerator* Maker = nullptr;
};

TEST_F(CardFacesTest, EveryCardIsWrittenPlainAndUpgraded) {
    Run();
    EXPECT_FALSE(ExpectedLog::Has("NOT DONE"));
    EXPECT_EQ(In("copies"),
              (Files{"101.png", "101U.png", "112.png", "112U.png", "7.png", "7U.png", "crate_Guard_Chest.png",
                     "crate_run.png", "hero_12.png", "made.txt", "maketar.bat"}));
    EXPECT_EQ(engine::DataFolder().Read("copies/maketar.bat"), "tar -cf cards.tar *.png\n");
    // Six pictures of cards, two of crates and one of the hero make nine; the list file is the
    // tenth.
    EXPECT_EQ(In("faces").size(), 10);  // made.txt included

    const ServerCard bolt(TextNode(Bolt));
    const engine::Bitmap plain = Picture("faces/" + bolt.Hash() + ".png");
    EXPECT_EQ(plain.Width(), 500);
    EXPECT_EQ(plain.Height(), 715);
    EXPECT_EQ(plain, Picture("copies/101.png"));
    EXPECT_NE(plain, Picture("copies/101U.png"));
    EXPECT_FALSE(CardScreenGrabber::Instance->Canv->Host().IsActive());
}

TEST_F(CardFacesTest, OldFacesStayIfTheCardListIsUnreadable) {
    Run();
    const Files before = In("faces");
    // No text, no JSON, JSON that is not an object, and an object whose cards are not an array.
    for (const char* reply : {"", "<html>", "[]", R"({"cards":{"a":1}})"}) {
        List(reply);
        Run();
        EXPECT_TRUE(ExpectedLog::Has("NOT DONE: the card list can't be read")) << reply;
        EXPECT_EQ(In("faces"), before) << reply;
    }
    // The tool may also delete the archive that its batch file makes.
    engine::DataFolder().Write("copies/cards.tar", "packed");
    List(R"({"cards":[")" + Listed({{15, "Deal 6 damage."}}) + R"("]})");
    Maker->TestRun = true;
    Run();
    // The new list has a single card, so the crates, the hero, the other cards and cards.tar must
    // be gone.
    EXPECT_EQ(In("copies"), (Files{"101.png", "101U.png", "made.txt", "maketar.bat"}));
    EXPECT_EQ(In("faces").size(), 3);
}

TEST_F(CardFacesTest, SmallTestCardsAreShownAndNotWritten) {
    // Three ids meet two images: the test expects a sprite in the first, none in the second, and
    // one request in all, for 101.
    Maker->SmallTestImageIds = "101,0,7";
    Maker->SmallTestImagesContainer = engine::Object::FindActive("Small");
    Server.Answer("/tools/card", {.Body = engine::JsonWriter().BeginArray().Value(Bolt).EndArray().Text()});
    Maker->GenerateSmallCards();
    // Parts::All is needed because the second image sits in an inactive widget.
    const auto images = Maker->SmallTestImagesContainer->GetAllBelow<engine::Image>(engine::Parts::All);
    EXPECT_TRUE(Until([&] { return images[0]->Sprite() != nullptr; }));
    EXPECT_EQ(images[1]->Sprite(), nullptr);
    ASSERT_EQ(Server.Requests().size(), 1);
    EXPECT_EQ(Server.Requests()[0].Target, "/tools/card?v=1&id=101");
    EXPECT_TRUE(In("faces").empty());
}

}  // namespace
