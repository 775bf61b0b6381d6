/*
 * Draws cards into sprites and checks which faces are shared, kept, queued or taken from a bundle.
 * Cards are built from field changes to one base text, and each goes to the grabber of the scene
 * that SetUp() loads. Two results tell the cases apart: the identity of the returned sprite, and
 * DrawnFaces(), which rises only when a face is really drawn.
 */
#include "cards/AllCards.h"
#include "cards/face/CardScreenGrabber.h"
#include "content/AssetBundleManager.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "packer/Zip.h"
#include "support/TestServer.h"
#include "support/UiTest.h"
#include "support/Until.h"

namespace {

class CardScreenGrabberTest : public UiTest {
  protected:
    // The expected counts are absolute, so each test needs a grabber that has drawn nothing yet.
    void SetUp() override {
        UiTest::SetUp();
        engine::Prototype::Enter(
            engine::Build(engine::ParseNode("<scene><use template=\"config/All\"/><use "
                                            "template=\"cards/face/CardScreenGrabber\"/></scene>",
                                            "test.xml")),
            nullptr, true);
    }
    // The keys are positions of fields in the card's text; field 2, for example, holds the name.
    static std::shared_ptr<ServerCard> Card(const std::map<size_t, std::string>& changes) {
        return std::make_shared<ServerCard>(TextNode(BoltWith(changes)));
    }
    static CardScreenGrabber& Faces() { return *CardScreenGrabber::Instance; }
};

TEST_F(CardScreenGrabberTest, OneFaceServesAllCardsThatLookAlike) {
    const auto face = Faces().GetCardSprite(*Card({}));
    EXPECT_EQ(face->Size(), glm::vec2(256, 512));
    EXPECT_EQ(Faces().GetCardSprite(*Card({{0, "7"}, {27, "0"}})), face) << "another one of the same kind";
    // Fields that change the face. ServerCard::Hash() leaves out most of them.
    for (const std::map<size_t, std::string>& changes : {std::map<size_t, std::string>{{8, "-1"}},
                                                         {{17, "ed=2"}},
                                                         {{17, "mrk=1"}},
                                                         {{21, "n"}},
                                                         {{5, "sp"}}})
        EXPECT_NE(Faces().GetCardSprite(*Card(changes)), face) << changes.begin()->first;
    // One face for the plain card and one for each of the five changes; the second card of the
    // same kind added none.
    EXPECT_EQ(Faces().DrawnFaces(), 6);
}

TEST_F(CardScreenGrabberTest, OldFacesAreDroppedUnlessTheyAreShown) {
    const auto shown = Faces().GetCardSprite(*Card({{2, "Shown"}}));
    // Weak pointers, as strong ones would keep all the faces in use and nothing could be dropped.
    std::vector<std::weak_ptr<engine::Sprite>> faces;
    for (int i = 0; i < 200; ++i)
        faces.push_back(Faces().GetCardSprite(*Card({{2, "Card " + std::to_string(i)}})));
    // The face held by `shown` takes one of the MostFaces places.
    EXPECT_EQ(std::count_if(faces.begin(), faces.end(), [](const auto& face) { return !face.expired(); }),
              CardScreenGrabber::MostFaces - 1);
    EXPECT_FALSE(faces.back().expired());
    EXPECT_EQ(Faces().GetCardSprite(*Card({{2, "Shown"}})), shown);
}

TEST_F(CardScreenGrabberTest, QueuedFacesAreDrawnAFewFramesApart) {
    const auto first = Card({{2, "A"}});
    // Three different faces: the second B and the null entry add nothing to the count.
    Faces().EnqueueCards({first, Card({{2, "B"}}), Card({{2, "C"}}), Card({{2, "B"}}), nullptr});
    std::string drawn;
    for (int i = 0; i < 20; ++i) {
        Frame();
        drawn += std::to_string(Faces().DrawnFaces());
    }
    // One digit for each frame: A is drawn in the 1st, B in the 6th and C in the 11th.
    EXPECT_EQ(drawn, "11111222223333333333");
    Faces().GetCardSprite(*first);
    EXPECT_EQ(Faces().DrawnFaces(), 3);
}

TEST_F(CardScreenGrabberTest, AStoredFaceIsNotDrawnUnlessTheCardIsJunk) {
    const auto card = Card({}), junk = Card({{8, "-1"}});
    Zip zip;
    std::string index;
    for (const auto& each : {card, junk}) {
        index += each->Hash() + ".png\n";
        // A drawn face measures 256 by 512, so this size shows that a sprite came from the bundle.
        zip.Add(each->Hash() + ".png", engine::Bitmap(4, 8).EncodePng());
    }
    zip.Add("index", index);
    const std::string bundle = zip.Finish();
    TestServer server;
    server.Answer("/live/android/cards.kelb", {.Body = bundle});
    // Doubled braces stand for single ones in fmt, and {:032} fills the hash up with zeros to 32
    // digits.
    server.Answer("/live/android/versions.json",
                  {.Body = fmt::format(
                       R"({{"assets":[{{"name":"cards.kelb","hash128":"{:032}","version":1,"size":{}}}]}})",
                       1, bundle.size())});
    AssetBundleManager::OverrideAddress = server.Url("");
    auto& content = engine::Object::Create("Content").Add<AssetBundleManager>();
    content.RefreshBundles();
    EXPECT_TRUE(Until([&] { return content.Status() == AssetBundleManager::StatusOption::READY; }));
    EXPECT_EQ(Faces().GetCardSprite(*card)->Size(), glm::vec2(4, 8));
    EXPECT_EQ(Faces().GetCardSprite(*junk)->Size(), glm::vec2(256, 512));
    EXPECT_EQ(Faces().DrawnFaces(), 1);
    // The address is static and outlives the test, while the server ends with it.
    AssetBundleManager::OverrideAddress.clear();
}

}  // namespace
