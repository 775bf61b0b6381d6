/*
 * Checks where the portrait cameras come to stand and what a mask does to the picture they take.
 * SetUp loads a model with a head and one marked place, and two followers with the tags Corner and
 * Card, of which the model marks only Corner. The tests then read the followers' transforms, or
 * grab a portrait through the camera below Corner.
 */
#include "battle/figures/units/GameHero.h"
#include "devtools/makers/CamFollowHead.h"
#include "devtools/makers/PortraitGenerator.h"
#include "devtools/makers/PortraitGrabber.h"
#include "engine/data/Files.h"
#include "engine/render/Texture.h"
#include "engine/scene/Camera.h"
#include "support/PictureTest.h"
#include "support/UiTest.h"

namespace {

class PortraitsTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene>
            <object name="Figures"><PortraitGenerator AssetPath="portraits"/>
                <object name="Troll"><GameHero SpeechTransform="Head"/><object name="Head" at="0 2 0"/>
                    <object name="Place" at="3 1 0" turn="0 90 0"><PortraitCamPos Tag="Corner"/></object></object>
            </object>
            <object name="Corner" turn="0 180 0"><CamFollowHead ModelContainer="Figures" Tag="Corner"/>
                <object name="Eye"><Camera on="false" Background="#336699"/><PortraitGrabber Cam="."/></object></object>
            <object name="Card" turn="0 180 0"><CamFollowHead ModelContainer="Figures" Tag="Card"/></object>
            </scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        // The tests read positions straight after SetUp, so the followers need this frame to move
        // first.
        engine::World::Instance().Frame(0.02);
    }
    void TearDown() override { engine::ResetEngine(); }
    static engine::Transform& Place(const char* name) {
        return engine::Object::FindActive(name)->Transform();
    }
    static PortraitGrabber& Eye() { return *engine::Object::FindActive("Eye")->Get<PortraitGrabber>(); }
};

TEST_F(PortraitsTest, TheCameraStandsAtTheMarkedPlaceOfAModelOrElseAtItsHead) {
    EXPECT_EQ(Place("Corner").Position(), glm::vec3(3, 1, 0));
    // A turn of 90 degrees points forward along x. Corner was authored with 180, so the direction
    // must come from the marked place.
    EXPECT_GT(Place("Corner").Forward().x, 0.99f);
    EXPECT_EQ(Place("Card").Position(), glm::vec3(0, 2, 0));
    EXPECT_LT(Place("Card").Forward().z, -0.99f) << "as it was authored";
}

TEST_F(PortraitsTest, AMaskGivesThePortraitItsOutlineIfItIsLargeEnough) {
    const auto masked = [](int size) {
        engine::Bitmap mask(size, size, {1, 1, 1, 1});
        mask.Set(5, 7, {1, 1, 1, 0});
        return std::make_shared<engine::Texture>(mask);
    };
    Eye().ImageAlphaMask = masked(PortraitGrabber::Pixels);
    const engine::Bitmap portrait = Eye().Grab()->ToBitmap();
    // The background #336699 is 51, 102 and 153 of 255, hence 0.2, 0.4 and 0.6. The mask's clear
    // pixel takes away the alpha and leaves the colour.
    ExpectColor(portrait, 5, 7, {0.2f, 0.4f, 0.6f, 0});
    ExpectColor(portrait, 6, 7, {0.2f, 0.4f, 0.6f, 1});

    // The old portrait is also entered in made.txt, so the last check covers a file that the list
    // names.
    engine::DataFolder().Write("portraits/old.png", "old");
    engine::DataFolder().Write("portraits/made.txt", "old.png\n");
    // One pixel short on each side is the largest square mask that must be refused.
    Eye().ImageAlphaMask = masked(PortraitGrabber::Pixels - 1);
    engine::Object::FindActive("Figures")->Get<PortraitGenerator>()->GeneratePortraits();
    EXPECT_TRUE(ExpectedLog::Has("NOT DONE: the mask of Corner/Eye is smaller than a portrait"));
    EXPECT_TRUE(engine::DataFolder().Has("portraits/old.png"));
}

}  // namespace
