/*
 * Draws cards into a small window and judges effects and shades by sums of light in the picture
 * read back. The fixture starts the engine with a black background, so any light comes from what
 * is drawn. Each test makes a card, lets it settle for some frames, measures, changes it and
 * measures again. The cards are destroyed within the loop so that they don't light up the next
 * measurement.
 */
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "state/cards/ServerCard.h"
#include "support/PictureTest.h"

#include <functional>
#include <vector>

namespace {

class CardEffectsTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        // A small screen keeps reading and adding up all pixels quick. The limits in pixels and
        // light below are tuned to this size.
        engine::Screen::Set({200, 100}, 160);
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene>
            <use template="config/All"/><use template="gui/models/ModelDisplayer"/>
            <object name="Eye"><Camera Background="#000000"/></object><widget name="Canvas"><Canvas/></widget></scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
    }
    void TearDown() override { engine::ResetEngine(); }
    static void Frames(int count) {
        while (count-- > 0) engine::World::Instance().Frame(0.02);
    }
    // How much light there is to the left and to the right of a card in the middle.
    static float LightBesideTheCard() {
        const engine::Bitmap picture = engine::Window::Instance().Read();
        float light = 0;
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = 0; x < picture.Width(); ++x)
                if (std::abs(x - picture.Width() / 2) > 28) light += picture.At(x, y).G;
        return light;
    }
};

TEST_F(CardEffectsTest, DustAndShardsFlyOutFromBehindTheirCard) {
    const std::vector<std::function<void(GUICardAnimator&)>> movements = {
        [](auto& card) { card.PlayPlace(); }, [](auto& card) { card.PlayShatter(); },
        [](auto& card) { card.PlayShatter({}, true); }};
    // The light is measured anew for each movement, after the card has appeared, so the comparison
    // shows only what the movement adds.
    for (size_t movement = 0; movement < movements.size(); ++movement) {
        GUICard* card = GUICard::InstantiateCardOnObjectAndInit(engine::Template("cards/widget/GUICard"),
                                                                *engine::Object::FindActive("Canvas"), 500,
                                                                std::make_shared<ServerCard>(), 0, {}, {});
        Frames(10);
        const float before = LightBesideTheCard();
        movements[movement](*card->CardAnimator);
        // At 0.02 seconds a frame this is 0.7 seconds into the effect, when the particles must
        // have come out beside the card.
        Frames(35);
        EXPECT_GT(LightBesideTheCard(), before + 20) << movement;
        engine::Destroy(card->Host());
        // Two more seconds let particles that are still flying die out, so they don't raise the
        // starting light of the next movement.
        Frames(100);
    }
}

TEST_F(CardEffectsTest, EveryKindOfCardCanBeShaded) {
    // Takes a pointer to a color part, so the same sum serves for red and for green.
    const auto light = [](float engine::Color::*part) {
        const engine::Bitmap picture = engine::Window::Instance().Read();
        float sum = 0;
        for (int y = 0; y < picture.Height(); ++y)
            for (int x = 0; x < picture.Width(); ++x) sum += picture.At(x, y).*part;
        return sum;
    };
    using enum ServerCard::CardType;
    for (const auto type : {Ability, Gold, Gems, GoldCounter, WarToken, Pack, Crate, Text}) {
        const auto shown = std::make_shared<ServerCard>();
        shown->Type = type;
        shown->TextNumberValue = 2025;
        GUICard* card = GUICard::InstantiateCardOnObjectAndInit(engine::Template("cards/widget/GUICard"),
                                                                *engine::Object::FindActive("Canvas"), 500,
                                                                shown, 0, {}, {});
        Frames(50);
        // Both sums are taken before the shade, because the kinds differ in brightness and the
        // limits are fractions of their own light.
        const float red = light(&engine::Color::R), green = light(&engine::Color::G);
        // Pure red should leave the red light as it is, within a fifteenth, and take away more
        // than three quarters of the green. A kind whose picture ignores the shade would keep its
        // green.
        card->SetShadeColor({1, 0, 0, 1});
        Frames(2);
        EXPECT_NEAR(light(&engine::Color::R), red, red / 15) << engine::EnumName(type);
        EXPECT_LT(light(&engine::Color::G), green / 4) << engine::EnumName(type);
        // Displaying the card anew must drop the shade, as a widget may be used again for another
        // card.
        card->RefreshDisplayObject();
        Frames(2);
        EXPECT_NEAR(light(&engine::Color::G), green, green / 15)
            << engine::EnumName(type) << " of another card";
        engine::Destroy(card->Host());
        Frames(2);
    }
}

}  // namespace
