/*
 * Scrolls a list of 5000 cards by touch and by jumps, and checks after each drawn frame that no
 * card on the screen wears the face of another. SetUp builds the scene and hands the records to a
 * ScrollInfinite. Touch feeds one input event and then calls Look, which runs a frame, draws it
 * and compares the sprite of each visible item with the one that CardScreenGrabber gives for the
 * record at that place. The place comes from the item's position, so an item that moved without
 * taking its new record is caught.
 */
#include "cards/face/CardScreenGrabber.h"
#include "cards/widget/GUICard.h"
#include "engine/data/Random.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "gui/lists/ScrollInfinite.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"
#include "support/PictureTest.h"
#include "support/UiTest.h"

namespace {

constexpr int Cards = 5000;
// Must equal ElementSize in the scene, since Look turns positions into indices with it.
constexpr float Width = 100;

class CardScrollTest : public PictureTest {
  protected:
    void SetUp() override {
        PictureTest::SetUp();
        engine::StartEngine();
        engine::Screen::Set({1000, 500}, 160);
        engine::Prototype::Enter(engine::Build(engine::ParseNode(R"(<scene>
            <use template="config/All"/><use template="cards/face/CardScreenGrabber"/>
            <widget name="Canvas"><Canvas ReferenceHeight="500"/><widget name="Root"><GUIRoot/>
                <widget name="View"><TouchArea/><ScrollView Content="Cards" Horizontal="true" Vertical="false"/>
                    <widget name="Cards" anchor="left stretch" size="10 0">
                        <ScrollInfinite ListElementTemplate="template:cards/widget/GUICard" ElementSize="100"/></widget>
                </widget></widget></widget></scene>)",
                                                                 "test.xml")),
                                 nullptr, true);
        engine::World::Instance().Frame(0.02);
        List = engine::Object::FindActive("Cards")->Get<ScrollInfinite>();
        std::vector<ListObject> cards;
        for (int i = 0; i < Cards; ++i) {
            const std::string id = std::to_string(1000 + i);
            cards.emplace_back(std::make_shared<ServerCard>(
                TextNode(BoltWith({{0, id}, {1, id}, {2, "Card " + id}, {27, "0"}}))));
        }
        List->SetList(std::move(cards));
        for (int i = 0; i < 20; ++i) engine::World::Instance().Frame(0.02);
    }
    void TearDown() override { engine::ResetEngine(); }

    // Draws a frame, and expects that each visible card shows its own face.
    void Look() {
        engine::World::Instance().Frame(1.0 / 60);
        engine::Stage::Instance().DrawScreen(Screen);
        int seen = 0;
        for (const ListItem* item : List->GetListItems()) {
            const auto& card = dynamic_cast<const GUICard&>(*item);
            const float left = item->Host().Transform().Position().x - Width / 2;
            if (!item->Host().IsActive() || left <= -Width || left >= 1000) continue;
            ++seen;
            // An item at 5050 gives 50.5, which is cut to index 50.
            const int index = static_cast<int>(item->Host().Rect()->AnchoredPosition().x / Width);
            const auto record = List->GetBackingItem<ServerCard>(index);
            ASSERT_EQ(card.CardBackground->Sprite(), CardScreenGrabber::Instance->GetCardSprite(*record))
                << card.Card->Name << " at the place of " << record->Name;
        }
        // 1000 pixels hold ten cards of 100, and a loop that skipped everything would otherwise
        // pass.
        ASSERT_GE(seen, 10) << "at " << List->ScrollPosition;
    }
    void Touch(engine::InputEvent::Kind what, float x) {
        engine::Input::Feed({.What = what, .Position = {x, 250}});
        Look();
    }

    engine::Ref<ScrollInfinite> List{};
    engine::RenderTarget Screen{1000, 500};
};

TEST_F(CardScrollTest, EveryCardInViewShowsItsOwnFaceHoweverFastTheyGoBy) {
    Look();
    float farthest = 0;
    // An ASSERT in Look ends only Look, so the loops ask HasFatalFailure to stop at the first
    // wrong card.
    for (int fling = 0; fling < 6 && !HasFatalFailure(); ++fling) {
        const float way = fling == 3 ? -300 : 300;  // the fourth fling goes back
        Touch(engine::InputEvent::Kind::Press, 500 + way);
        Touch(engine::InputEvent::Kind::Move, 500);
        Touch(engine::InputEvent::Kind::Move, 500 - way);
        Touch(engine::InputEvent::Kind::Release, 500 - way);
        for (int i = 0; i < 30 && !HasFatalFailure(); ++i) Look();
        farthest = std::max(farthest, List->ScrollPosition);
    }
    // The finger itself drags at most five times 600 pixels forward, 3000 in all, so 5000 is
    // reached only if the list glides on after the release.
    EXPECT_GT(farthest, 50 * Width);
    // A fixed seed gives the same jumps in each run.
    engine::Random::Seed(7);
    for (int jump = 0; jump < 100 && !HasFatalFailure(); ++jump) {
        List->GoToIndex(engine::Random::Int(0, Cards));
        Look();
    }
    EXPECT_GT(CardScreenGrabber::Instance->DrawnFaces(), 1000);
}

}  // namespace
